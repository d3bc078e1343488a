using Engine.Graphics;
using static Thornveil.GroundArt;
using static Thornveil.Neighbours;

namespace Thornveil;

/// <summary>Something that lies or grows on a block.</summary>
public interface IDecoration
{
    void Compose(in CellSketch sketch, BlockLook block);
}

/// <summary>Nuggets or crystals over rock; the place decides which drawing.</summary>
public sealed class Ore(string name) : IDecoration
{
    readonly Sprite[] drawings = Sheet(name, count: 7);

    public void Compose(in CellSketch sketch, BlockLook block) => sketch.Add(Stratum.Trim, sketch.VariantOf(drawings));
}

/// <summary>On the open top of a roof, with a curled tip at its free ends.</summary>
public sealed class Ridge(string name) : IDecoration
{
    readonly Sprite[] pieces = Sheet(name, count: 4, cellHeight: Tile / 2);

    public void Compose(in CellSketch sketch, BlockLook block)
    {
        if (sketch.Cell.Above.IsFullBlock) return;
        int piece = (sketch.Same.Has(L), sketch.Same.Has(R)) switch
        {
            (false, _) => 0,
            (_, false) => 3,
            _ => 1 + sketch.Cell.J % 2,
        };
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
                sketch.Add(block.IsWall ? Stratum.WallFrame : Stratum.Cap, sheet[Places[(int)piece]],
                    (quarter.Right - 0.5f) * Tile, (quarter.Up - 0.5f) * Tile);
    }
}

/// <summary>A second pattern over a wall's body, with a size of its own.</summary>
public sealed class Overgrowth(string name) : IDecoration
{
    readonly Sprite[] pattern = Picture(name).Cut(Tile, Tile);
    readonly int columns = Picture(name).Width / Tile;

    public void Compose(in CellSketch sketch, BlockLook block) => sketch.Add(Stratum.WallTrim, sketch.PartOf(pattern, columns));
}

/// <summary>A bracket or a cornerstone where a wall ends in a corner. Its sheet shows a wall of two tiles by two.</summary>
public sealed class CornerPiece(string name) : IDecoration
{
    const int UpperLeft = 0, UpperRight = 1, LowerLeft = 2, LowerRight = 3;

    readonly Sprite[] sheet = Sheet(name, count: 4);

    public void Compose(in CellSketch sketch, BlockLook block)
    {
        if (PlaceFor(sketch.Same) is { } place) sketch.Add(Stratum.WallCap, sheet[place]);
    }

    /// <summary>The ends of a wall that is one row high count as upper corners; one that is one column wide has none.</summary>
    static int? PlaceFor(Neighbours same) => (same & (T | L | R | B)) switch
    {
        R or (R | B) => UpperLeft,
        L or (L | B) => UpperRight,
        T | R => LowerLeft,
        T | L => LowerRight,
        _ => null,
    };
}

/// <summary>Over a mirror's silver: whoever stands before it, as the <see cref="MirrorCamera"/> sees them.</summary>
public sealed class Reflection : IDecoration
{
    public void Compose(in CellSketch sketch, BlockLook block)
    {
        if (sketch.Cell.Exists) sketch.Add(Stratum.Reflection, null, new Quad(new Rect(sketch.Cell.Corner, Vector2.One)));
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
