using Engine.Physics;
using ThornveilTileComponent;
using ThornveilUnitComponent;
using ThornveilUnitSystem;

namespace Thornveil.Tests;

public class TilePhysicsTests : UnitStage
{
    const int StairUpLeft = 100001, StairUpRight = 100002, Trapdoor = 210005, Table = 190004;
    const int Slime = ItemIDConst.ITEM_ID_Slime_Block, Cactus = ItemIDConst.ITEM_ID_Cactus_Block;
    const float Near = 0.001f;

    [Theory]
    [InlineData(Stone, -5, 11), InlineData(Stone, -180, 11), InlineData(Plank, -5, 11), InlineData(Plank, -180, 11)]
    [InlineData(Trapdoor, -5, 11), InlineData(Table, -30, 10.9f), InlineData(Table, -66, 10.9f)]
    [InlineData(StairUpLeft, -32, 11), InlineData(StairUpLeft, -180, 11)]
    public void NoFallIsTooFastForAFloor(int floor, float speed, float surface)
    {
        Stage.Put(10, 5, floor);
        foreach (var unit in new[] { Creature(5.5f, 12.2f), Pile(5.5f, 12.6f) })
        {
            Speed(unit).Y = speed;
            FramesUntil(() => Contacts(unit).Bottom);
            Assert.Equal(surface, Box(unit).Bottom, Near);
            Assert.Equal(0, Speed(unit).Y);
        }
    }

    [Fact]
    public void WhoeverHitsACeilingIsNotPutOntoAStepThatHeNeverReached()
    {
        Stage.Put(3, 5, StairUpRight);
        Fill(5, 3, 1, 5, Stone);
        var player = Player(5.5f, 1);
        Speed(player).Y = 33;
        for (int frame = 0; frame < 30; frame++, Frames()) Assert.InRange(Box(player).Top, 0, 5 + Near);
    }

    [Theory]
    [InlineData(Plank, true), InlineData(Trapdoor, true), InlineData(Stone, false)]
    public void OneWayFloorsLetAJumpThroughFromBelow(int floor, bool passes)
    {
        Stage.Put(3, 5, floor);
        var player = Player(5.5f, 1);
        Speed(player).Y = 15;
        Frames(90);
        Assert.Equal(passes ? 4 : 1, Box(player).Bottom, Near);
    }

    [Theory]
    [InlineData(Stone, 0, true), InlineData(Door, 0, true), InlineData(Door, 0x40, false), InlineData(Trapdoor, 0, false)]
    [InlineData(Plank, 0, false), InlineData(990099, 0, false)]
    public void OnlySolidTilesAndClosedDoorsBarTheWay(int tile, byte shape, bool bars)
    {
        if (tile == 990099) Stage[1, 8].Write(99, 99);
        else Stage.Put(1, 8, tile).Add(new TileShapeComponent(shape));
        var walker = Creature(6, 1);
        Push(walker, 5, 60);
        Assert.Equal(bars, Contacts(walker).Right);
        Assert.Equal(bars, Box(walker).Right < 9);
    }

    [Fact]
    public void WhoeverStandsInADoorThatClosesCanJumpAndIsThrownNowhere()
    {
        Fill(4, 0, 1, 32, Stone);
        Stage.Put(5, 8, Door);
        var leaping = new[] { Player(8.8f, 5), Creature(8.8f, 5) };
        var rows = new List<float>();
        foreach (var unit in leaping) Speed(unit).Y = 4;
        for (int frame = 0; frame < 120; frame++, Frames()) rows.AddRange(leaping.Select(unit => Box(unit).Bottom));

        Assert.InRange(rows.Min(), 5 - Near, 5);
        Assert.All(leaping, unit => Assert.Equal(5, Box(unit).Bottom, Near));
    }

    [Fact]
    public void ABlockThatHasFallenBesideAHeadPressesNobodyIntoTheFloor()
    {
        var player = Player(8.85f, 1);
        Stage.Put(2, 9, Stone);
        Speed(player).Y = 9;
        Frames();
        Assert.InRange(Box(player).Bottom, 1, 2);
    }

    [Theory]
    [InlineData(0.2f, false), InlineData(0.3f, true)]
    public void ABoxSlidesPastACornerThatItOverlapsByLessThanAQuarter(float overlap, bool isStopped)
    {
        Stage.Put(5, 8, Stone);
        var bat = Creature(7, 6 - overlap, CreatureIDConst.BAT);
        Push(bat, 5, 30);
        Assert.Equal(isStopped, Box(bat).Right <= 8 + Near);
    }

    [Fact]
    public void TheEdgesOfTheWorldAreWallsAndItsBottomIsAFloor()
    {
        Fill(0, 0, 1, 32, 0);
        var player = Player(1, 3);
        var pile = Pile(30, 3);
        Speed(pile) = new(30, -100);
        Push(player, -5, 60);

        Assert.Equal((0, 0), (Box(player).Left, Box(player).Bottom));
        Assert.True(Contacts(player) is { Left: true, Bottom: true, PreBottom: true });
        Assert.Equal(0, Vector2.Distance(new(32, 0), new(Box(pile).Right, Box(pile).Bottom)), Near);
    }

    [Fact]
    public void RockInTheOutermostColumnPushesNobodyOutOfTheWorld()
    {
        var player = Player(31.5f, 1);
        Stage.Put(1, 31, Stone);
        Stage.Put(2, 31, Stone);
        for (int step = 0; step < 10; step++)
        {
            Push(player, -1, 1);
            Assert.InRange(Box(player).Right, 0, 32);
        }
    }

    [Fact]
    public void TheGroundBrakesByTwentyASecond()
    {
        var slime = Creature(5, 1);
        Speed(slime).X = 3;
        Frames(3);
        Assert.Equal(2, Speed(slime).X, Near);
        Frames(7);
        Assert.Equal(0, Speed(slime).X);
    }

    [Theory]
    [InlineData(-19, 0), InlineData(-25, 10), InlineData(-35, 30)]
    public void AHardLandingHurtsOnce(float speed, float damage)
    {
        var slime = Creature(5, 1.1f);
        Speed(slime).Y = speed + MotionSystem.Gravity / 60;
        Frames(10);
        Assert.Equal(damage, Hits(slime).Sum(hit => hit.damage), Near);
        Assert.All(Hits(slime), hit => Assert.Equal(PlayerDeathCause.Drop, hit.deathCause));
    }

    [Theory]
    [InlineData(0, -5, 0, 0), InlineData(0, -10, 0, 9), InlineData(-4, 0, 3.6f, 7)]
    public void SlimeThrowsBackWhatComesFastOrFromTheSide(float vx, float vy, float backX, float backY)
    {
        Stage.Put(0, 5, Slime);
        Stage.Put(1, 4, Slime);
        var unit = Creature(5.46f, 1);
        Speed(unit) = new(vx, vy);
        Frames();
        Assert.Equal(backX, Speed(unit).X, Near);
        Assert.Equal(backY, Speed(unit).Y, 0.2f);
    }

    [Fact]
    public void APlayerDropsThroughOnePlatformAndLandsOnTheNext()
    {
        Stage.Put(10, 5, Plank);
        Stage.Put(8, 5, Plank);
        var player = Player(5.5f, 11);
        Frames(5);
        Entities.Add(player, new UnitIgnorePlatform(0.1f));
        Frames(60);
        Assert.Equal(9, Box(player).Bottom, Near);
    }

    [Theory]
    [InlineData(StairUpRight, 1), InlineData(StairUpLeft, -1)]
    public void APlayerWalksUpAndDownStairsThroughAFloorAndACreatureDoesNot(int stair, int way)
    {
        for (int up = 0; up < 4; up++) Stage.Put(1 + up, 16 + way * up, stair);
        for (int on = 4; on < 12; on++) Stage.Put(4, 16 + way * on, Plank);
        Stage.Put(4, 16, Stone);
        var player = Player(16.5f - 2 * way, 1);
        var ghoul = Creature(16.5f - 2 * way, 1, CreatureIDConst.GHOUL);

        Push(player, 3.5f * way, 150);
        Push(ghoul, 3.5f * way, 150);

        Assert.Equal(5, Box(player).Bottom, Near);
        Assert.Equal(1, Box(ghoul).Bottom, Near);

        Push(player, -3.5f * way, 180);
        Assert.Equal(1, Box(player).Bottom, Near);
    }

    [Theory]
    [InlineData(Stone, 1), InlineData(StairUpRight, 3)]
    public void StairsHoldAPlayerUpUnlessTheyEndAtACeiling(int topmost, float height)
    {
        for (int up = 0; up < 4; up++) Stage.Put(1 + up, 16 + up, StairUpRight);
        Fill(5, 0, 1, 32, Stone);
        Stage.Put(5, 20, topmost);
        var player = Player(14.5f, 1);
        Push(player, 3.5f, 150);
        Assert.Equal(height, Box(player).Bottom, 0.5f);
    }

    [Theory]
    [InlineData(1, 3.5f, true), InlineData(1, -3.5f, true), InlineData(2, 3.5f, false), InlineData(2, -3.5f, false)]
    [InlineData(1, 0.15f, false)]
    public void APlayerWhoLeansOnASingleBlockHopsOntoIt(int height, float speed, bool hops)
    {
        Fill(1, speed > 0 ? 16 : 0, height, 15, Stone);
        var player = Player(speed > 0 ? 15.55f : 15.45f, 1);
        Push(player, speed, 4);
        Assert.Equal(1, Box(player).Bottom, Near);
        Push(player, speed, 6);
        Assert.Equal(hops, Speed(player).Y > 0);
        Push(player, speed, 50);
        Assert.Equal(hops ? 2 : 1, Box(player).Bottom, Near);
    }

    [Fact]
    public void ALowCeilingForbidsTheHop()
    {
        Stage.Put(1, 16, Stone);
        Stage.Put(3, 15, Stone);
        var player = Player(15.5f, 1);
        for (int frame = 0; frame < 30; frame++)
        {
            Push(player, 3.5f, 1);
            Assert.Equal(1, Box(player).Bottom, Near);
        }
    }

    [Theory]
    [InlineData(-10, 0.5f), InlineData(-40, 1)]
    public void ALandingIsAsLoudAsItWasHard(float speed, float share)
    {
        var player = Player(5.5f, 3);
        Entities.PlaceUnit(player, new(5.5f, 1.1f));
        Speed(player).Y = speed;
        Frames(3);
        var thud = ConfigManager.Instance.AudioDataMap[Stage[0, 5].Data.FootStepHeavyAudio];
        Assert.Equal(thud.VolumeFactor * share, Assert.Single(Sounds).volumeFactor, 0.03f);
    }

    [Theory]
    [InlineData('~', -9, 0), InlineData('~', -25, 301), InlineData('~', -45, 302), InlineData('^', -12, 303)]
    public void AFallIntoAPoolSplashesOnceAndIsSlowed(char liquid, float speed, int splash)
    {
        Stage.Paint([.. Enumerable.Repeat($"S{liquid}{liquid}S", 4), "SSSS"]);
        var pile = Pile(2, 5.5f);
        Speed(pile).Y = speed;
        Frames(60);

        Assert.Equal(splash == 0 ? [] : [splash], Effects.Select(effect => effect.effectId));
        Assert.Equal(splash == 0 ? 0 : 1, Sounds.Count());
        Assert.Equal(liquid == '~' ? 20 : 40, Entities.Get<Damping>(pile).Linear);
        Assert.InRange(Speed(pile).Y, -0.4f, 0);
    }

    [Theory]
    [InlineData(3.1f, ""), InlineData(2.5f, "on"), InlineData(2, "on in"), InlineData(1.5f, "on in afloat")]
    [InlineData(1.1f, "on in afloat under")]
    public void TheDepthOfTheWaterDecidesAPlayersStates(float feet, string states)
    {
        Stage.Paint("S~~S", "S~~S", "SSSS");
        var player = Player(2, feet);
        Frames(2);
        (string Name, bool Holds)[] all =
        [
            ("on", Entities.Has<UnitOnWaterComponent>(player)), ("in", Entities.Has<UnitInWaterComponent>(player)),
            ("afloat", Entities.Has<CanFloatCpt>(player)), ("under", Entities.Has<UnitUnderWaterComponent>(player)),
        ];
        Assert.Equal(states, string.Join(' ', all.Where(state => state.Holds).Select(state => state.Name)));
    }

    [Fact]
    public void SurfacingIsMarkedForOneStepAndEndsTheDrag()
    {
        Stage.Paint("S~~S", "S~~S", "SSSS");
        var slime = Creature(2, 1);
        Frames(2);
        Entities.PlaceUnit(slime, new(10, 1));
        Assert.Equal([false, true, false], Enumerable.Range(0, 3).Select(_ =>
        {
            Frames();
            return Entities.Has<UnitExitUnderWaterComponent>(slime);
        }).ToList());
        Assert.Equal(0, Entities.Get<Damping>(slime).Linear);
    }

    [Fact]
    public void ASwimmerWhoPushesAgainstTheBankIsLiftedOut()
    {
        Stage.Paint("S~~SSSSSSSSS", "S~~SSSSSSSSS", "S~~SSSSSSSSS", "SSSSSSSSSSSS");
        var player = Player(2.5f, 3.05f);
        Push(player, 3.5f, 70);
        Assert.Equal(4, Box(player).Bottom, Near);
        Assert.True(Box(player).Left > 3);
    }

    [Fact]
    public void WhoeverIsBuriedStaysThereAndChokesFromTheSecondCheckOn()
    {
        var wading = Player(12.5f, 1);
        var buried = Creature(5.5f, 3.2f);
        Fill(1, 2, 8, 7, Stone);
        Stage.Put(1, 12, Stone);

        FramesUntil(() => Entities.Has<UnitInBlockCpt>(buried));
        Frames(10);
        Assert.Empty(Hits(buried));
        Frames(30);
        Assert.Equal(2, Hits(buried).Count(hit => hit is { damage: 5, deathCause: PlayerDeathCause.Drown }));
        Assert.Equal(0, Vector2.Distance(new(5.5f, 3.2f), new(Box(buried).Center.X, Box(buried).Bottom)), Near);
        Assert.Empty(Hits(wading));
        Assert.False(Box(wading).Grow(-Near).Overlaps(new(12, 1, 1, 1)));
    }

    [Fact]
    public void ABlockOnHisHeadDoesNotShoveAPlayerIntoTheWallOfHisShaft()
    {
        Fill(1, 1, 8, 4, Stone);
        var player = Player(5.5f, 1);
        Stage.Put(2, 5, Stone);
        Frames(60);
        Assert.Equal(5.5f, Box(player).Center.X, Near);
        Assert.Empty(Hits(player));
    }

    /// <summary>There only one way leads out of it, whichever way he presses.</summary>
    [Theory]
    [InlineData(0, 0), InlineData(0, -3), InlineData(0, 3), InlineData(31, 0), InlineData(31, -3), InlineData(31, 3)]
    public void SandThatFallsOnAPlayerAtTheEdgeOfTheWorldLetsHimGo(int column, float speed)
    {
        var player = Player(column + 0.5f, 1);
        Push(player, column == 0 ? -3 : 3, 30);
        var sand = new Rect(column, 1, Width: 1, Height: 4);
        Fill(1, column, 4, 1, Stone);
        Push(player, speed, 30);
        Assert.False(Box(player).Grow(-Near).Overlaps(sand));
        Assert.InRange(Box(player).Center.X, 0, 32);
    }

    [Theory]
    [InlineData(12.1f, -3), InlineData(12.1f, 3), InlineData(12.5f, -3), InlineData(12.5f, 3), InlineData(12.6f, 3)]
    [InlineData(12.9f, -3), InlineData(12.9f, 3)]
    public void SandThatFallsOnAPlayerLetsHimWalkOut(float x, float speed)
    {
        var player = Player(x, 1);
        Fill(1, 12, 4, 1, Stone);
        for (int frame = 0; frame < 30; frame++)
        {
            Push(player, speed, 1);
            Assert.InRange(Box(player).Bottom, 0.99f, 1 + Near);
        }
        Assert.False(Box(player).Grow(-Near).Overlaps(new(12, 1, Width: 1, Height: 4)));
    }

    [Fact]
    public void APileThatIsWalledInCanBeDugOutWhereItLay()
    {
        var pile = Pile(8.5f, 1.4f);
        Frames(5);
        Fill(1, 2, 4, 9, Stone);
        Frames(60);
        Assert.Equal(0, Vector2.Distance(new(8.5f, 1.4f), Box(pile).Center), Near);
    }

    [Fact]
    public void ThePhysicsStepRestsWhileThereAreNoBodies()
    {
        var physics = Stage.World.GetSystem<PhysicsStepGroup>();
        var slime = Creature(5, 1);
        Assert.True(physics.IsRunning);
        Entities.Add<UnitDestroyComponent>(slime);
        Frames(3);
        Assert.False(physics.IsRunning);
    }

    [Fact]
    public void AUnitThatWasPulledDownPastAFloorStaysBelowIt()
    {
        Fill(20, 10, 1, 4, Stone);
        var slime = Creature(5, 25);
        Entities.Add(slime, new UnitBeGrabComponent(new(12, 10), new(5, 25)));
        Frames();
        Entities.Remove<UnitBeGrabComponent>(slime);
        Frames(2);
        Assert.InRange(Box(slime).Bottom, 9.9f, 10);
    }

    [Fact]
    public void ACactusPricksOnceASecond()
    {
        Fill(1, 6, 2, 1, Cactus);
        var player = Player(5.5f, 1);
        Push(player, 3, 150);
        Assert.Equal(3, Hits(player).Count);
        Assert.All(Hits(player), hit => Assert.True(hit is { damage: 10, deathCause: PlayerDeathCause.Trap, direction.X: > 0 }));
    }

    [Fact]
    public void AFlyingPlayerPassesTilesAndASeatedOneStaysPut()
    {
        Fill(1, 3, 4, 1, Stone);
        var flyer = Player(5, 2);
        var sitter = Player(10, 1);
        Entities.Add<UnitInvincibleComponent>(flyer);
        Entities.Add(sitter, new InteractivingComponent(default, new(10, 2.5f, 0)));
        Push(flyer, -10, 60);

        Assert.Equal((Vector2.Zero, (byte)0), (Box(flyer).Min, Contacts(flyer).colliderStatus));
        Assert.Equal((2.5f, Vector2.Zero), (Box(sitter).Bottom, Speed(sitter)));
    }

    [Fact]
    public void AFireballAndATopazStayAtTheWallThatTheyMeet()
    {
        Fill(1, 10, 10, 1, Stone);
        var shots = new[] { Bullet(300010, new(5, 4), 0), Bullet(UnitPhysicSystem.PersistentTopazBulletId, new(5, 8), 0) };
        Frames(60);
        var stopped = shots.Select(Box).ToList();
        Frames(60);
        Assert.All(stopped, box => Assert.Equal(10, box.Right, Near));
        Assert.Equal(stopped, shots.Select(Box));
    }

    [Fact]
    public void ARoundUnitStandsByTheBoxAroundIt()
    {
        var slime = Creature(5, 4);
        Entities.Add(slime, Collider.Capsule(new(0, 0.3f), new(0, 1.3f), 0.5f));
        Frames(90);
        Assert.Equal(1.2f, Entities.Get<Engine.Entities.Position>(slime).Value.Y, Near);
    }

    [Theory]
    [InlineData(Stone, 10, 3, true), InlineData(Plank, 10, 3, false)]
    [InlineData(Stone, 14, 3, false), InlineData(Stone, 10, 6, false)]
    public void AGrabHoldsUntilABlockLiesBetween(int tile, int column, int row, bool breaks)
    {
        Stage.Put(row, column, tile);
        var slime = Creature(6, 3);
        Entities.Add(slime, new UnitBeGrabComponent(new(7, 3), new(12, 3)));
        Frames(90);
        Assert.Equal(breaks, !Entities.Has<UnitBeGrabComponent>(slime));
        Assert.Equal(breaks ? 1 : 3, Box(slime).Bottom, Near);
    }

    [Fact]
    public void OneWhoIsBuriedInTheLowestRowsIsNotLeftBelowTheWorld()
    {
        Fill(0, 4, 4, 4, Stone);
        var player = Player(6, -0.1f);
        Frames();
        Assert.Equal(0, Box(player).Bottom);
    }

    [Fact]
    public void InTheStepInWhichAGrabBreaksTheGroundHoldsAgain()
    {
        Stage.Put(1, 10, Stone);
        var slime = Creature(6, 1);
        Entities.Add(slime, new UnitBeGrabComponent(new(6, 1), new(12, 1)));
        Frames();
        Assert.Equal(1, Box(slime).Bottom);
    }
}
