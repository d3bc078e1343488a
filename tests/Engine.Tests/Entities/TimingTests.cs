using Engine.Entities;

namespace Engine.Tests.Entities;

/// <summary>When a thing that was asked for happens.</summary>
public class TimingTests
{
    [In<InitializationGroup>]
    sealed class Asker : EntitySystem
    {
        protected override void OnUpdate()
        {
            Commands.Create(new Label("next frame"));
            CommandsAt<EndOfSimulationCommands>().Create(new Label("end of simulation"));
            CommandsAt<OwnCommands>().Create(new Label("own point"));
            CommandsAt<EndOfInitializationCommands>().Create(new Label("end of initialization"));
            Enabled = false;
        }
    }

    abstract class Watcher : EntitySystem
    {
        [Gate] readonly Query labelled = new Query().All<Label>();

        public string[] Seen = [];

        protected override void OnUpdate() =>
            Seen = [.. labelled.ToList().Select(entity => Entities.Get<Label>(entity).Text).Order()];
    }

    sealed class OwnGroup : SystemGroup;
    [In<OwnGroup>] sealed class InsideGroup : Watcher;
    [In<OwnGroup>(Place.Last)] sealed class OwnCommands : PlaybackPoint;
    [After<OwnGroup>] sealed class AfterGroup : Watcher;
    [In<PresentationGroup>] sealed class Presenter : Watcher;

    [Fact]
    public void EachPlaybackPointHasItsPlaceInTheFrame()
    {
        using var world =
            new World(typeof(Asker), typeof(InsideGroup), typeof(OwnCommands), typeof(AfterGroup), typeof(Presenter));

        world.Update();
        Assert.Equal(["end of initialization"], world.GetSystem<InsideGroup>().Seen);
        Assert.Equal(["end of initialization", "own point"], world.GetSystem<AfterGroup>().Seen);
        Assert.Equal(["end of initialization", "end of simulation", "own point"], world.GetSystem<Presenter>().Seen);

        world.Update();
        Assert.Contains("next frame", world.GetSystem<InsideGroup>().Seen);
    }

    sealed class Douser : EntitySystem
    {
        [Gate] readonly Query asked = new Query().All<Burning, Wet>();

        protected override void OnUpdate()
        {
            foreach (var entity in asked)
            {
                Commands.Remove<Burning>(entity);
                Commands.Add(entity, new Label("doused"));
            }
        }
    }

    [After<Douser>] sealed class Bystander : Watcher;

    [Fact]
    public void AskedInOneFrameDoneInTheNextSeenInTheThird()
    {
        using var world = new World(typeof(Douser), typeof(Bystander));
        var fire = world.Entities.Create<Burning>(default);
        var douser = world.GetSystem<Douser>();
        var bystander = world.GetSystem<Bystander>();

        world.Update();
        world.GetSystem<NextFrameCommands>().CreateBuffer().Add<Wet>(fire);
        Assert.Equal((false, false), (douser.IsRunning, bystander.IsRunning));

        world.Update();
        Assert.Equal((true, false), (douser.IsRunning, bystander.IsRunning));
        Assert.True(world.Entities.Has<Burning>(fire));

        world.Update();
        Assert.Equal((false, true), (douser.IsRunning, bystander.IsRunning));
        Assert.Equal(["doused"], bystander.Seen);
    }
}
