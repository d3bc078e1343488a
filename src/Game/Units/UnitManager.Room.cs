namespace Thornveil;

// Units in an online room: the host alone makes items and creatures, and tells the others.
public sealed partial class UnitManager
{
    static bool IsGuest => false;

    /// <summary>0 outside a room, and until the host has said it.</summary>
    static uint AssignedPlayerId => 0;

    public static bool ShouldDeferLocalPlayerSpawnForOnlineClient() => IsGuest;

    uint EnqueueOrAskHost(UnitCreateComponent order) => EnqueueAndAnnounce(order, order.creatorUnitId);

    uint EnqueueAndAnnounce(UnitCreateComponent order, uint announcedCreator) => Enqueue(order.ToRecord(NextUnitId()));
}
