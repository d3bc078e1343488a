using static Thornveil.EdgePiece;
using static Thornveil.Neighbours;

namespace Thornveil;

/// <summary>
/// The sixteen pieces of a border, in the order of their sheet. Each shows the four cells around a corner of the grid.
/// </summary>
public enum EdgePiece
{
    CONNER_TL, EDGE_TR, EDGE_TL, CONNER_TR,
    EDGE_LB, EDGE_RB, EDGE_LT, EDGE_RT,
    CONNER_BL, EDGE_BR, EDGE_BL, CONNER_BR,
    CAVE_TL, CAVE_TR, CAVE_BL, CAVE_BR,
}

/// <summary>
/// One of the four corners of a cell, and the rule that picks its piece of border from the three cells that meet it there.
/// </summary>
public sealed class Quarter
{
    /// <summary>Those that come before a cell in reading order.</summary>
    const Neighbours Earlier = TL | T | TR | L;

    public static readonly Quarter[] All =
    [
        new(0, 1, T, L, TL, outer: CONNER_TL, upright: EDGE_LT, level: EDGE_TL, lacking: (CAVE_BR, CAVE_TR, CAVE_BL)),
        new(1, 1, T, R, TR, outer: CONNER_TR, upright: EDGE_RT, level: EDGE_TR, lacking: (CAVE_BL, CAVE_TL, CAVE_BR)),
        new(0, 0, B, L, BL, outer: CONNER_BL, upright: EDGE_LB, level: EDGE_BL, lacking: (CAVE_TR, CAVE_BR, CAVE_TL)),
        new(1, 0, B, R, BR, outer: CONNER_BR, upright: EDGE_RB, level: EDGE_BR, lacking: (CAVE_TL, CAVE_BL, CAVE_TR)),
    ];

    readonly Neighbours vertical, horizontal, diagonal;
    readonly EdgePiece outer, upright, level;
    readonly (EdgePiece Diagonal, EdgePiece Horizontal, EdgePiece Vertical) lacking;

    Quarter(int right, int up, Neighbours vertical, Neighbours horizontal, Neighbours diagonal,
        EdgePiece outer, EdgePiece upright, EdgePiece level, (EdgePiece, EdgePiece, EdgePiece) lacking)
    {
        Right = right;
        Up = up;
        this.vertical = vertical;
        this.horizontal = horizontal;
        this.diagonal = diagonal;
        this.outer = outer;
        this.upright = upright;
        this.level = level;
        this.lacking = lacking;
    }

    /// <summary>From the cell's lower left corner to this one.</summary>
    public int Right { get; }

    /// <inheritdoc cref="Right"/>
    public int Up { get; }

    /// <summary>Null where all three join: there is no border.</summary>
    public EdgePiece? PieceFor(Neighbours joined) => (joined.Has(vertical), joined.Has(horizontal), joined.Has(diagonal)) switch
    {
        (false, false, _) => outer,
        (true, false, false) => upright,
        (false, true, false) => level,
        (true, true, false) => lacking.Diagonal,
        (true, false, true) => lacking.Horizontal,
        (false, true, true) => lacking.Vertical,
        (true, true, true) => null,
    };

    /// <summary>
    /// All joined cells around a corner pick the same piece, and drawn twice its soft edge would be too dark. So only the
    /// first of them draws it, of those that are shown at all.
    /// </summary>
    public bool IsOursToDraw(Neighbours joined, Neighbours shown)
    {
        var sides = joined & (vertical | horizontal);
        var sharing = sides == None ? None : sides | joined & diagonal;
        return !(sharing & shown).Has(Earlier);
    }

    /// <summary>A piece is a whole tile wide and stands on the corner.</summary>
    public Rect PlaceAt(Cell cell) => new(cell.J + Right - 0.5f, cell.I + Up - 0.5f, 1, 1);
}
