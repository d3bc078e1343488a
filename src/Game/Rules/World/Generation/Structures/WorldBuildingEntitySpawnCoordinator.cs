using Thornveil.MapEditor;

namespace Thornveil.WorldGeneration;

/// <summary>
/// Brings the items and creatures of structures to life. Most creatures wait until the player comes near, so that
/// they are found at home and have not wandered off.
/// </summary>
public static class WorldBuildingEntitySpawnCoordinator
{
    const float WakingDistance = 24;

    [ResetWithGame] static readonly List<PreparedMapEntity> proximityCreatures = [];

    /// <summary>The creatures that nobody has come near yet.</summary>
    public static IReadOnlyList<PreparedMapEntity> PendingCreatures => proximityCreatures;

    public static bool HasPendingCreatures => proximityCreatures.Count > 0;

    public static void Reset() => proximityCreatures.Clear();

    public static void Enqueue(IEnumerable<PreparedMapEntity> entities)
    {
        foreach (var entity in entities)
        {
            if (entity.kind == MapEntityKind.Creature && ResolveActivation(entity) == MapEntityActivationMode.PlayerProximity)
                proximityCreatures.Add(entity);
            else Spawn(entity);
        }
        if (HasPendingCreatures) World.Default!.GetSystem<WorldBuildingDeferredEntitySystem>().Enabled = true;
    }

    public static MapEntityActivationMode ResolveActivation(PreparedMapEntity entity) =>
        entity.options.activationMode == MapEntityActivationMode.InheritGenerationRule
            ? MapEntityActivationMode.PlayerProximity
            : entity.options.activationMode;

    public static void SpawnCreaturesNear(Vector2 playerPosition)
    {
        for (int n = proximityCreatures.Count - 1; n >= 0; n--)
        {
            var creature = proximityCreatures[n];
            if (Vector2.DistanceSquared(new(creature.x, creature.y), playerPosition) > WakingDistance * WakingDistance) continue;
            proximityCreatures.RemoveAt(n);
            Spawn(creature);
        }
    }

    public static void Spawn(PreparedMapEntity entity)
    {
        var position = new Vector2(entity.x, entity.y);
        var info = new InfoBlob(entity.runtimePayload.AsSpan(0, Math.Min(entity.runtimePayload.Length, InfoBlob.Capacity)));
        uint unitId = entity.kind == MapEntityKind.Creature
            ? SpawnCreature(entity.typeId, position, info)
            : SpawnItem(entity.typeId, position, info);
        if (unitId != 0 && entity.options.persistent) UnitManager.Instance.MarkMapEntityPersistent(unitId);
    }

    static uint SpawnItem(int typeId, Vector2 position, InfoBlob info) =>
        UnitManager.Instance.CreateLocalItem(position, info.Length > 0 ? info : UnitManager.GetDropItemInfo(typeId, 1));

    static uint SpawnCreature(int typeId, Vector2 position, InfoBlob info)
    {
        int kind = UnitManager.GetUnitKind(typeId);
        if (kind is >= 0 and <= short.MaxValue)
            return UnitManager.Instance.CreateLocalCreature(position, info, (short)kind);
        Debug.LogWarning($"[WorldBuilding] 跳过未知建筑生物: {typeId}");
        return 0;
    }
}
