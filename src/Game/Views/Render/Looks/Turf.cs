using Engine.Graphics;
using static Thornveil.GroundArt;
using static Thornveil.TurfGrowthRules;

namespace Thornveil;

/// <summary>Grass, moss or frost along the top of a block, with blades once it is fully grown.</summary>
public sealed class Turf(string name, GroundTint? tint) : IDecoration
{
    const int Tufts = 8, TuftHeight = 32, BladeFoot = Tile + 2;

    readonly TurfStrip strip = new(name);
    readonly Sprite[] blades = Sheet($"{name}-blades", Tufts, cellHeight: TuftHeight);

    public void Compose(in CellSketch sketch, BlockLook block)
    {
        var cell = sketch.Cell;
        if (GetTurfKind(cell.Type, cell.State) == 0) return;

        var color = tint?.At(cell.J);
        strip.Lay(sketch, (Stratum.Trim, Stratum.Cap),
            !NeighborHasMatchingTurf(cell, cell.Left), !NeighborHasMatchingTurf(cell, cell.Right), color);
        if (cell.State == StateGrass || cell.Type == TileTypeConst.MudIce)
            sketch.Add(Stratum.Blades, blades[(cell.I + cell.J) % Tufts], 0, BladeFoot, tint: color);
    }
}

/// <summary>Where a wall of earth ends under the open sky, it is the far bank of a pond or pit, and grass grows on it.</summary>
public sealed class Bank(string name) : IDecoration
{
    readonly TurfStrip strip = new(name);

    public void Compose(in CellSketch sketch, BlockLook block)
    {
        var cell = sketch.Cell;
        if (!IsTop(cell)) return;
        strip.Lay(sketch, (Stratum.WallTrim, Stratum.WallCap), !IsTop(cell.Left), !IsTop(cell.Right), tint: null);
    }

    static bool IsTop(Cell cell) =>
        cell.WallType == WallTypeConst.NatureMud && cell.Above is { HasWall: false, IsFullBlock: false };
}

/// <summary>The band that hangs over a cell's upper edge, rounded where it ends.</summary>
sealed class TurfStrip(string name)
{
    // In pixels from the cell's lower left corner.
    const int Bottom = 24, LeftEnd = -12, RightEnd = 44;

    readonly Sprite middle = Picture($"{name}-middle"), left = Picture($"{name}-left"), right = Picture($"{name}-right");

    public void Lay(in CellSketch sketch, (Stratum Middle, Stratum Ends) strata, bool endsLeft, bool endsRight, PackedColor? tint)
    {
        sketch.Add(strata.Middle, middle, 0, Bottom, tint: tint);
        if (endsLeft) sketch.Add(strata.Ends, left, LeftEnd, Bottom, tint: tint);
        if (endsRight) sketch.Add(strata.Ends, right, RightEnd, Bottom, tint: tint);
    }
}
