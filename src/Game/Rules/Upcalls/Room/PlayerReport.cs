namespace Thornveil.Network;

/// <summary>Something that happened to the local player, which the others in a room must hear of.</summary>
public abstract record PlayerReport : RoomReport
{
    public sealed record Equipment(ItemData.ItemTagType Slot, int ItemId) : PlayerReport;

    /// <summary>A guest was hit; the direction is that in which the blow drives him.</summary>
    public sealed record Hurt(uint UnitId, UnitBeAttackBufferData Hit) : PlayerReport;

    public sealed record Consumed(int ItemId) : PlayerReport;

    public sealed record Cast(CastCue Cue) : PlayerReport;

    public sealed record Death(uint UnitId, Vector2 Place, PlayerLastDamageSourceComponent Blow) : PlayerReport;

    /// <summary>A guest's death, with what he has lost and the cell he would like for it; -1 when he found none.</summary>
    public sealed record GuestDeath(Death Fall, short TombI, short TombJ, (int ItemId, int Count)[] Drops) : PlayerReport;

    /// <summary>The host is alive again, there; a guest asks to be, until he is answered.</summary>
    public sealed record Revive(uint UnitId, Vector2 Place, float Hp, float Mp) : PlayerReport;

    /// <summary>A guest has switched the debug aid.</summary>
    public sealed record Invincible(bool IsOn) : PlayerReport;
}
