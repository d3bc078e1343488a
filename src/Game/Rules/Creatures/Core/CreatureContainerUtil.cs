namespace Thornveil;

public static class CreatureContainerUtil
{
    /// <summary>The stable, and the mount that its rider wants to leave there.</summary>
    [ResetWithGame] public static event Action<Entity, Entity>? ShutInRequested;

    public static Rect GetStableLimits(int rootI, int rootJ) => new(rootJ, rootI, Width: 3, Height: 4);

    /// <summary>Lets the creature out of its stable, and back among the others in depth.</summary>
    public static void ClearPrisoned(Entity creature, EntityManager entities)
    {
        if (!entities.Remove<PrisonedInContainerComponent>(creature)) return;
        float rank = UnitIds.DepthRank(entities.Get<UnitIDComponent>(creature).id);
        entities.Get<Position>(creature).Value.Z = GameLayers.GetPosZ(rank, GameLayers.CREATURE_LAYER);
    }

    /// <summary>False when the local player is on foot.</summary>
    public static bool TryShutInFromStableInteraction(Entity tileEntity)
    {
        if (World.Default?.Entities is not { } entities || UnitManager.Current is not { } units) return false;
        var mount = entities.GetOrDefault<PlayerSpineComponent>(units.GetLocalPlayer()).mountEntity;
        if (!entities.Exists(mount) || ShutInRequested is null) return false;
        ShutInRequested(tileEntity, mount);
        return true;
    }
}
