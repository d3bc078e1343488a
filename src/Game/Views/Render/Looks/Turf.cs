using Engine.Graphics;
using static Thornveil.GroundArt;
using static Thornveil.TurfGrowthRules;

namespace Thornveil;

/// <summary>Grass, moss or frost along the top of a block, with blades once it is fully grown.</summary>
public sealed class Turf(string name, GroundTint? tint) : IDecoration
{
    const int Tufts = 8, TuftHeight = 32, BladeFoot = Tile + 2;

    // Of the band that hangs over the cell's upper edge, in pixels from its lower left corner.
    const int Bottom = 24, LeftEnd = -12, RightEnd = 44;

    readonly Sprite middle = Picture($"{name}-middle"), left = Picture($"{name}-left"), right = Picture($"{name}-right");
    readonly Sprite[] blades = Sheet($"{name}-blades", Tufts, cellHeight: TuftHeight);

    public void Compose(in CellSketch sketch, BlockLook block)
    {
        var cell = sketch.Cell;
        if (GetTurfKind(cell.Type, cell.State) == 0) return;

        var color = tint?.At(cell.J);
        sketch.Add(Stratum.Trim, middle, 0, Bottom, tint: color);
        if (!NeighborHasMatchingTurf(cell, cell.Left)) sketch.Add(Stratum.Cap, left, LeftEnd, Bottom, tint: color);
        if (!NeighborHasMatchingTurf(cell, cell.Right)) sketch.Add(Stratum.Cap, right, RightEnd, Bottom, tint: color);
        if (cell.State == StateGrass || cell.Type == TileTypeConst.MudIce)
            sketch.Add(Stratum.Blades, blades[(cell.I + cell.J) % Tufts], 0, BladeFoot, tint: color);
    }
}
