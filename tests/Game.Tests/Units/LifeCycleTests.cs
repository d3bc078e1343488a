using Engine.Entities;
using Engine.Physics;
using Thornveil.Network;
using ThornveilCreatureComponent;
using ThornveilUnitComponent;

namespace Thornveil.Tests.Units;

public class LifeCycleTests : UnitStage
{
    static readonly Vector2 Here = new(5, 5);
    static InfoBlob AnApple => UnitManager.GetDropItemInfo(Apple, 1);

    public override void Dispose()
    {
        NetGameManager.Instance = null;
        ThornveilNetworkSession.Instance.SetSessionState(SessionState.Idle);
        base.Dispose();
    }

    [Fact]
    public void A_unit_is_registered_the_frame_after_its_order_and_gone_the_frame_after_its_mark()
    {
        uint id = Units.CreateLocalItem(Here, AnApple);
        Step();
        Assert.True(Units.GetEntity(id).IsNone);
        Step();
        var unit = Units.GetEntity(id);

        Entities.Add<UnitDestroyComponent>(unit);
        Step();
        Assert.Equal((true, false), (Entities.Exists(unit), Units.Units.ContainsKey(id)));
        Step();
        Assert.False(Entities.Exists(unit));
    }

    [Fact]
    public void Delayed_requests_and_records_behind_the_gate_wait()
    {
        var request = new UnitCreateComponent { unitType = UnitType.ITEM, unitPos = Here, info = AnApple, local = true };
        Entities.Create(new UnitCreateDelayComponent(0.5f, request));
        Step(30);
        Assert.Empty(Units.Units);

        WorldEntryWarmupGate.Begin();
        Step(30);
        Assert.Empty(Units.Units);
        WorldEntryWarmupGate.AllowUnitCreation();
        Step(2);
        Assert.Single(Units.Units);
    }

    [Fact]
    public void Delays_and_fades_end_units_on_time()
    {
        var (delayed, fading) = (Creature(5, 1), Creature(9, 1));
        Entities.Add(delayed, new UnitDestroyDelayComponent(0.25f));
        Entities.Add(fading, new UnitDisappearComponent(1, 1));
        Step(17);
        Assert.True(Entities.Exists(delayed));
        Step(13);
        Assert.False(Entities.Exists(delayed));
        Assert.Equal(0.5f, Entities.Get<CreatureSpineComponent>(fading).opacity, 0.001f);
        Step(33);
        Assert.False(Entities.Exists(fading));
    }

    [Fact]
    public void Every_creature_and_bullet_of_the_tables_has_a_body_that_fits_where_it_spawns()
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
    public void Orders_that_cannot_be_filled_are_dropped_and_a_missing_template_is_logged_once()
    {
        List<LogMessage> errors = [];
        Log.Message += Note;
        Units.CreateLocalCreature(Here, default, 999);
        Units.CreateLocalCreature(Here, default, 999);
        Units.CreateLocalCreature(Here, default, -1);
        Units.CreateLocalItem(Here, UnitManager.GetDropItemInfo(Apple, 0));
        Units.CreateLocalItem(Here, UnitManager.GetDropItemInfo(7, 1));
        Units.CreateLocalItem(Here, new(AnApple.Span[..7]));
        Step(5);
        Log.Message -= Note;

        Assert.Empty(Units.Units);
        Assert.Empty(Units.PendingRecords);
        Assert.Contains("kind = 999", Assert.Single(errors, message => message.Level == LogLevel.Error).Text);

        void Note(LogMessage message) => errors.Add(message);
    }

    [Theory]
    [InlineData(0), InlineData(1), InlineData(2), InlineData(3)]
    public void Nothing_that_was_on_its_way_turns_up_in_the_next_world(int framesUnderWay)
    {
        Units.CreateLocalItem(Here, AnApple);
        Entities.Create(new UnitCreateComponent { unitType = UnitType.CREATURE, unitPos = Here, local = true });
        Step(framesUnderWay);
        Units.ClearRegisteredUnits();
        Step(5);
        Assert.True(Entities.Query().All<UnitIDComponent>().IsEmpty);
    }

    [Theory]
    [InlineData(20.2f, 1, 20.5f, 1), InlineData(10.5f, 2, 10.5f, 4), InlineData(4.5f, 1, 3.5f, 1)]
    [InlineData(25.5f, 20, 25.5f, 1), InlineData(25.2f, 21, 25.2f, 21)]
    public void A_buried_or_undermined_spawn_point_moves_to_firm_ground_nearby(float x, float y, float toX, float toY)
    {
        Fill(1, 4, 3, 13, Stone);
        Assert.Equal(new(toX, toY), PlayerReviveApplyUtil.ResolveSpawnWorldPosition(new(x, y)));
    }

    [Fact]
    public void Warming_up_takes_what_is_ordered_and_only_the_wildlife_of_the_players_biome()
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
    public void The_blob_makes_statues_risers_and_stabled_mounts()
    {
        var statue = Creature(5, 1, info: UnitManager.GetCreatureStatueCreateInfo(4, faceLeft: true));
        Assert.Equal(new(1, 4, true, 1, 0), Entities.Get<PetrifiedStatueComponent>(statue));
        Assert.Equal((true, 1), (Entities.Has<UnitInvincibleComponent>(statue), Entities.Get<UnitStunCounterCpt>(statue).count));

        var ghoul = Born(Units.CreateLocalCreature(Here, UnitManager.GetSummonRiseCreatureInfo(), KindOf(CreatureIDConst.GHOUL)));
        Step(20);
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
    public void A_nest_counts_its_dead_but_what_replaced_it_is_left_alone(bool isStillANest, int alive)
    {
        int hive = ConfigManager.Instance.TileDataMap.Values.First(tile => tile.UpdateInfo.Type == TileUpdateType.Nest).Id;
        var cell = Stage.Put(1, 20, isStillANest ? hive : 50000);
        cell.Add(new ThornveilTileComponent.TileExtraDataComponent(new TileNestMemberData { creatureNum = 3 }.InCode()));
        var bee = Born(Units.NatureCreateLocalCreature(Here, 16, CreateType.NestCreate, CreatureBlob.Write(8, nest: (1, 20))));

        Entities.Add<UnitDestroyComponent>(bee);
        Step(3);
        Assert.Equal(alive, new TileNestMemberData(cell.ExtraData).creatureNum);
    }

    [Fact]
    public void A_second_unit_under_one_id_replaces_the_first_and_gets_the_waiting_mark()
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
    public void A_peer_counts_only_in_blocks_of_its_own()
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
    [InlineData(true, "Spawned 100000, Spawned 200000, Spawned 300000, Spawned 100000, Despawned 200000, Despawned 300000")]
    [InlineData(false, "SpawnWanted 100000, SpawnWanted 200000, Spawned 300000, Despawned 300000")]
    public void The_host_announces_units_and_a_guest_asks_for_them(bool isHost, string heard)
    {
        List<string> reports = [];
        ThornveilNetworkSession.Instance.SetSessionState(SessionState.InRoom, isHost);
        NetGameManager.Instance = new() { LocalUnitId = 10001, WorldInitDone = true };
        NetGameManager.Instance.UnitReported += report => reports.Add($"{report.GetType().Name} " + report switch
        {
            UnitReport.Spawned(var record) => record.unitType,
            UnitReport.SpawnWanted(var record) => record.unitType,
            _ => ((UnitReport.Despawned)report).UnitType,
        });

        Units.CreateLocalItem(Here, AnApple);
        Units.CreateLocalCreature(Here, default, 1);
        Units.CreateLocalBullet(0, Here, 0, default, Entity.None, 0);
        Entities.Create(new UnitCreateComponent { unitType = UnitType.ITEM, unitPos = Here, info = AnApple, local = true });
        Step(3);
        Assert.Equal(isHost ? 4 : 2, Units.Units.Count);
        foreach (var unit in Units.Units.Values) Entities.Add<UnitDestroyComponent>(unit);
        Step(2);

        Assert.Equal(heard.Split(", ").Order(), reports.Order());
    }

    [Theory]
    [InlineData(true, 1), InlineData(false, 0)]
    public void Only_the_host_tells_the_room_of_a_creatures_shot(bool isHost, int announcements)
    {
        var archer = Creature(5, 1, CreatureIDConst.SKELETON_ARCHER);
        List<UnitReport> reports = [];
        ThornveilNetworkSession.Instance.SetSessionState(SessionState.InRoom, isHost);
        NetGameManager.Instance = new() { WorldInitDone = true };
        NetGameManager.Instance.UnitReported += reports.Add;

        var arrow = UnitManager.BuildCreatureBulletInfo(1, TargetType.All);
        Born(Units.Enqueue(new()
        {
            unitId = Units.NextUnitId(), unitType = UnitType.BULLET, unitPos = Here, info = arrow, creatorEntity = archer,
            local = true,
        }));

        Assert.Equal(announcements, reports.Count(report => report is UnitReport.Spawned { Record.velocity: > 0 }));
    }
}
