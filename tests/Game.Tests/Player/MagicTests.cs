using Engine.Entities;
using Engine.Physics;
using Thornveil.Network;
using ThornveilAudioSystem;
using ThornveilCreatureComponent;
using ThornveilPlayerSystem;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

public class MagicTests : PlayerAtTheControls
{
    const int Pyroblast = 60000003, FireWall = 60000006, DragonsBreath = 60000009, Flame = 60000012, Rock = 60000028;
    const int Spikes = 60000031, Recall = 60000025, Petrify = 60000043, Pill = 60000046, Drill = 60000061;
    const int Hawk = 60000055, Undead = 60000064;
    const int GoldOre = 130003, GhoulHead = 190020, LowStep = 190009;
    const string DrillSound = SoundList.Folder + "cast_drill_loop";

    /// <summary>The hand delay and the cast time run side by side.</summary>
    const int FramesToCast = 20;

    List<Entity> Bullets => Entities.Query().All<BulletUnitComponent, UnitInitedComponent>().ToList();

    Vector2 Shoulder => DigAim.Of(Entities, Player, atTiles: true).Arm;

    void Cast(Vector2 mark, int frames)
    {
        PointAt(mark);
        Hold(GameAction.Use, frames);
    }

    [Theory]
    [InlineData(FireBall, 0, 10)]
    [InlineData(FireBall, 13, 9)]
    [InlineData(FireBall, 60, 6)]
    [InlineData(FireBall, 90, 5)]
    [InlineData(FireBall, 185, 9)]
    [InlineData(Rock, 20, 8)]
    [InlineData(Rock, 150, 7)]
    [InlineData(DragonsBreath, 40, 6)]
    [InlineData(Pill, 0, 8)]
    public void AShotPassesWithinHalfATileOfThePointer(int magic, float degrees, float distance)
    {
        Take(magic);
        Frames(60);
        var mark = Shoulder + Velocity.Along(degrees, distance).Linear;
        PointAt(mark);
        GameAction.Use.Press();
        Frames(magic == Pill ? 100 : FramesToCast);
        if (magic != DragonsBreath) GameAction.Use.Release();

        FramesUntil(() => Bullets.Exists(shot => Vector2.Distance(Entities.Get<Position>(shot).XY, mark) < 0.5f), maxFrames: 90);
    }

    [Theory]
    [InlineData(FireBall, 4, 4, 1, 1)]
    [InlineData(Pyroblast, 10, 0, 0, 0)]
    [InlineData(FireBall, 22, 4, 1, 1)]
    [InlineData(Spikes, 22, 9, 1, 3)]
    [InlineData(Pyroblast, 60, 12, 0, 0)]
    [InlineData(Pyroblast, 95, 12, 1, 1)]
    [InlineData(Flame, 20, 1, 1, 0)]
    [InlineData(Flame, 85, 6, 6, 0)]
    [InlineData(Pill, 19, 6, 1, 1)]
    [InlineData(Drill, 40, 0, 0, 0)]
    public void AHoldCostsWhatItHasCastAndLeavesNothingRunning(int magic, int frames, float mana, int charges, int bullets)
    {
        Take(magic);
        int full = Bag.GetItemCount(magic);
        Cast(Shoulder + new Vector2(3, 4), frames);
        Frames(25);

        Assert.Equal((60 - mana, full - charges, bullets), (Vitals.mp, Bag.GetItemCount(magic), Bullets.Count));
    }

    [Theory]
    [InlineData(FireBall, 56)]
    [InlineData(Pyroblast, 60)]
    public void AFlickOfTheStickCastsWhatNeedsNoCharge(int magic, float manaLeft)
    {
        Take(magic);
        Hub.ItemJoyStickVector(Vector2.One);
        Frames(4);
        Hub.ItemJoyStickVector(Vector2.Zero);
        Frames(25);
        Assert.Equal((manaLeft, magic == FireBall ? 1 : 0), (Vitals.mp, Bullets.Count));
    }

    [Fact]
    public void AClickCastsTheSpellThatWasChosenInTheSameFrame()
    {
        Take(Flame);
        Take(FireBall);
        Bag.ActivateInventoryItem(Bag.FindSlot(item => item.ItemId == Flame));
        Frames(3);
        Bag.ActivateInventoryItem(Bag.FindSlot(item => item.ItemId == FireBall));
        Cast(Shoulder + Vector2.One, frames: 4);
        Frames(25);
        Assert.Equal(56, Vitals.mp);
    }

    [Fact]
    public void AClickIsEnoughForTheWayHome()
    {
        CurrentWorld.Instance.ResetSpawnPoints(10, 5);
        Take(Recall);
        Cast(Shoulder + Vector2.One, frames: 4);
        FramesUntil(() => Feet.X == 5.5f, maxFrames: 330);
    }

    [Theory, InlineData("release"), InlineData("pause"), InlineData("death")]
    public void TheEndlessSoundOfACastStopsWhenItIsBrokenOff(string reason)
    {
        AudioManager.Instance.WorldPlaybackEnabled = true;
        NetGameBootstrap.NotifyWorldPlayReady();
        Take(Drill);
        PointAt(Shoulder + Vector2.One);
        GameAction.Use.Press();
        Frames(40);
        Assert.True(SoundFacade.Instance.Exsit(DrillSound));

        if (reason == "release") GameAction.Use.Release();
        if (reason == "pause") GameplayPause.PauseForSoloMenu();
        if (reason == "death") Entities.Add<UnitDieComponent>(Player);
        Frames(3);
        Assert.False(SoundFacade.Instance.Exsit(DrillSound));
    }

    [Theory]
    [InlineData(Mud, Mud), InlineData(Stone, Stone)]
    [InlineData(GoldOre, Stone), InlineData(Sand, Stone), InlineData(Brick, Stone)]
    public void AShelterIsOfTheGroundAndMultipliesNothingElse(int under, int walls)
    {
        Put(8, 30, Stone, columns: 5);
        Put(9, 32, under);
        Take(Drill);
        Cast(Shoulder + Vector2.One, frames: 80);

        // Moss may have grown on the roof.
        Assert.All([Grid[12, 32], Grid[10, 30], Grid[11, 34]],
            cell => Assert.Equal(ConfigManager.GetTileTypeById(walls), cell.Type));
    }

    [Fact]
    public void ABallOfWindWaitsInHisHandForAsLongAsHeHoldsIt()
    {
        Take(Pill);
        Cast(Shoulder + new Vector2(3, 4), frames: 21 * 60);
        Assert.Single(Bullets);
    }

    /// <summary>He stands in column 32, and points at the height of his feet, his middle and his head.</summary>
    [Theory]
    [InlineData(2, 8, 0.3f), InlineData(2, -8, 0.3f), InlineData(2, 8, 0.9f), InlineData(2, -8, 0.9f)]
    [InlineData(2, 8, 1.7f), InlineData(2, -8, 1.7f), InlineData(3, 8, 0.9f), InlineData(3, -8, 0.9f)]
    [InlineData(4, 8, 0.9f), InlineData(4, -8, 0.9f)]
    public void ABallOfWindFliesThroughALowTunnel(int height, int distance, float aim)
    {
        Put(10 + height, 16, Stone, columns: 33);
        Take(Pill);
        Cast(Feet + new Vector2(distance, aim), frames: 100);
        FramesUntil(() => MathF.Abs(Entities.Get<Position>(Assert.Single(Bullets)).XY.X - Feet.X) > 7.5f, maxFrames: 40);
    }

    /// <summary>In its ceiling a hawk would choke, above it he would be shut off, and a ghoul could hang for ever.</summary>
    [Theory, InlineData(Hawk, 2), InlineData(Hawk, 3), InlineData(Undead, 2), InlineData(Undead, 3)]
    public void WhoIsCalledInALowTunnelIsBornInIt(int magic, int height)
    {
        Put(10 + height, 16, Stone, columns: 33);
        Put(10, 30, Stone, rows: height);
        Put(10, 31, GhoulHead);
        Take(magic);
        Cast(Shoulder + Vector2.One, frames: 120);
        var called = Assert.Single(Entities.Query().All<CreatureUnitComponent, UnitOwnerComponent>().ToList());
        Assert.InRange(Entities.UnitBox(called).Top, 10, 10 + height);
    }

    [Fact]
    public void InARoomAHawkStillComesFromAboveHim()
    {
        Put(14, 16, Stone, columns: 33);
        Take(Hawk);
        PointAt(Shoulder + Vector2.One);
        GameAction.Use.Press();
        var hawks = Entities.Query().All<CreatureUnitComponent, UnitOwnerComponent>();
        FramesUntil(() => hawks.Count == 1, maxFrames: 120);
        Assert.InRange(Entities.UnitBox(hawks.ToList()[0]).Bottom, 12, 13.1f);
    }

    [Theory, InlineData(31), InlineData(33)]
    public void ABallOfWindDoesNotBurstOnAStepBesideHim(int step)
    {
        Put(10, step, Stone);
        Take(Pill);
        Cast(Shoulder + new Vector2(7 * (step - 32), 0), frames: 60);
        Frames(5);
        Assert.Single(Bullets);
    }

    [Theory, InlineData(-1), InlineData(1)]
    public void AWallOfFireIsAsWideBesideACliff(int side)
    {
        Put(10, 32 + 2 * side, Stone, rows: 4);
        Take(FireWall);
        Cast(Shoulder + new Vector2(4 * side, 0), FramesToCast);
        Frames(30);
        var flames = Bullets.ConvertAll(flame => Entities.UnitBox(flame).Center.X).Order().ToList();
        Assert.All(flames.Zip(flames.Skip(1)), pair => Assert.Equal(1, pair.Second - pair.First, 0.01f));
        Assert.Equal(5, flames.Count);
    }

    [Fact]
    public void WhatWasPaidAtTheStartOfAChargeIsNotAskedForAgain()
    {
        Take(Pyroblast);
        Vitals.mp = 12;
        Cast(Shoulder + new Vector2(3, 4), frames: 95);
        Assert.Equal((0, 1), (Vitals.mp, Bullets.Count));
    }

    [Theory]
    [InlineData(-1, true, true)]
    [InlineData(-1, true, false)]
    [InlineData(-1, false, true)]
    [InlineData(2, true, true)]
    [InlineData(2, false, true)]
    public void AChargeThatIsLetGoFliesWhereHePointsIfItsRowSaysSo(float gatherTime, bool isInHisHand, bool flies)
    {
        var tables = ConfigManager.Instance;
        var row = tables.MagicDataMap[Pyroblast] with
        {
            GatherTime = gatherTime,
            CreateBulletWhenAccum = isInHisHand,
            CastWhenAccumBreak = flies,
            BulletDestroyDelay = 0.5f,
        };
        tables.MagicDataMap = new([.. tables.MagicDataMap, row], lastWins: true);
        Take(Pyroblast);
        int full = Bag.GetItemCount(Pyroblast);
        PointAt(Shoulder + new Vector2(-6, 6));
        GameAction.Use.Press();
        Frames(80);
        Assert.Equal(isInHisHand ? 1 : 0, Bullets.Count);
        Assert.All(Bullets, held => Assert.InRange(Vector2.Distance(Entities.Get<Position>(held).XY, Shoulder), 0, 2.5f));

        GameAction.Use.Release();
        Frames(10);
        var velocity = Entities.Get<Velocity>(Assert.Single(Bullets)).Linear;
        var expected = Velocity.Along(135, flies ? tables.BulletDataMap[row.BulletId].Velocity : 0).Linear;
        Assert.InRange(Vector2.Distance(expected, velocity), 0, 2);
        Assert.Equal((48, flies ? full - 1 : full), (Vitals.mp, Bag.GetItemCount(Pyroblast)));
        FramesUntil(() => Bullets.Count == 0, maxFrames: 40);
    }

    [Fact]
    public void AChannelEndsWithTheManaWithAnotherItemAndWithDeath()
    {
        Take(Apple);
        Take(DragonsBreath);
        PointAt(Shoulder + new Vector2(3, 4));
        GameAction.Use.Press();
        Action[] ends = [() => Vitals.mp = 1, () => Bag.ActivateInventoryItem(0), () => Vitals.hp = 0];
        foreach (var end in ends)
        {
            Vitals.mp = 60;
            if (Bag.ItemSelectItem?.ItemId != DragonsBreath) Bag.ActivateInventoryItem(1);
            FramesUntil(() => Bullets.Count == 1);
            end();
            FramesUntil(() => Bullets.Count == 0, maxFrames: 45);
            Assert.True(Vitals.mp >= 0);
        }
    }

    [Fact]
    public void APauseEndsAStreamLikeAReleaseAndDelaysARecall()
    {
        Take(Flame);
        PointAt(Shoulder + new Vector2(3, 4));
        GameAction.Use.Press();
        FramesUntil(() => Bullets.Count == 1);
        Pause();
        FramesUntil(() => Bullets.Count == 0, maxFrames: 45);
        GameAction.Use.Release();

        CurrentWorld.Instance.ResetSpawnPoints(10, 5);
        Take(Recall);
        Cast(Shoulder + Vector2.One, FramesToCast + 2);
        Pause();
        FramesUntil(() => Feet.X == 5.5f, maxFrames: 305);
    }

    [Theory]
    [InlineData(0, CreatureIDConst.ALPACA, true)]
    [InlineData(Plank, CreatureIDConst.ALPACA, true)]
    [InlineData(Stone, CreatureIDConst.ALPACA, false)]
    [InlineData(Door, CreatureIDConst.ALPACA, false)]
    [InlineData(0, CreatureIDConst.FORTRESS_GUARDIAN, false)]
    public void TheBeamStopsAtWallsAndSparesTheGuardian(int between, int species, bool turns)
    {
        Take(Petrify);
        if (between != 0) Put(between == Door ? 10 : 11, 35, between);
        var victim = Spawn(species - UnitType.CREATURE, new(39, 10));
        Entities.Add(victim, new UnitStunCounterCpt(1));
        Cast(new(39, 11.2f), frames: 145);

        Assert.Equal(5, Bag.GetItemCount(Petrify));
        Assert.Equal(turns, Entities.Has<PetrifiedStatueComponent>(victim));
    }

    /// <summary>
    /// An alpaca's body is 1.4 wide, that of an ancient slime 3.4. Three leap: against a shut door, over a platform, over a step.
    /// </summary>
    [Theory]
    [InlineData(CreatureIDConst.ALPACA, 40.3f, 16, 13), InlineData(CreatureIDConst.ALPACA, 40.6f, 16, 10)]
    [InlineData(CreatureIDConst.ANCIENT_SLIME, 38.8f, 16, 13)]
    [InlineData(CreatureIDConst.ALPACA, 34.55f, 10.5f, 10), InlineData(CreatureIDConst.ALPACA, 30.5f, 14, 13)]
    [InlineData(CreatureIDConst.ALPACA, 25.5f, 14.7f, 11.5f)]
    public void WhoTurnsToStoneInTheAirFallsOntoWhatWouldHaveHeldHim(int creatureId, float x, float y, float restsAt)
    {
        Put(10, 39, Stone, rows: 3);
        Put(10, 35, Door);
        Put(12, 30, Plank);
        Put(11, 25, LowStep);
        var victim = Spawn(UnitManager.GetUnitKind(creatureId), new(x, 16));
        Entities.PlaceUnit(victim, new(x, y));
        PetrificationTypeCasting.Petrify(World, victim, []);
        Assert.Equal(restsAt, Entities.UnitBox(victim).Bottom, 0.05f);
    }

    [Fact]
    public void RecallPutsOutTheFireThatTheHeatHasLit()
    {
        CurrentWorld.Instance.ResetSpawnPoints(10, 5);
        World.GetSystem<ThornveilBuffSystem.BuffCreateSystem>().AddBuffToUnit(Player, (uint)BuffId.Burn, 1, -1);
        Take(Recall);
        Cast(Shoulder + Vector2.One, FramesToCast + 2);
        FramesUntil(() => Feet.X == 5.5f, maxFrames: 305);
        Frames(2);
        Assert.False(Entities.HasLocalBuff(Player, BuffId.Burn));
    }
}
