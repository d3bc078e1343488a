using MapPixel = Thornveil.MiniMapSystem.Color;

namespace Thornveil;

/// <summary>The colour of each cell on the maps: a solid tile's, else a liquid's, any other tile's, or the wall's.</summary>
sealed class MapPalette
{
    /// <summary>Of the open sky, and of whatever has no colour in the tables.</summary>
    public static readonly MapPixel Default = new(138, 165, 161);

    static readonly MapPixel Water = new(0, 162, 232), Lava = new(255, 127, 39);

    const int States = byte.MaxValue + 1;

    /// <summary>By type × <see cref="States"/> + state.</summary>
    readonly (MapPixel Color, bool IsSolid)[] tiles;

    /// <summary>By type.</summary>
    readonly MapPixel[] walls;

    public MapPalette(ConfigManager tables)
    {
        tiles = new (MapPixel, bool)[(tables.TileDataMap.Values.Max(tile => tile.Type) + 1) * States];
        tiles.AsSpan().Fill((Default, false));
        foreach (var tile in tables.TileDataMap.Values.Where(tile => tile.Type > 0))
        {
            var row = tables.GetMiniMapDataByTileId(tile.Id);
            tiles[tile.Type * States + tile.State] = (row.Id == 0 ? Default : ToPixel(row.Color), tile.IsFullBlock);
        }

        walls = new MapPixel[tables.WallDataMap.Values.Max(wall => wall.Type) + 1];
        walls.AsSpan().Fill(Default);
        foreach (var wall in tables.WallDataMap.Values.Where(wall => wall.Type > 0)) walls[wall.Type] = ToPixel(wall.Color);
    }

    /// <summary>The colours of this cell and of those to its right.</summary>
    public void Paint(Cell first, Span<MapPixel> colors)
    {
        var grid = first.Grid;
        var types = grid.Types.AsSpan(first.Index, colors.Length);
        var states = grid.States.AsSpan(first.Index, colors.Length);
        var wallTypes = grid.WallTypes.AsSpan(first.Index, colors.Length);
        var water = grid.Water.Slice(first.Index, colors.Length);
        var lava = grid.Lava.Slice(first.Index, colors.Length);
        for (int j = 0; j < colors.Length; j++)
        {
            int tile = types[j].type * States + states[j].state, wall = wallTypes[j].type;
            var (color, isSolid) = (uint)tile < (uint)tiles.Length ? tiles[tile] : (Default, false);
            if (isSolid) colors[j] = color;
            else if (water[j].volume != 0) colors[j] = Water;
            else if (lava[j].volume != 0) colors[j] = Lava;
            else if (tile == 0 && (uint)wall < (uint)walls.Length) colors[j] = walls[wall];
            else colors[j] = color;
        }
    }

    static MapPixel ToPixel(MapColor color) => new(color.R, color.G, color.B);
}
