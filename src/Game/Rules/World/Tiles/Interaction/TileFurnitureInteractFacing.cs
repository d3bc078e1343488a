namespace Thornveil;

/// <summary>Where, and facing which way, a piece of furniture holds a player. Any of its cells stands for it.</summary>
public static class TileFurnitureInteractFacing
{
    /// <summary>The figure is drawn this much deeper than its seat says.</summary>
    const float Depth = 1;

    public static bool IsFaceLeft(Cell tile) => TileFacingRules.FacingFromShape(tile.Root.Shape) < 0;

    /// <summary>The seat that the view offers; without one the offset from the root cell.</summary>
    public static Vector3 ResolveSitPosition(Cell tile, Vector3 fallbackOffset)
    {
        if (TileManager.Instance.ViewOf(tile)?.Seat is { } seat) return seat;
        if (ShouldMirrorSitSlot(tile) && IsFaceLeft(tile)) fallbackOffset.X = Footprint.Of(tile).Width - fallbackOffset.X;
        return new Vector3(tile.Root.Corner, Depth) + fallbackOffset;
    }

    /// <summary>Furniture with a head end; on all other seats one sits in the middle.</summary>
    static bool ShouldMirrorSitSlot(Cell tile) => tile is { Type: TileTypeConst.Bed }
        or { Type: TileTypeConst.LargeDecoration, State: TileStateConst.Bathtub or TileStateConst.Toilet };
}
