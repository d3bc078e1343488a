namespace Thornveil;

public static class CreatureContainerUtil
{
    /// <summary>The stable, and the mount that its rider wants to leave there.</summary>
    [ResetWithGame] public static event Action<Entity, Entity>? ShutInRequested;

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
