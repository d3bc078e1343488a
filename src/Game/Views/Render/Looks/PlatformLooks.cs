using Engine.Graphics;
using static Thornveil.GroundArt;
using static Thornveil.PlatformKind;

namespace Thornveil;

/// <summary>The upper six bits of a platform's shape.</summary>
public enum PlatformKind
{
    PLATFORM_STANDARD, PLATFORM_LR,
    PLATFORM_BEVEL_L, PLATFORM_BEVEL_R, PLATFORM_BEVEL_LR_L, PLATFORM_BEVEL_LR_R,
    PLATFORM_STAIR_LR_L, PLATFORM_STAIR_LR_R, PLATFORM_STAIR_R, PLATFORM_STAIR_L,
    PLATFORM_L, PLATFORM_R,
}

/// <summary>
/// Boards and stairs of wood. The sheet has them open to the right and climbing to the right; the rest is mirrored.
/// </summary>
public sealed class PlatformLook(string name) : CellLook
{
    /// <summary>A piece reaches this many pixels over the cells beside it.</summary>
    const int Overlap = 6;

    const int EndsRight = 1, EndsLeft = 2;

    // Places in the sheet.
    const int Braced = 0, Alone = 1, Tip = 2, JoinedStair = 3, BracedEnd = 4, Stair = 7, Middle = 8, End = 12, Stringer = 15;

    readonly Sprite[] sheet = Sheet(name, cellWidth: Tile + 2 * Overlap);

    public static (int Place, bool Mirrored) PieceOf(PlatformKind kind) => kind switch
    {
        PLATFORM_LR => (Middle, false),
        PLATFORM_BEVEL_L or PLATFORM_BEVEL_R => (BracedEnd, kind == PLATFORM_BEVEL_R),
        PLATFORM_BEVEL_LR_L or PLATFORM_BEVEL_LR_R => (Braced, kind == PLATFORM_BEVEL_LR_R),
        PLATFORM_STAIR_LR_R or PLATFORM_STAIR_LR_L => (JoinedStair, kind == PLATFORM_STAIR_LR_L),
        PLATFORM_STAIR_R or PLATFORM_STAIR_L => (Stair, kind == PLATFORM_STAIR_L),
        PLATFORM_L or PLATFORM_R => (End, kind == PLATFORM_R),
        _ => (Alone, false),
    };

    public override void Compose(in CellSketch sketch)
    {
        int shape = sketch.Cell.Shape;
        var (place, mirrored) = PieceOf((PlatformKind)(shape / 4));
        if (place is Stair or JoinedStair) sketch.Add(Stratum.Thing, sheet[Stringer], -Overlap, -Tile, mirrored);
        sketch.Add(Stratum.Thing, sheet[place], -Overlap, 0, mirrored);
        if ((shape & EndsRight) != 0) sketch.Add(Stratum.Thing, sheet[Tip], -Overlap);
        if ((shape & EndsLeft) != 0) sketch.Add(Stratum.Thing, sheet[Tip], -Overlap, mirrored: true);
    }
}

/// <summary>The fortress's platform: stones that run on through the world, cut to length by an outline.</summary>
public sealed class LedgeLook(string outlines) : CellLook
{
    /// <summary>The sheet of outlines is laid out in ninety-sixths.</summary>
    const float Grid = 96, Width = 32, Height = 33, SecondRow = 37;

    /// <summary>The pieces have no gutters: read up to their very edge, they would let the sky through where they join.</summary>
    const float Inset = 0.7f;

    /// <summary>Left, top, width and height in the sheet; a negative width mirrors.</summary>
    public static Vector4 OutlineFor(bool left, bool right, bool above) => (left, right) switch
    {
        (true, true) => new Vector4(37, 0, Width, Height),
        (true, false) => new Vector4(Width, above ? SecondRow : 0, -Width, Height),
        (false, true) => new Vector4(0, above ? SecondRow : 0, Width, Height),
        (false, false) => new Vector4(36, SecondRow, Width, Height),
    } / Grid;

    readonly Texture sheet = Engine.Resources.Assets.Load<Texture>($"ground/{outlines}") ?? Texture.White;

    public override void Compose(in CellSketch sketch)
    {
        var cell = sketch.Cell;
        var outline = OutlineFor(IsLedge(cell.Left), IsLedge(cell.Right), IsLedge(cell.Above));
        outline += new Vector4(1, 0, -2, 0) * MathF.CopySign(Inset / Grid, outline.Z);
        sketch.Add(Stratum.Ledge, sheet, new Quad(new Rect(cell.Corner, Vector2.One), outline, GroundTint.Neutral));
    }

    static bool IsLedge(Cell cell) => CellLooks.FindTile(cell.Type, cell.State) is LedgeLook;
}
