using Engine.Entities;
using ThornveilCreatureSystem;
using ThornveilPlayerSystem;
using ThornveilUnitComponent;
using static Thornveil.CreatureIDConst;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace Thornveil.Tests;

public sealed class FoodChainTests : CreatureStage
{
    const int Sky = Floor + 5;

    [Fact]
    public void AHawkPrefersBatsThenFalconsThenAngorasToThePlayerBesideIt()
    {
        AddPlayer(10);
        Entity[] menu = [Far(BAT), Far(FALCON), Far(ANGORA), Player];
        Far(GIANT_FALCON);
        var hawk = Add(HAWK, new Vector2(12, Sky));
        foreach (var prey in menu)
        {
            hawk.State = Wander;
            hawk.Timers.stateKeepTimer = 100;
            Frames(6);
            Assert.Equal(prey, Assert.Single(hawk.Threats.ToArray()).entity);
            Entities.Add<UnitDestroyComponent>(prey == Player ? hawk.Entity : prey);
            Frames(3);
        }

        Entity Far(int species) => Add(species, new Vector2(80, Sky)).Entity;
    }

    [Theory]
    [InlineData(HAWK, ANGORA), InlineData(FALCON, BAT), InlineData(BAT, BEE), InlineData(BEE, ONIONMONSTER)]
    [InlineData(HAWK, GIANTANGORA)]
    public void NoFlyerHoversBeforeAStatue(int hunter, int stone)
    {
        World.GetSystem<ThornveilWorldSystem.WorldTimeSystem>().SetWorldTime(0);
        AddPlayer(20);
        PetrificationTypeCasting.Petrify(World, Add(stone, 66).Entity, []);
        var start = new Vector2(64, Floor + 2);
        var me = Add(hunter, start);
        FramesUntil(() => Vector2.Distance(me.Place, start) > 3, 30 * 60);
    }

    [Fact]
    public void AHawkBreaksOffItsAttackNearAGiantAngora()
    {
        AddPlayer(40);
        var giant = Add(GIANTANGORA, 42).Entity;
        var hawk = Enraged(Add(HAWK, new Vector2(44, Floor + 1)));
        FramesUntil(() => hawk.State == PassiveEscape && hawk.Target == giant, 60);
        FramesUntil(() => hawk.DistanceTo(giant) > 8, 6 * 60);
    }

    [Fact]
    public void AGiantHawkGivesUpABatInTheRockBelowAndComesBackLater()
    {
        const int Width = 30;
        string rock = new('#', Width), air = "#" + new string(' ', Width - 2) + "#";
        var marks = Draw([rock, .. Enumerable.Repeat(air, 10), rock, rock, "#############  B  ############", rock]);
        AddPlayer(80);
        var bat = Add(BAT, marks['B']);
        var hawk = Add(GIANT_HAWK, bat.Place + new Vector2(0, 6));
        for (int hunt = 0; hunt < 2; hunt++)
        {
            FramesUntil(() => hawk.Target == bat.Entity, 60 * 60);
            FramesUntil(() => hawk.DistanceTo(bat.Entity) > 8, 60 * 60);
        }
    }

    [Fact]
    public void AnOstrichLeavesACrabOnAPillarInPeaceForAWhile()
    {
        const int Height = 10, Peace = 25 * 60;
        foreach (var cell in Grid.Box(Floor, 30, Height, 3)) Put(cell, Stone);
        AddPlayer(80);
        var crab = Add(HERMITCRAB, new Vector2(31.5f, Floor + Height));
        crab.Timers.stateKeepTimer = 1000;
        var ostrich = Add(OSTRICH, 28);
        FramesUntil(() => ostrich.Target == crab.Entity, 20 * 60);
        FramesUntil(() => ostrich.Target.IsNone, 30 * 60);
        for (int frame = 0; frame < Peace; frame++)
        {
            Frames(1);
            Assert.True(ostrich.Target.IsNone, $"It hunts again after {frame} frames.");
        }
    }

    [Fact]
    public void AnOstrichHuntsTheNearestCrabThatIsOutOfItsShellUntilThatHidesToo()
    {
        AddPlayer(80);
        var hidden = Add(HERMITCRAB, 24);
        var prey = Add(HERMITCRAB, 12);
        Add(GIANT_HERMITCRAB, 18);
        PetrificationTypeCasting.Petrify(World, Add(HERMITCRAB, 17).Entity, []);
        Hide(hidden);
        var ostrich = Add(OSTRICH, 20);
        FramesUntil(() => ostrich.Target == prey.Entity, 11 * 60);
        FramesUntil(() => ostrich.TouchesTarget, 5 * 60);

        Hide(prey);
        FramesUntil(() => ostrich.State == Idle && ostrich.Threats.Count == 0, 60);

        static void Hide(Creature crab)
        {
            crab.State = PassiveAvoid;
            crab.Timers.avoidTimer = 100;
        }
    }
}
