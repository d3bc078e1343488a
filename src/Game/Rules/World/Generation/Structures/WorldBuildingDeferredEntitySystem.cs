namespace Thornveil.WorldGeneration;

/// <summary>While creatures are waiting, looks four times a second whether the player has come.</summary>
[In<TileGroup>]
public sealed class WorldBuildingDeferredEntitySystem : EntitySystem
{
    const float PROXIMITY_CHECK_INTERVAL = 0.25f;

    float proximityCheckTimer;

    protected override void OnCreate()
    {
        Enabled = false;

        // Those who wait belong to this world, and must not turn up in the next one that is loaded.
        UnitManager.Clearing += WorldBuildingEntitySpawnCoordinator.Reset;
    }

    protected override void OnStartRunning() => proximityCheckTimer = 0;

    protected override void OnUpdate()
    {
        proximityCheckTimer -= Time.Delta;
        if (proximityCheckTimer <= 0)
        {
            proximityCheckTimer = PROXIMITY_CHECK_INTERVAL;
            if (UnitManager.Current is { } units && Entities.TryGet(units.GetLocalPlayer(), out Position at))
                WorldBuildingEntitySpawnCoordinator.SpawnCreaturesNear(at.XY);
        }
        Enabled = WorldBuildingEntitySpawnCoordinator.HasPendingCreatures;
    }

    protected override void OnDestroy() => UnitManager.Clearing -= WorldBuildingEntitySpawnCoordinator.Reset;
}
