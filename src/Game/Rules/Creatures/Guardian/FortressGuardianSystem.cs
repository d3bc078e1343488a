using Thornveil.Network;
using Thornveil.WorldGeneration;
using ThornveilCreatureSystem;

namespace ThornveilFortressGuardianSystem;

/// <summary>
/// Drives the guardian where this peer decides, and mirrors the host's fight where it does not. It tells the bar, the music,
/// the weather and the room when a fight begins and ends.
/// </summary>
[In<CreatureControlGroup>]
public sealed class FortressGuardianSystem : EntitySystem
{
    const float LongestFrame = 0.1f;
    const short GuardianKind = CreatureIDConst.FORTRESS_GUARDIAN - UnitType.CREATURE;

    [Gate] readonly Query players = new Query().All<PlayerUnitComponent, PlayerInfomationComponent, Position>();
    [Gate] readonly Query bosses = new Query().All<FortressGuardianComponent, UnitIDComponent>().None<UnitDisappearComponent>();

    readonly FortressRuin ruin = new();

    Entity encounterEntity;
    bool missingBossRepairAttempted;

    /// <summary>The guardian that the host says is being fought; 0 for none.</summary>
    uint foughtOnHost;

    /// <summary>The local player asks. A guest gets no answer but the fight itself.</summary>
    public bool TryActivateLocalPlayer(uint bossUnitId)
    {
        if (!Entities.TryGet(UnitManager.Instance.GetLocalPlayer(), out UnitIDComponent player)) return false;
        if (NetGameManager.HasAuthority) return RequestActivation(player.id, bossUnitId);
        NetGameManager.Instance?.Report(new GuardianReport.WakeWanted(bossUnitId));
        return true;
    }

    /// <summary>For a click or a tap. False unless it is on a sleeping guardian whom the local player can reach.</summary>
    public bool TryActivateAt(Vector2 point)
    {
        foreach (var boss in bosses.Snapshot())
            if (Entities.UnitBox(boss).Contains(point) && Of(boss).CanBeWokenBy(UnitManager.Instance.GetLocalPlayer()))
                return TryActivateLocalPlayer(Of(boss).UnitId);
        return false;
    }

    /// <summary>For whoever decides. False unless the guardian sleeps and that player stands beside it, alive.</summary>
    public bool RequestActivation(uint playerUnitId, uint bossUnitId)
    {
        var player = UnitManager.Instance.GetEntity(playerUnitId);
        var boss = UnitManager.Instance.GetEntity(bossUnitId);
        if (!bosses.Matches(boss) || !Of(boss).CanBeWokenBy(player)) return false;
        Of(boss).Wake(player);
        Announce(Of(boss));
        return true;
    }

    public void ApplyNetworkEncounter(uint bossUnitId, bool active)
    {
        if (bossUnitId != 0) foughtOnHost = active ? bossUnitId : 0;
    }

    /// <summary>What a guest who joins must be told. False in a world without a guardian.</summary>
    public bool TryGetEncounterSnapshot(out uint bossUnitId, out bool active)
    {
        var boss = BossOfEncounter();
        bossUnitId = boss?.UnitId ?? 0;
        active = boss?.IsInEncounter ?? false;
        return bossUnitId != 0;
    }

    protected override void OnCreate() => UnitManager.Clearing += ForgetWorld;

    protected override void OnDestroy() => UnitManager.Clearing -= ForgetWorld;

    protected override void OnUpdate()
    {
        if (bosses.IsEmpty) TryRepairMissingBossFromFortressRuin();
        else missingBossRepairAttempted = true;

        foreach (var entity in bosses.Snapshot())
        {
            var boss = Of(entity);
            if (!NetGameManager.HasAuthority) boss.Mirror(isFighting: foughtOnHost == boss.UnitId);
            else Drive(boss);
        }
        if (BossOfEncounter() is { } current) Announce(current);
        else Entities.Destroy(encounterEntity);
    }

    void Drive(Guardian boss)
    {
        boss.Update(MathF.Min(Time.Delta, LongestFrame));
        if (!boss.Me.ruinIsUnchecked || ruin.Template is not { } template) return;
        FortressRuinEnvironmentMigration.Apply(template, home: new(boss.Me.homeX, boss.Me.moveHeight));
        boss.Me.ruinIsUnchecked = false;
    }

    Guardian Of(Entity boss) => new(Entities, boss, players);

    /// <summary>A hand-made map may hold several; one that fights comes first.</summary>
    Guardian? BossOfEncounter()
    {
        foreach (var boss in bosses)
            if (Of(boss).IsInEncounter) return Of(boss);
        return bosses.TryFirst(out var first) ? Of(first) : null;
    }

    void Announce(Guardian boss)
    {
        if (!Entities.Exists(encounterEntity)) encounterEntity = Entities.Create(new FortressEncounterComponent());
        ref var encounter = ref Entities.Get<FortressEncounterComponent>(encounterEntity);
        encounter.bossUnitId = boss.UnitId;
        encounter.arenaRect = boss.Arena;
        if (encounter.active == boss.IsInEncounter) return;

        encounter.active = boss.IsInEncounter;
        if (encounter.active) encounter.revision++;
        if (!NetGameManager.HasAuthority) return;
        if (encounter.active) CallStorm();
        NetGameManager.Instance?.Report(new GuardianReport.Encounter(boss.UnitId, encounter.active));
    }

    static void CallStorm()
    {
        if (WeatherApi.TryStart(WeatherProfileId.Thunderstorm, WeatherSource.FortressBoss) == WeatherStartResult.AlreadyActive)
            Debug.Log("[Fortress] 雷暴已在进行，Boss 不重置天气");
    }

    /// <summary>Once in each world: a ruin whose guardian the save has lost gets a new one.</summary>
    void TryRepairMissingBossFromFortressRuin()
    {
        if (missingBossRepairAttempted || !NetGameManager.HasAuthority || IsGuardianOnItsWay()) return;
        missingBossRepairAttempted = true;
        if (ruin.FindGuardiansPlace() is not { } place) return;

        uint unitId = UnitManager.Instance.CreateLocalCreature(place, default, GuardianKind);
        if (unitId == 0) Debug.LogWarning("[FortressGuardian] 缺失 Boss 补种失败：CreateLocalCreature 返回 0");
        else Debug.Log($"[FortressGuardian] 已按要塞废墟坐标补种守卫者 unitId={unitId} @ ({place.X},{place.Y})");
    }

    static bool IsGuardianOnItsWay() =>
        UnitManager.Instance.PendingRecords.ToArray().Select(record => record.unitType + record.unitKind)
            .Concat(WorldBuildingEntitySpawnCoordinator.PendingCreatures.Select(waiting => waiting.typeId))
            .Contains(CreatureIDConst.FORTRESS_GUARDIAN);

    void ForgetWorld()
    {
        Entities.Destroy(encounterEntity);
        missingBossRepairAttempted = false;
        foughtOnHost = 0;
    }
}
