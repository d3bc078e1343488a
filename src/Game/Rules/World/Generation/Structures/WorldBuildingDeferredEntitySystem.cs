namespace Thornveil.WorldGeneration;

/// <summary>While creatures are waiting, looks four times a second whether a player has come.</summary>
[In<TileGroup>]
public sealed class WorldBuildingDeferredEntitySystem : EntitySystem
{
    const float PROXIMITY_CHECK_INTERVAL = 0.25f;

    readonly Query players = new Query().All<PlayerUnitComponent, Position>();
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
        if (proximityCheckTimer <= 0 && !players.IsEmpty)
        {
            proximityCheckTimer = PROXIMITY_CHECK_INTERVAL;
            foreach (var player in players)
                WorldBuildingEntitySpawnCoordinator.SpawnCreaturesNear(Entities.Get<Position>(player).XY);
        }
        Enabled = WorldBuildingEntitySpawnCoordinator.HasPendingCreatures;
    }

    protected override void OnDestroy() => UnitManager.Clearing -= WorldBuildingEntitySpawnCoordinator.Reset;
}
