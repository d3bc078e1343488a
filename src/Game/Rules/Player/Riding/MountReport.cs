namespace Thornveil.Network;

/// <summary>
/// What the local player wants of his mount. The host decides, for himself too, and nothing changes until he has.
/// </summary>
public abstract record MountReport : RoomReport
{
    public sealed record Ride(uint MountUnitId) : MountReport;

    public sealed record Dismount : MountReport;

    /// <summary>Comes right before the <see cref="Ride"/> of a stabled mount; without a player when its stable is gone.</summary>
    public sealed record Release(uint PlayerUnitId, uint MountUnitId, short MountKind) : MountReport;

    /// <param name="MountUnitId">
    /// 0 for a mount that is only its rider's record. One that is still a unit is shut in already.
    /// </param>
    public sealed record ShutIn(short ContainerI, short ContainerJ, uint MountUnitId, short MountKind, int SaddleId)
        : MountReport;
}
