using Engine.Entities;
using Engine.Time;

namespace Engine.Tests.Entities;

public class SystemTests
{
    abstract class Diarist : EntitySystem
    {
        public readonly List<string> Diary = [];
        public readonly List<WorldTime> Times = [];

        protected override void OnStartRunning() => Diary.Add("start");
        protected override void OnStopRunning() => Diary.Add("stop");
        protected internal override void OnDestroy() => Diary.Add("destroy");

        protected override void OnUpdate()
        {
            Diary.Add("update");
            Times.Add(Time);
        }
    }

    sealed class Outer : SystemGroup;
    [In<Outer>] sealed class Inner : SystemGroup;

    [In<Inner>]
    sealed class Gated : Diarist
    {
        [Gate] public readonly Query Fires = new Query().All<Burning>();
        public readonly Query Labelled = new Query().All<Label>();
    }

    [In<Inner>]
    sealed class Tireless : Diarist
    {
        public readonly Query Fires = new Query().All<Burning>();
    }

    [In<FixedStepGroup>] sealed class Stepper : Diarist;

    [Fact]
    public void ASystemRunsWhileItHasWorkAndItsGroupIsOn()
    {
        var world = new World(typeof(Gated), typeof(Tireless));
        var gated = world.GetSystem<Gated>();
        var tireless = world.GetSystem<Tireless>();
        world.Entities.Create<Label>(default);

        world.Update();
        var fire = world.Entities.Create<Burning>(default);
        world.Update();
        world.Entities.Destroy(fire);
        world.Update();
        world.GetSystem<Outer>().Enabled = false;
        world.Update();
        world.GetSystem<Outer>().Enabled = true;
        world.Update();
        world.Dispose();

        Assert.Equal(["start", "update", "stop", "destroy"], gated.Diary);
        Assert.Equal(["start", "update", "update", "update", "stop", "start", "update", "stop", "destroy"], tireless.Diary);
    }

    [Fact]
    public void WorldsShareNothing()
    {
        using World one = new(typeof(Gated)), other = new(typeof(Gated));
        one.Entities.Create<Burning>(default);

        Assert.Equal((1, 0), (one.GetSystem<Gated>().Fires.Count, other.GetSystem<Gated>().Fires.Count));
    }

    [Theory]
    [InlineData(1f, new[] { 1, 1, 1, 1 })]
    [InlineData(0.5f, new[] { 0, 1, 0, 1 })]
    [InlineData(2.5f, new[] { 2, 3, 2, 3 })]
    [InlineData(30f, new[] { 3, 3, 3, 3 })]
    [InlineData(0f, new[] { 0, 0, 0, 0 })]
    public void FixedStepsFollowTheFrames(float frameInSteps, int[] expected)
    {
        using var world = new World(typeof(Stepper), typeof(Tireless));
        var steps = world.GetSystem<Stepper>().Times;
        float frame = MathF.BitIncrement(frameInSteps * Clock.FixedStep);

        foreach (int count in expected)
        {
            steps.Clear();
            world.Update(frame);
            Assert.Equal(count, steps.Count);
            Assert.All(steps, step => Assert.Equal(Clock.FixedStep, step.Delta));
            if (count > 0) Assert.InRange(world.Time.Elapsed - steps[^1].Elapsed, 0, Clock.FixedStep);
            Assert.Equal(frame, world.GetSystem<Tireless>().Times[^1].Delta);
        }
    }

    /// <summary>Slower frames have three each, and the world falls behind.</summary>
    [Theory, InlineData(50, 50), InlineData(45, 45), InlineData(43, 43), InlineData(40, 50), InlineData(16, 50)]
    public void NoFixedStepIsLostDownTo20FramesASecond(float milliseconds, float next)
    {
        using var world = new World(typeof(Stepper));
        for (int pair = 0; pair < 100; pair++)
        {
            world.Update(milliseconds / 1000);
            world.Update(next / 1000);
        }
        Assert.InRange(world.Time.Elapsed - world.GetSystem<Stepper>().Times.Count * Clock.FixedStep, 0, 2 * Clock.FixedStep);
    }

    [Fact]
    public void AfterAPauseTheWorldDoesNotRace()
    {
        using var world = new World(typeof(Stepper));
        var steps = world.GetSystem<Stepper>().Times;
        world.Update(1);
        steps.Clear();
        for (int frame = 0; frame < 10; frame++) world.Update(Clock.FixedStep);
        Assert.InRange(steps.Count, 10, 11);
    }

    [Fact]
    public void FixedStepsRestWithTheSimulation()
    {
        using var world = new World(typeof(Stepper));
        world.Update();
        world.GetSystem<SimulationGroup>().Enabled = false;
        world.Update();

        Assert.Equal(["start", "update", "stop"], world.GetSystem<Stepper>().Diary);
    }

    [After<Gated>] sealed class AWaitsForAGrandchild : Diarist;
    [After<Tardy>] sealed class BWaitsForAnotherPhase : Diarist;
    [After<Egg>] sealed class CWaitsForTheAbsent : Diarist;
    [In<SimulationGroup>(Place.First)] sealed class ZGoesFirst : Diarist;
    [In<PresentationGroup>] sealed class Tardy : Diarist;

    [Fact]
    public void OrderComesFromPlacesConstraintsAndNames()
    {
        using var world = new World(
            typeof(Tardy), typeof(Gated), typeof(ZGoesFirst), typeof(CWaitsForTheAbsent), typeof(BWaitsForAnotherPhase),
            typeof(AWaitsForAGrandchild));

        Assert.Contains(
            """
            SimulationGroup
              ZGoesFirst
              BWaitsForAnotherPhase
              CWaitsForTheAbsent
              Outer
                Inner
                  Gated
              AWaitsForAGrandchild
              EndOfSimulationCommands
            """.ReplaceLineEndings(),
            world.DescribeOrder());
    }

    [After<Hen>] sealed class Egg : Diarist;
    [After<Egg>, Before<Hen>] sealed class Chick : Diarist;
    sealed class Hen : Diarist;
    [After<Egg>] sealed class Breakfast : Diarist;

    [Fact]
    public void ACycleStopsTheStartWithItsNames()
    {
        var refusal = Assert.Throws<StartException>(() => new World(typeof(Breakfast), typeof(Egg), typeof(Chick), typeof(Hen)));

        Assert.EndsWith("cycle: Egg after Hen after Chick after Egg.", refusal.Message);
    }
}
