namespace Thornveil.Network;

/// <summary>Something that happened to the local player, which the others in a room must hear of.</summary>
public abstract record PlayerReport
{
    public sealed record Equipment(ItemData.ItemTagType Slot, int ItemId) : PlayerReport;

    /// <summary>A guest was hit; the direction is that in which the blow drives him.</summary>
    public sealed record Hurt(uint UnitId, UnitBeAttackBufferData Hit) : PlayerReport;

    public sealed record Consumed(int ItemId) : PlayerReport;

    public sealed record Death(uint UnitId, Vector2 Place, PlayerLastDamageSourceComponent Blow) : PlayerReport;
}

public sealed partial class NetGameManager
{
    /// <summary>For the connection: a host sends these to the room, a guest to the host.</summary>
    public event Action<PlayerReport>? PlayerReported;

    public void Report(PlayerReport report) => PlayerReported?.Invoke(report);
}
