using Engine.Entities;
using ThornveilBuffSystem;
using ThornveilCreatureComponent;
using ThornveilCreatureSystem;
using ThornveilPlayerSystem;
using ThornveilTileComponent;
using ThornveilUnitComponent;
using ThornveilWorldSystem;
using static Thornveil.CreatureFigure;
using static Thornveil.CreatureIDConst;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace Thornveil.Tests;

public sealed class FlyerTests : CreatureStage
{
    const int Sky = Floor + 5;

    public static IEnumerable<object[]> Hunters =>
        from species in new[] { HAWK, GIANT_HAWK, FALCON, GIANT_FALCON, BEE, GHOST, GHOST_WHITE }
        from side in new[] { -1, 1 }
        select new object[] { species, side };

    [Theory, MemberData(nameof(Hunters))]
    public void ItHurtsThePlayerAgainAndAgainFromEitherSide(int species, int side)
    {
        AddPlayer(40.4f);
        var hunter = Enraged(Add(species, new Vector2(40 + 9 * side, Sky)));
        if (hunter.Row.SkillId > 0) hunter.Get<CreatureSkillRuntimeComponent>().triggered = 1;
        for (int blow = 0; blow < 3; blow++)
        {
            PlayerHp = 100;
            AwaitHarmToPlayer(seconds: 10);
        }
    }

    public static IEnumerable<object[]> AllHunters => Hunters.Concat(
        from species in new[] { BAT, WRAITH, WRAITH_DARK }
        from side in new[] { -1, 1 }
        select new object[] { species, side });

    [Theory, MemberData(nameof(AllHunters))]
    public void NoWallBesideHimKeepsItOff(int species, int side)
    {
        AddPlayer(40.5f);
        foreach (var (height, gap) in ((int, int)[])[(1, 0), (2, 0), (4, 0), (1, 1), (3, 1), (6, 2)])
        {
            var wall = Grid.Box(Floor, 40 + (1 + gap) * side, height, 1).ToList();
            foreach (var cell in wall) Put(cell, Stone);
            AwaitItsBlow(species, new Vector2(40.5f + 8 * side, Floor), seconds: 6);
            foreach (var cell in wall) Put(cell, 0);
        }
    }

    /// <summary>He stands in it up to his waist.</summary>
    [Theory, MemberData(nameof(AllHunters))]
    public void AHoleThatIsTooNarrowForItIsNoSafePlace(int species, int side)
    {
        AddPlayer(40.5f);
        for (int width = 1; width <= 3; width++)
        {
            foreach (var cell in Grid.Box(Floor, 0, 1, Grid.Width)) Put(cell, cell.J >= 40 && cell.J < 40 + width ? 0 : Stone);
            AwaitItsBlow(species, new Vector2(40.5f + 9 * side, Floor + 1), seconds: 5);
        }
    }

    [Theory, MemberData(nameof(AllHunters))]
    public void ItComesDownOnWhoStandsStraightBelow(int species, int side)
    {
        AddPlayer(40.5f);
        AwaitItsBlow(species, new Vector2(40.5f + 0.4f * side, Floor + 8), seconds: 4);
    }

    /// <summary>First he treads water, and then he dives. It must not follow him in, to be thrown out again and again.</summary>
    [Theory, MemberData(nameof(AllHunters))]
    public void ItStrikesASwimmerFromAboveTheWater(int species, int side)
    {
        Draw([.. Enumerable.Repeat(new string('~', Grid.Width), 6)]);
        AddPlayer(new Vector2(40.5f, Floor + 5));
        GameAction.Up.Press();
        var hunter = Enraged(Add(species, new Vector2(40.5f + 7 * side, Floor + 9)));
        FramesUntil(() => hunter.Timers.attackTimer > 0, 4 * 60);

        const int Watched = 20 * 60;
        int timesWet = 0;
        for (int frame = 0; frame < Watched; frame++)
        {
            if (frame == Watched / 2) GameAction.Up.Release();
            bool wasWet = hunter.IsInLiquid;
            PlayerHp = 100;
            Frames(1);
            if (hunter.IsInLiquid && !wasWet) timesWet++;
        }

        Assert.InRange(timesWet, 0, 1);
    }

    /// <summary>It cannot rise above the puddle there, and must not press against the ceiling trying.</summary>
    [Theory, InlineData(BEE), InlineData(BAT), InlineData(FALCON)]
    public void APuddleInALowTunnelDoesNotKeepItFromItsGoal(int species)
    {
        const byte Puddle = 100;
        Draw(new string('#', 40), "#" + new string(' ', 38) + "#");
        foreach (var cell in Grid.Box(Floor, 1, 1, 38)) cell.WriteLiquids(Puddle, 0);
        AddPlayer(80);
        var flyer = Add(species, new Vector2(6.5f, Floor));
        flyer.State = Idle;
        flyer.Timers.stateKeepTimer = 100;
        flyer.HeadFor(new(Floor, 16));
        FramesUntil(() => flyer.Path.Count > 0, 60);
        FramesUntil(() => flyer.Path.Count == 0, 10 * 60);
        Assert.InRange(flyer.Place.X, 16, 17);
        Assert.False(flyer.IsOnDetour);
    }

    /// <summary>Above the roof of a closed room, and at its door.</summary>
    [Theory]
    [InlineData(BEE), InlineData(FALCON), InlineData(HAWK), InlineData(GIANT_FALCON), InlineData(GIANT_HAWK), InlineData(WRAITH)]
    public void NextToPreyThatItCannotReachItDoesNotHangInTheAir(int species)
    {
        const int Door = 210000, Watched = 15 * 60, Patience = 3 * 60;
        var marks = Draw(
            "          ######",
            "          #    #",
            "           P   #");
        Footprint.For(Grid[Floor, 10], Door).Write();
        AddPlayer(marks['P']);
        foreach (var start in (Vector2[])[new(12.5f, Floor + 6), new(6, Floor)])
        {
            var hunter = Enraged(Add(species, start));
            var place = start;
            int stirred = 0;
            for (int frame = 0; frame < Watched; frame++)
            {
                Entities.PlaceUnit(Player, marks['P']);
                Frames(1);
                if (Vector2.Distance(hunter.Place, place) > 0.2f) (place, stirred) = (hunter.Place, frame);
                Assert.True(frame - stirred < Patience, $"It hangs at {place}.");
            }

            hunter.Add<UnitDestroyComponent>();
            Frames(3);
        }
    }

    [Theory]
    [InlineData(FALCON, BAT), InlineData(GIANT_FALCON, BAT), InlineData(BAT, BEE), InlineData(BEE, ONIONMONSTER)]
    [InlineData(HAWK, null), InlineData(GIANT_HAWK, null), InlineData(GHOST, null), InlineData(GHOST_WHITE, null)]
    [InlineData(WRAITH, null), InlineData(WRAITH_DARK, null)]
    public void WhileItsPreyIsFarAwayAHunterRoamsButNeverUpToAPlayer(int species, int? preyId)
    {
        const int Seconds = 120;
        AddPlayer(10);
        SetHour(20);
        var flyer = Add(species, new Vector2(45, Sky));
        var prey = preyId is { } id ? Add(id, 94).Entity : Entity.None;

        int still = 0;
        for (int second = 0; second < Seconds; second++)
        {
            var before = flyer.Place;
            if (!prey.IsNone) Entities.PlaceUnit(prey, new(before.X < Grid.Width / 2 ? 94 : 2, Floor));
            Frames(60);
            still += Vector2.Distance(before, flyer.Place) < 0.05f ? 1 : 0;
        }

        Assert.InRange(still, 0, Seconds / 2);
        Assert.Equal(100, PlayerHp);
    }

    /// <summary>At any frame rate and from any place: a rhythm of its pushes must not hold it at the edge.</summary>
    [Theory, InlineData(GHOST), InlineData(WRAITH_DARK)]
    public void AFlyerComesOutOfAPitOverEitherEdge(int species)
    {
        const int Starts = 12, Seconds = 15;
        var marks = Draw(
            "########     ########",
            "########     ########",
            "########  C  ########");
        AddPlayer(80);
        foreach (int framesASecond in (int[])[30, 32, 50, 60, 144])
            for (int start = 0; start < Starts; start++)
                foreach (int column in (int[])[3, 17])
                {
                    var flyer = Add(species, marks['C'] + start * new Vector2(0.07f, 0.11f));
                    flyer.State = Idle;
                    flyer.Timers.stateKeepTimer = 100;
                    flyer.HeadFor(new(Floor + 3, column));
                    for (int frame = 0; frame < Seconds * framesASecond && !IsThere(); frame++) World.Update(1f / framesASecond);
                    Assert.True(IsThere(), $"{framesASecond} frames a second, start {start}: it hangs at {flyer.Place}");
                    flyer.Add<UnitDestroyComponent>();
                    Frames(2);

                    bool IsThere() => MathF.Abs(flyer.Place.X - column) < 1;
                }
    }

    /// <summary>It is half out when it turns to where its way leads on, over the roof.</summary>
    [Theory, InlineData(30), InlineData(32), InlineData(60)]
    public void AGiantHawkFindsOutFromUnderAnEave(int framesASecond)
    {
        const int Seconds = 20;
        var marks = Draw(
            "      #####",
            "        ###",
            "      C ###",
            "        ###",
            "        ###");
        AddPlayer(80);
        var hawk = Add(GIANT_HAWK, marks['C']);
        hawk.State = Idle;
        hawk.Timers.stateKeepTimer = 100;
        hawk.HeadFor(new(Floor + 8, 20));
        for (int frame = 0; frame < Seconds * framesASecond && !IsOut(); frame++) World.Update(1f / framesASecond);
        Assert.True(IsOut(), $"It hangs at {hawk.Place}.");

        bool IsOut() => hawk.Box.Bottom > Floor + 5;
    }

    [Fact]
    public void AFalconStrikesABatWhichFleesButTheBatFightsAGiant()
    {
        AddPlayer(80);
        var bat = Add(BAT, new Vector2(30, Floor + 1));
        bat.Vitals.hp = 1000;
        var falcon = Add(FALCON, new Vector2(36, Sky));
        FramesUntil(() => bat.State == PassiveEscape && bat.Target == falcon.Entity, 20 * 60);

        var giant = Add(GIANT_FALCON, bat.Place);
        Hit(bat, 1, by: giant.Entity);
        Frames(1);
        Assert.True(bat.Threats[bat.IndexOfThreat(giant.Entity)].value > 0);
    }

    [Theory, InlineData(HAWK, false), InlineData(FALCON, true)]
    public void OnlyHawksAreSafeWhileABuffStunsThem(int species, bool isHurt)
    {
        AddPlayer(80);
        var bird = Add(species, new Vector2(20, Sky));
        bird.Get<UnitStunCounterCpt>().count = 1;
        Hit(bird, 10);
        Frames(2);
        Assert.Equal(isHurt, bird.Vitals.hp < bird.Row.Hp);
    }

    [Theory, InlineData(FALCON), InlineData(HAWK), InlineData(BEE), InlineData(GHOST)]
    public void AFlyerUnderWaterComesUp(int species)
    {
        var marks = Draw("#~~~~~~~~#", "#~~~~~~~~#", "#~~~~~~~~#", "#~~~c~~~~#");
        AddPlayer(80);
        var flyer = Add(species, marks['C']);
        FramesUntil(() => flyer.IsInLiquid, 10);
        FramesUntil(() => !flyer.IsInLiquid && flyer.Place.Y > Floor + 3, 90);
    }

    [Fact]
    public void ABatHangsUnderTheCeilingByDayAndLeavesItAtNight()
    {
        Draw(new string('#', 40), "", "");
        AddPlayer(80);
        SetHour(12);
        var bat = Add(BAT, new Vector2(20.5f, Floor));
        FramesUntil(bat.Has<BatSuspensionComponent>, 10 * 60);
        Frames(3 * 60);
        var roost = bat.Place;
        Frames(15 * 60);
        Assert.Equal((roost, AnimationType.Idle), (bat.Place, bat.Figure.loopAnima));
        Assert.InRange(bat.Box.Top, Floor + 1.7f, Floor + 2);

        foreach (var cell in Grid.Box(Floor + 2, 0, 1, 40)) Put(cell, 0);
        Frames(2);
        Assert.Equal(AnimationType.Fly, bat.Figure.loopAnima);

        SetHour(20);
        FramesUntil(() => Vector2.Distance(bat.Place, roost) > 2, 30 * 60);
    }

    [Fact]
    public void BeesKeepToTheirHive()
    {
        AddPlayer(80);
        var hive = new Vector2(30, Sky);
        var bee = Add(BEE, hive + new Vector2(12, 0), CreateType.NestCreate, CreatureBlob.Write(8, (Sky, 30)));
        FramesUntil(() => Vector2.Distance(bee.Place, hive) < 4, 20 * 60);
        for (int second = 0; second < 20; second++)
        {
            Frames(60);
            Assert.InRange(Vector2.Distance(bee.Place, hive), 0, 6);
        }
    }

    [Fact]
    public void ABeeOfStoneNoLongerCountsForItsHive()
    {
        AddPlayer(20);
        var hive = Grid[Sky, 30];
        Put(hive, ConfigManager.Instance.TileDataMap.Values.First(tile => tile.UpdateInfo.Type == TileUpdateType.Nest).Id);
        hive.Add(new TileExtraDataComponent(new TileNestMemberData { creatureNum = 3 }.InCode()));
        var bee = Add(BEE, new Vector2(28, Sky), CreateType.NestCreate, CreatureBlob.Write(8, (Sky, 30)));

        PetrificationTypeCasting.Petrify(World, bee.Entity, []);
        Frames(3);
        Assert.Equal(2, new TileNestMemberData(hive.ExtraData).creatureNum);
        bee.Add<UnitDestroyComponent>();
        Frames(3);
        Assert.Equal(2, new TileNestMemberData(hive.ExtraData).creatureNum);
    }

    [Theory]
    [InlineData("player", 1, 1), InlineData("beekeeper", 0, 0), InlineData("bat", -1, 0)]
    public void AHitOnOneBeeAngersTheSwarmUnlessItFearsOrIgnoresTheAttacker(string who, int ownSign, int swarmSign)
    {
        AddPlayer(20);
        var attacker = who == "bat" ? Add(BAT, new Vector2(80, Sky)).Entity : Player;
        if (who == "beekeeper") World.GetSystem<BuffCreateSystem>().AddBuffToUnit(Player, (uint)BuffId.BeekeeperSuit, 1, 99);
        var bee = Add(BEE, new Vector2(26, Sky));
        var sister = Add(BEE, new Vector2(28, Sky));
        Hit(bee, 1, attacker);
        Frames(1);
        Assert.Equal((ownSign, swarmSign), (SignOfThreat(bee, attacker), SignOfThreat(sister, attacker)));
    }

    [Fact]
    public void ADugHiveAngersTheBeesNearItIfSomebodyDugIt()
    {
        AddPlayer(20);
        var near = Add(BEE, new Vector2(29, Sky));
        var far = Add(BEE, new Vector2(32, Sky));
        BeehiveAngerUtil.AgitateNearbyBees(Entities, Entity.None, new(20, Sky));
        Assert.Empty(near.Threats);

        BeehiveAngerUtil.AgitateNearbyBees(Entities, Player, new(20, Sky));
        Assert.Equal((1, 0), (SignOfThreat(near, Player), SignOfThreat(far, Player)));
    }

    [Theory, InlineData(1), InlineData(-1)]
    public void GhostsShootUnprovokedFromADistanceAndEachShotIsAUnitOfItsOwn(int side)
    {
        AddPlayer(20);
        Creature[] ghosts =
            [Add(GHOST, new Vector2(20 + 12 * side, Floor + 2)), Add(GHOST_WHITE, new Vector2(20 + 10 * side, Sky))];
        var shots = Entities.Query().All<BulletUnitComponent>();
        FramesUntil(() => ghosts.All(ghost => ghost.Timers.attackTimer > 0), 15 * 60);
        Assert.All(ghosts, ghost => Assert.InRange(ghost.DistanceTo(Player), 6, 10));

        foreach (var ghost in ghosts) ghost.Add<BulletAttackComponent>();
        Frames(3);
        Assert.InRange(shots.ToList().Count, 2, 4);
        Assert.Distinct(shots.ToList().Select(shot => Entities.Get<UnitIDComponent>(shot).id));
    }

    /// <summary>From where it stops to shoot it has nowhere else to go.</summary>
    [Theory, InlineData(GHOST), InlineData(GHOST_WHITE)]
    public void BetweenItsShotsAGhostStaysWhereItIs(int species)
    {
        AddPlayer(40.5f);
        var ghost = Enraged(Add(species, new Vector2(32, Floor + 3)));
        for (int frame = 0; frame < 60 * 60; frame++)
        {
            PlayerHp = 100;
            Entities.PlaceUnit(Player, new(40.5f, Floor));
            Frames(1);
            Assert.False(ghost.IsOnDetour, $"It sets out after {frame} frames.");
        }
    }

    [Theory, InlineData(GHOST), InlineData(GHOST_WHITE)]
    public void AGhostWastesNoShotOnTheHillBetween(int species)
    {
        var marks = Draw(
            "      ##      ",
            "  P   ##   C  ");
        AddPlayer(marks['P']);
        Enraged(Add(species, marks['C']));
        AwaitHarmToPlayer(seconds: 8);
    }

    [Fact]
    public void AShotThatIsDueIsDroppedWhenItsTargetHasGone()
    {
        AddPlayer(80);
        var ghost = Add(GHOST, new Vector2(20, Sky));
        ghost.Add<BulletAttackComponent>();
        Frames(4);
        Assert.False(ghost.Has<BulletAttackComponent>());
        Assert.True(Entities.Query().All<BulletUnitComponent>().IsEmpty);
    }

    /// <summary>Its skill, which reaches further, does not count.</summary>
    void AwaitItsBlow(int species, Vector2 from, int seconds)
    {
        var stand = Entities.Get<Position>(Player).XY;
        var hunter = Enraged(Add(species, from));
        FramesUntil(() =>
        {
            PlayerHp = 100;
            Entities.PlaceUnit(Player, stand);
            return hunter.Timers.attackTimer > 0;
        }, seconds * 60);
        hunter.Add<UnitDestroyComponent>();
        Frames(2);
    }

    void SetHour(float hour) => World.GetSystem<WorldTimeSystem>().WorldTime = hour * WorldTimeSystem.SecondsAnHour;

    static int SignOfThreat(Creature me, Entity unit) =>
        me.IndexOfThreat(unit) is >= 0 and var index ? MathF.Sign(me.Threats[index].value) : 0;
}
