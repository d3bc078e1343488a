using Engine.Entities;
using Engine.Physics;
using Thornveil.Network;
using ThornveilCreatureComponent;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

public class LifeCycleTests : UnitStage
{
    static readonly Vector2 Here = new(5, 5);
    static InfoBlob AnApple => UnitManager.GetDropItemInfo(Apple, 1);

    [Fact]
    public void AUnitIsRegisteredTheFrameAfterItsOrderAndGoneTheFrameAfterItsMark()
    {
        uint id = Units.CreateLocalItem(Here, AnApple);
        Frames();
        Assert.True(Units.GetEntity(id).IsNone);
        Frames();
        var unit = Units.GetEntity(id);

        Entities.Add<UnitDestroyComponent>(unit);
        Frames();
        Assert.Equal((true, false), (Entities.Exists(unit), Units.Units.ContainsKey(id)));
        Frames();
        Assert.False(Entities.Exists(unit));
    }

    [Fact]
    public void DelayedRequestsAndRecordsBehindTheGateWait()
    {
        var request = new UnitCreateComponent { unitType = UnitType.ITEM, unitPos = Here, info = AnApple, local = true };
        Entities.Create(new UnitCreateDelayComponent(0.5f, request));
        Frames(30);
        Assert.Empty(Units.Units);

        WorldEntryWarmupGate.Begin();
        Frames(30);
        Assert.Empty(Units.Units);
        WorldEntryWarmupGate.AllowUnitCreation();
        Frames(2);
        Assert.Single(Units.Units);
    }

    [Fact]
    public void DelaysAndFadesEndUnitsOnTime()
    {
        var delayed = Creature(5, 1);
        var fading = Creature(9, 1);
        Entities.Add(delayed, new UnitDestroyDelayComponent(0.25f));
        Entities.Add(fading, new UnitDisappearComponent(1, 1));
        Frames(17);
        Assert.True(Entities.Exists(delayed));
        Frames(13);
        Assert.False(Entities.Exists(delayed));
        Assert.Equal(0.5f, Entities.Get<CreatureSpineComponent>(fading).opacity, 0.001f);
        Frames(33);
        Assert.False(Entities.Exists(fading));
    }

    [Fact]
    public void EveryCreatureAndBulletOfTheTablesHasABodyThatFitsWhereItSpawns()
    {
        var tables = ConfigManager.Instance;
        Assert.All(tables.BulletDataMap.Values, row => Assert.False(Units.GetUnitEcsObject(row.Id).IsNone, row.PrefabUrl));
        Assert.All(tables.CreatureDataMap.Values,
            row => Assert.Equal(row.Hp, Entities.Get<CreatureInfomationComponent>(Creature(16, 9, row.Id)).hp));
        Assert.All(tables.NatureCreateDataMap.Values.Where(rule => tables.CreatureDataMap[rule.Id].MoveType == 0), rule =>
        {
            var size = Entities.Get<Collider>(Units.GetUnitEcsObject(rule.Id)).Bounds.Size;
            Assert.Equal(rule.UnitSpaceSize, Vector2.Max(size, rule.UnitSpaceSize));
        });
    }

    [Fact]
    public void OrdersThatCannotBeFilledAreDroppedAndAMissingTemplateIsLoggedOnce()
    {
        List<LogMessage> errors = [];
        Log.Message += Note;
        Units.CreateLocalCreature(Here, default, 999);
        Units.CreateLocalCreature(Here, default, 999);
        Units.CreateLocalCreature(Here, default, -1);
        Units.CreateLocalItem(Here, UnitManager.GetDropItemInfo(Apple, 0));
        Units.CreateLocalItem(Here, UnitManager.GetDropItemInfo(7, 1));
        Units.CreateLocalItem(Here, new(AnApple.Span[..7]));
        Frames(5);
        Log.Message -= Note;

        Assert.Empty(Units.Units);
        Assert.Empty(Units.PendingRecords);
        Assert.Contains("kind = 999", Assert.Single(errors, message => message.Level == LogLevel.Error).Text);

        void Note(LogMessage message) => errors.Add(message);
    }

    [Theory]
    [InlineData(0), InlineData(1), InlineData(2), InlineData(3)]
    public void NothingThatWasOnItsWayTurnsUpInTheNextWorld(int framesUnderWay)
    {
        Units.CreateLocalItem(Here, AnApple);
        Entities.Create(new UnitCreateComponent { unitType = UnitType.CREATURE, unitPos = Here, local = true });
        Frames(framesUnderWay);
        Entity[] blows = [Entities.Create(new UnitAttackRectComponent()), Entities.Create(new UseDefendEuqipmentCpt())];
        Units.ClearRegisteredUnits();
        Assert.DoesNotContain(blows, Entities.Exists);
        Frames(5);
        Assert.True(Entities.Query().All<UnitIDComponent>().IsEmpty);
    }

    [Theory]
    [InlineData(20.2f, 1, 20.5f, 1), InlineData(10.5f, 2, 10.5f, 4), InlineData(4.5f, 1, 3.5f, 1)]
    [InlineData(25.5f, 20, 25.5f, 1), InlineData(25.2f, 21, 25.2f, 21)]
    public void ABuriedOrUnderminedSpawnPointMovesToFirmGroundNearby(float x, float y, float toX, float toY)
    {
        Fill(1, 4, 3, 13, Stone);
        Assert.Equal(new(toX, toY), PlayerReviveApplyUtil.ResolveSpawnWorldPosition(new(x, y)));
    }

    /// <summary>He stands in it, or it is at his head.</summary>
    [Theory, InlineData(1, 18, 5, 17.5f), InlineData(2, 20, 1, 19.5f)]
    public void WhoseHomeIsFullOfLavaWakesBesideIt(int row, int column, int width, float toX)
    {
        foreach (var cell in Stage.Grid.Box(row, column, 1, width)) cell.WriteLiquids(water: 0, lava: byte.MaxValue);
        Assert.Equal(new(toX, 1), PlayerReviveApplyUtil.ResolveSpawnWorldPosition(new(20.5f, 1)));
    }

    [Fact]
    public void WarmingUpTakesWhatIsOrderedAndOnlyTheWildlifeOfThePlayersBiome()
    {
        Assert.Contains(CreatureIDConst.OSTRICH, Units.CollectInitialWarmupUnitPrefabIndices());

        Units.CreateLocalPlayer(Here, default);
        Units.CreateLocalCreature(Here, default, KindOf(CreatureIDConst.BEE));
        var inTheDeep = Units.CollectInitialWarmupUnitPrefabIndices();

        Assert.Equal([UnitType.PLAYER, UnitType.ITEM, CreatureIDConst.BEE], inTheDeep[..3]);
        Assert.Contains(CreatureIDConst.DRAGONFISH, inTheDeep);
        Assert.DoesNotContain(CreatureIDConst.OSTRICH, inTheDeep);
    }

    [Fact]
    public void TheBlobMakesStatuesRisersAndStabledMounts()
    {
        var statue = Creature(5, 1, info: UnitManager.GetCreatureStatueCreateInfo(4, faceLeft: true));
        Assert.Equal(new(1, 4, true, 1, 0), Entities.Get<PetrifiedStatueComponent>(statue));
        Assert.Equal((true, 1), (Entities.Has<UnitInvincibleComponent>(statue), Entities.Get<UnitStunCounterCpt>(statue).count));

        var ghoul = Born(Units.CreateLocalCreature(Here, UnitManager.GetSummonRiseCreatureInfo(), KindOf(CreatureIDConst.GHOUL)));
        Frames(20);
        Assert.Equal(3, Box(ghoul).Bottom);
        Assert.True(Entities.Get<GhoulUnitComponent>(ghoul) is { onCall: 1, callRecoverTimer: 2, callEndY: 5 });

        var saved = CreatureBlob.Write(hp: 7, stable: (1, 20), saddleId: ItemIDConst.ITEM_ID_DARK_ALPACA_SADDLE);
        var alpaca = Born(Units.CreateLocalCreature(Here, saved, 0));
        Assert.Equal((7, 21.5f), (Entities.Get<CreatureInfomationComponent>(alpaca).hp, Box(alpaca).Center.X));
        Assert.True(Entities.Has<DarkAlpacaAppearanceComponent>(alpaca)
            && Entities.Get<MountableCreatureComponent>(alpaca).isSaddled == 1);
    }

    [Theory]
    [InlineData(true, 2), InlineData(false, 3)]
    public void ANestCountsItsDeadButWhatReplacedItIsLeftAlone(bool isStillANest, int alive)
    {
        int hive = ConfigManager.Instance.TileDataMap.Values.First(tile => tile.UpdateInfo.Type == TileUpdateType.Nest).Id;
        var cell = Stage.Put(1, 20, isStillANest ? hive : 50000);
        cell.Add(new ThornveilTileComponent.TileExtraDataComponent(new TileNestMemberData { creatureNum = 3 }.InCode()));
        var bee = Born(Units.NatureCreateLocalCreature(Here, 16, CreateType.NestCreate, CreatureBlob.Write(8, nest: (1, 20))));

        Entities.Add<UnitDestroyComponent>(bee);
        Frames(3);
        Assert.Equal(alive, new TileNestMemberData(cell.ExtraData).creatureNum);
    }

    [Fact]
    public void ASecondUnitUnderOneIdReplacesTheFirstAndGetsTheWaitingMark()
    {
        Units.MarkMapEntityPersistent(57);
        var first = Born(Units.CreateRemoteCreature(57, 13, Here, default, CreateType.None, 0));
        var look = Entities.Get<TreeSpiritUnitComponent>(first);
        Assert.True(Entities.Has<CreatureMarkedForeverComponent>(first));
        Assert.Equal(Here, Entities.Get<Position>(first).XY);

        var second = Born(Units.CreateLocalCreatureWithExplicitUnitId(57, Here, default, 13));
        Assert.False(Entities.Exists(first));
        Assert.Equal(look, Entities.Get<TreeSpiritUnitComponent>(second));
    }

    [Fact]
    public void APeerCountsOnlyInBlocksOfItsOwn()
    {
        Units.CreateLocalItemWithExplicitUnitId(5, Here, AnApple);
        Units.CreateLocalItemWithExplicitUnitId(3, Here, AnApple);
        Units.CreateLocalItemWithExplicitUnitId(10002, Here, AnApple);
        Assert.Equal(6u, Units.NextUnitId());
        var hosts = Enumerable.Range(0, 25000).Select(_ => Units.NextUnitId()).ToHashSet();

        Units.ClearRegisteredUnits();
        Units.CreateLocalPlayerWithExplicitUnitId(10001, Here, default);
        var guests = Enumerable.Range(0, 25000).Select(_ => Units.NextUnitId()).ToList();

        Assert.Equal(10002u, guests[0]);
        Assert.Equal(50000, hosts.Union(guests).Count());
        Assert.DoesNotContain(hosts, id => id is > 10000 and <= 1000000);
    }

    [Theory]
    [InlineData(true, "Spawned 100000, Spawned 200000, Spawned 300000, Spawned 100000, "
        + "Despawned 100000, Despawned 100000, Despawned 200000, Despawned 300000")]
    [InlineData(false, "SpawnWanted 100000, SpawnWanted 200000, SpawnWanted 100000, Spawned 300000, Despawned 300000")]
    public void TheHostAnnouncesUnitsAndAGuestAsksForThem(bool isHost, string heard)
    {
        List<string> reports = [];
        ThornveilNetworkSession.Instance.SetSessionState(SessionState.InRoom, isHost);
        NetGameManager.Instance = new() { LocalUnitId = 10001, WorldInitDone = true };
        NetGameManager.Instance.On<UnitReport>(report => reports.Add($"{report.GetType().Name} " + report switch
        {
            UnitReport.Spawned(var record) => record.unitType,
            UnitReport.SpawnWanted(var record) => record.unitType,
            _ => ((UnitReport.Despawned)report).UnitType,
        }));

        Units.CreateLocalItem(Here, AnApple);
        Units.CreateLocalCreature(Here, default, 1);
        Units.CreateLocalBullet(0, Here, 0, default, Entity.None, 0);
        Entities.Create(new UnitCreateComponent { unitType = UnitType.ITEM, unitPos = Here, info = AnApple, local = true });
        Frames(3);
        Assert.Equal(isHost ? 4 : 1, Units.Units.Count);
        foreach (var unit in Units.Units.Values) Entities.Add<UnitDestroyComponent>(unit);
        Frames(2);

        Assert.Equal(heard.Split(", ").Order(), reports.Order());
    }

    [Theory]
    [InlineData(true, 1), InlineData(false, 0)]
    public void OnlyTheHostTellsTheRoomOfACreaturesShot(bool isHost, int announcements)
    {
        var archer = Creature(5, 1, CreatureIDConst.SKELETON_ARCHER);
        List<UnitReport> reports = [];
        ThornveilNetworkSession.Instance.SetSessionState(SessionState.InRoom, isHost);
        NetGameManager.Instance = new() { WorldInitDone = true };
        NetGameManager.Instance.On<UnitReport>(reports.Add);

        var arrow = UnitManager.BuildCreatureBulletInfo(1, TargetType.All);
        Born(Units.Enqueue(new()
        {
            unitId = Units.NextUnitId(),
            unitType = UnitType.BULLET,
            unitPos = Here,
            info = arrow,
            creatorEntity = archer,
            local = true,
        }));

        Assert.Equal(announcements, reports.Count(report => report is UnitReport.Spawned { Record.velocity: > 0 }));
    }
}
