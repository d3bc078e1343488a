namespace Thornveil.Network;

/// <summary>Something that happened to the local player, which the others in a room must hear of.</summary>
public abstract record PlayerReport : RoomReport
{
    public sealed record Equipment(ItemData.ItemTagType Slot, int ItemId) : PlayerReport;

    /// <summary>A guest was hit; the direction is that in which the blow drives him.</summary>
    public sealed record Hurt(uint UnitId, UnitBeAttackBufferData Hit) : PlayerReport;

    public sealed record Consumed(int ItemId) : PlayerReport;

    public sealed record Death(uint UnitId, Vector2 Place, PlayerLastDamageSourceComponent Blow) : PlayerReport;
}
