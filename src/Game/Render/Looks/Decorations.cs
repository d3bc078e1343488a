using Engine.Graphics;
using static Thornveil.GroundArt;
using static Thornveil.TurfGrowthRules;

namespace Thornveil;

/// <summary>Something that lies or grows on a block.</summary>
public interface IDecoration
{
    void Compose(in CellSketch sketch, BlockLook block);
}

/// <summary>A strip of grass, moss or frost along the top, rounded where it ends, with blades once it is fully grown.</summary>
public sealed class Turf(string name, GroundTint? tint) : IDecoration
{
    // In pixels from the cell's lower left corner.
    const int StripBottom = 24, LeftEnd = -12, RightEnd = 44, BladeFoot = Tile + 2;
    const int Tufts = 8, TuftHeight = 32;

    readonly Sprite middle = Picture($"{name}-middle"), left = Picture($"{name}-left"), right = Picture($"{name}-right");
    readonly Sprite[] blades = Sheet($"{name}-blades", Tufts, cellHeight: TuftHeight);

    public void Compose(in CellSketch sketch, BlockLook block)
    {
        var cell = sketch.Cell;
        if (GetTurfKind(cell.Type, cell.State) == 0) return;

        var color = tint?.At(cell.J);
        sketch.Add(Stratum.Trim, middle, 0, StripBottom, tint: color);
        if (!NeighborHasMatchingTurf(cell, cell.Left)) sketch.Add(Stratum.Cap, left, LeftEnd, StripBottom, tint: color);
        if (!NeighborHasMatchingTurf(cell, cell.Right)) sketch.Add(Stratum.Cap, right, RightEnd, StripBottom, tint: color);
        if (cell.State == StateGrass || cell.Type == TileTypeConst.MudIce)
            sketch.Add(Stratum.Blades, blades[(cell.I + cell.J) % Tufts], 0, BladeFoot, tint: color);
    }
}

/// <summary>Nuggets or crystals over rock; which of the drawings goes by the place.</summary>
public sealed class Ore(string name) : IDecoration
{
    readonly Sprite[] drawings = Sheet(name, count: 4);

    public void Compose(in CellSketch sketch, BlockLook block) =>
        sketch.Add(Stratum.Trim, drawings[(sketch.Cell.J + 2 * sketch.Cell.I + sketch.Cell.I / 2) % drawings.Length]);
}

/// <summary>On the open top of a roof, with a curled tip at its free ends.</summary>
public sealed class Ridge(string name) : IDecoration
{
    readonly Sprite[] pieces = Sheet(name, count: 4, cellHeight: Tile / 2);

    public void Compose(in CellSketch sketch, BlockLook block)
    {
        if (sketch.Cell.Above.IsFullBlock) return;
        int piece = !sketch.Same.Has(Neighbours.L) ? 0 : !sketch.Same.Has(Neighbours.R) ? 3 : 1 + sketch.Cell.J % 2;
        sketch.Add(Stratum.Trim, pieces[piece], 0, Tile);
    }
}

/// <summary>A bar around a pane or plate, put together on the corners of the grid like a border.</summary>
public sealed class Frame(string name) : IDecoration
{
    readonly Sprite[] sheet = Sheet(name, count: 32);

    /// <summary>
    /// Where each <see cref="EdgePiece"/> lies in a sheet eight wide: a ring of twelve, and the inner corners beside it.
    /// </summary>
    static ReadOnlySpan<byte> Places => [0, 1, 2, 3, 8, 11, 16, 19, 24, 25, 26, 27, 13, 14, 21, 22];

    public void Compose(in CellSketch sketch, BlockLook block)
    {
        var shown = block.ShownAround(sketch.Cell);
        foreach (var quarter in Quarter.All)
            if (quarter.PieceFor(sketch.Same) is { } piece && quarter.IsOursToDraw(sketch.Same, shown))
                sketch.Add(block.IsWall ? Stratum.WallTrim : Stratum.Cap, sheet[Places[(int)piece]],
                    (quarter.Right - 0.5f) * Tile, (quarter.Up - 0.5f) * Tile);
    }
}

/// <summary>A fossil, a root or a hole in the wall of a cave, about one a screen, and only well inside the wall.</summary>
public sealed class Finds(string name) : IDecoration
{
    const uint OneIn = 160;

    readonly Sprite[] drawings = Sheet(name, count: 8, cellWidth: 2 * Tile);

    public void Compose(in CellSketch sketch, BlockLook block)
    {
        uint lot = (uint)(sketch.Cell.Index * 0x9E3779B1 >> 13) * 0x85EBCA6B >> 9;
        if (lot % OneIn != 0 || sketch.Same != Neighbours.All) return;
        sketch.Add(Stratum.WallTrim, drawings[lot / OneIn % drawings.Length], left: -Tile / 2);
    }
}
