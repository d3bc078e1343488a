using static Thornveil.TileData.TilePlaceType;

namespace Thornveil;

/// <summary>What holds a tile up: asked before it is placed, and before a tile or wall next to it is taken away.</summary>
public static class TileSupport
{
    public static bool CanStand(Footprint tile) => tile.Tile.PlaceType switch
    {
        Any => true,
        OverTile => Bears(tile.Below, edgeBears: true),
        UnderTile => Bears(tile.Above, edgeBears: tile.IsLarge),
        AdHereTile => Clings(tile, []) || HangsOnWall(tile),
        WallDecorate => HangsOnWall(tile),
        OverMud => tile.Below.All(soil => soil.Type == TileTypeConst.Mud),
        OverSand => tile.Below.All(soil => soil.TileId == TileIds.Sand),
        Vine => !tile.IsLarge
            && tile.Root.Above is { Type: TileTypeConst.Mud or TileTypeConst.Stone } or { TileId: TileIds.Vine },
        Waterweed => !tile.IsLarge
            && tile.Root.Below is { Type: TileTypeConst.Mud } or { TileId: TileIds.Sand or TileIds.Waterweed },
        _ => false,
    };

    /// <summary>Whether the tile stays when those cells become empty.</summary>
    public static bool CheckTileFitWithOutTileArray(Footprint tile, Cell[] dug) => tile.Tile.PlaceType switch
    {
        Any or WallDecorate => true,
        OverTile or OverMud or OverSand or Waterweed => !tile.Below.Any(dug.Contains),
        UnderTile or Vine => !tile.Above.Any(dug.Contains),
        AdHereTile => Clings(tile, dug) || HangsOnWall(tile),
        _ => false,
    };

    /// <summary>Whether the tile stays when the wall behind one of its own cells goes.</summary>
    public static bool CheckTileFitWithOutWall(Footprint tile) => tile.Tile.PlaceType switch
    {
        WallDecorate => false,
        AdHereTile => Clings(tile, []),
        _ => true,
    };

    /// <summary>The floor of the world bears everything, its other edges only large tiles.</summary>
    static bool Clings(Footprint tile, Cell[] dug) =>
        Bears(tile.Below, true, dug) || Bears(tile.Left, tile.IsLarge, dug) || Bears(tile.Right, tile.IsLarge, dug);

    static bool Bears(IEnumerable<Cell> rim, bool edgeBears, params Cell[] dug) =>
        rim.All(cell => cell.Exists ? cell.Data.Bearing && !dug.Contains(cell) : edgeBears);

    static bool HangsOnWall(Footprint tile) => tile.Cells.All(cell => cell.HasWall);
}
