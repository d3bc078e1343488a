namespace Thornveil.Network;

/// <summary>
/// A guest sees a tile as soon as he places it, and goes on from there. The host takes two frames over it, and on an uneven line
/// the next wish may come sooner. So whatever is said of a tile that is still on its way waits until it stands.
/// </summary>
public sealed class EarlyWishes : RoomSubject
{
    protected internal override void Begin()
    {
        Room.Router.Delay<C2H_TileChanged>(wish => IsComing(wish.I, wish.J) || (wish.IsPlace && LacksWhatIsComing(wish)));
        Room.Router.Delay<C2H_TileStateChange>(spell => IsComing(spell.I, spell.J));
        Room.Router.Delay<C2H_TileInfoChange>(record => IsComing(record.I, record.J));
        Room.Router.Delay<C2H_OpenContainerReq>(wanted => IsComing(wanted.I, wanted.J));
        Room.Router.Delay<C2H_AnimaStateChange>(door => IsComing(door.I, door.J));
        Room.Router.Delay<C2H_TileEvent>(use => IsComing(use.I, use.J));
    }

    static bool IsComing(int i, int j) => IsComing(Tiles.Grid[i, j]);

    static bool IsComing(Cell cell) => cell is { IsEmpty: true, IsSpokenFor: true };

    /// <summary>The tile has nothing yet to stand on or to hang from.</summary>
    static bool LacksWhatIsComing(C2H_TileChanged wish)
    {
        var tile = Footprint.For(Tiles.Grid[wish.I, wish.J], wish.ItemId);
        return tile.Around.Any(IsComing) && !TileSupport.CanStand(tile);
    }
}
