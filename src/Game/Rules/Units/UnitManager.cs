using Engine.Physics;
using Thornveil.Network;

namespace Thornveil;

/// <summary>
/// The registry and the factory of everything that moves: players, dropped items, creatures and bullets. Main thread
/// only. This file: its life, and who is who.
/// </summary>
public sealed partial class UnitManager(World ecsWorld) : Manager<UnitManager>, IManager
{
    readonly EntityManager entityMgr = ecsWorld.Entities;
    readonly Dictionary<uint, Entity> unitEntityDic = [];
    readonly HashSet<uint> pendingPersistentMapEntities = [];

    /// <summary>Entities that are reserved for units but not registered yet.</summary>
    readonly Dictionary<Entity, UnitCreateBufferData> expected = [];

    /// <summary>Raised before all units go at once, for whoever keeps things by unit id.</summary>
    [ResetWithGame] public static event Action? Clearing;

    /// <summary>A unit has been born: the time to prepare whatever may come to show it.</summary>
    [ResetWithGame] public static event Action? Registered;

    /// <summary>Carries the queue of create records. Every world has a new one.</summary>
    public Entity UnitEventBufferEntity { get; private set; }

    public IReadOnlyDictionary<uint, Entity> Units => unitEntityDic;

    /// <summary>All creatures and players in the world, those of other peers too.</summary>
    public Query Fighters { get; } =
        ecsWorld.Entities.Query().All<Position, Collider>().Any<CreatureUnitComponent, PlayerUnitComponent>();

    public void Init()
    {
        Debug.Log("Init UnitManager");
        InitUnitEventBuffer();
    }

    public void Dispose()
    {
        RemoveAllUnit();
        ForgetTemplates();
    }

    /// <summary>A world is ready: the units of the one before go, and the local player comes.</summary>
    public void Reset()
    {
        ClearRegisteredUnits();
        InitLocalPlayer();
    }

    public void ClearRegisteredUnits()
    {
        RemoveAllUnit();
        InitUnitEventBuffer();
    }

    public static int GetUnitIndex(int type, int kind) => type + kind;

    public static int GetUnitType(int unitIndex) =>
        unitIndex < 0 ? -1 : Math.Min(unitIndex / UnitType.ITEM * UnitType.ITEM, UnitType.BULLET);

    public static int GetUnitKind(int unitIndex) => unitIndex < 0 ? -1 : unitIndex - GetUnitType(unitIndex);

    public Entity GetEntity(uint unitId) => unitEntityDic.GetValueOrDefault(unitId);

    public bool TryGetEntityByUnitId(uint unitId, out Entity entity) => unitEntityDic.TryGetValue(unitId, out entity);

    internal void Expect(Entity unborn, in UnitCreateBufferData record) => expected[unborn] = record;

    public void AddEntity(uint unitId, Entity entity)
    {
        expected.Remove(entity);
        if (unitEntityDic.TryGetValue(unitId, out var known))
        {
            if (known == entity) return;
            Debug.LogWarning(
                $"[UnitManager] AddEntity 重复 unitId={unitId}，销毁旧实体并注册新实体（请优先检查联机本地玩家 unitId 是否与房主冲突）");
            entityMgr.Destroy(known);
            DestroyView(unitId);
        }

        unitEntityDic[unitId] = entity;
        ReserveViews(entity);
        Registered?.Invoke();
        if (pendingPersistentMapEntities.Remove(unitId)) ApplyMapEntityPersistence(entity);
        NetGameManager.Instance?.TryBroadcastHosttemSpawnIfMissed(entity, unitId);
    }

    public void RemoveEntity(uint unitId)
    {
        if (unitEntityDic.Remove(unitId, out var gone)) ReserveViews(gone);
        pendingPersistentMapEntities.Remove(unitId);
        NetGameManager.Instance?.UnregisterHostSpawnBroadcastUnit(unitId);
    }

    /// <summary>The unit need not be born yet.</summary>
    public void MarkMapEntityPersistent(uint unitId)
    {
        if (entityMgr.Exists(GetEntity(unitId))) ApplyMapEntityPersistence(GetEntity(unitId));
        else if (unitId != 0) pendingPersistentMapEntities.Add(unitId);
    }

    /// <summary>Of a unit that is still queued.</summary>
    internal bool IsToBePersistent(uint unitId) => pendingPersistentMapEntities.Contains(unitId);

    /// <summary>True from the unit's first frame on, although it gets its tag only when it is registered.</summary>
    internal bool IsPersistent(Entity unit) =>
        entityMgr.Has<MapEntityPersistentComponent>(unit) || IsToBePersistent(entityMgr.Get<UnitIDComponent>(unit).id);

    public void ApplyMapEntityPersistence(Entity entity)
    {
        if (!entityMgr.Exists(entity)) return;
        entityMgr.Add<MapEntityPersistentComponent>(entity);
        if (entityMgr.Has<CreatureUnitComponent>(entity)) entityMgr.Add<CreatureMarkedForeverComponent>(entity);
    }

    void InitUnitEventBuffer()
    {
        UnitEventBufferEntity = entityMgr.Create();
        entityMgr.EnsureList<UnitCreateBufferData>(UnitEventBufferEntity);
    }

    /// <summary>
    /// Also those that are only ordered or half born: ids begin anew, and they would turn up in the next world.
    /// So would their last blows.
    /// </summary>
    void RemoveAllUnit()
    {
        Clearing?.Invoke();
        var unitsAndOrders = entityMgr.Query().WithDisabled()
            .Any<UnitIDComponent, UnitCreateBufferData, UnitCreateComponent, UnitCreateDelayComponent>();
        foreach (var entity in unitsAndOrders.Snapshot()) entityMgr.Destroy(entity);
        var blows = entityMgr.Query()
            .Any<UnitAttackRectComponent, UnitAttackTargetArrayComponent, UseWeaponEquipmentCpt, UseDefendEuqipmentCpt>();
        foreach (var blow in blows.Snapshot()) entityMgr.Destroy(blow);
        foreach (var unborn in expected.Keys) entityMgr.Destroy(unborn);
        foreach (uint shown in unitGoDic.Keys) DestroyView(shown);

        expected.Clear();
        unitEntityDic.Clear();
        pendingPersistentMapEntities.Clear();
        UnitEventBufferEntity = Entity.None;
        UnitCreateID = 0;
        ClearLocalPlayerCache();
    }
}
