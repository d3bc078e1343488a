using Engine.Graphics;
using static Thornveil.GroundArt;

namespace Thornveil;

/// <summary>A vine that hangs or a weed that rises: stems that run on over four by four tiles, and a free end.</summary>
public sealed class ClimberLook(string name, bool topIsEnd) : CellLook
{
    readonly Sprite[] stems = Sheet(name), ends = Sheet($"{name}-end", count: 4);

    public override void Compose(in CellSketch sketch)
    {
        bool goesOn = sketch.Same.Has(topIsEnd ? Neighbours.T : Neighbours.B);
        sketch.Add(Stratum.Thing, goesOn ? sketch.PartOf(stems, columns: 4) : ends[sketch.Cell.J % 4]);
    }
}

/// <summary>Bars, their tips and feet where the fence ends above and below, and a rail with posts at its ends.</summary>
public sealed class FenceLook(string name) : CellLook
{
    const int Drawings = 4;

    readonly Sprite[] bars = Sheet(name), caps = Sheet($"{name}-caps", 2 * Drawings), rails = Sheet($"{name}-posts", Drawings);

    public override void Compose(in CellSketch sketch)
    {
        var column = sketch.Cell.J % Drawings;
        var same = sketch.Same;
        sketch.Add(Stratum.WallTrim, sketch.PartOf(bars, Drawings));
        if (!same.Has(Neighbours.T)) sketch.Add(Stratum.WallTrim, caps[column], 0, Tile);
        if (!same.Has(Neighbours.B)) sketch.Add(Stratum.WallTrim, caps[Drawings + column], 0, -Tile);
        int freeSides = (same.Has(Neighbours.L) ? 0 : 1) + (same.Has(Neighbours.R) ? 0 : 2);
        sketch.Add(Stratum.WallTrim, rails[freeSides]);
    }
}

/// <summary>One picture of the folder "furniture", standing in the middle of the cells it covers.</summary>
/// <param name="variants">How many drawings it has; the files of the further ones end in "-2", "-3" and so on.</param>
public class ThingLook(string name, int variants) : CellLook
{
    /// <summary>Its foot lies this many pixels above the picture's lower edge.</summary>
    public const int FootMargin = 8;

    readonly Sprite[] drawings = Load(name, variants);

    public override void Compose(in CellSketch sketch) => Stand(sketch, drawings);

    protected static Sprite[] Load(string name, int variants, string ending = "") =>
    [
        .. from number in Enumerable.Range(1, Math.Max(1, variants))
           select Sprite.Load(number == 1 ? $"furniture/{name}{ending}" : $"furniture/{name}-{number}{ending}"),
    ];

    protected static void Stand(in CellSketch sketch, Sprite[] drawings)
    {
        var picture = sketch.VariantOf(drawings);
        var cell = sketch.Cell;
        int columns = Math.Max(1, picture.Width / Tile);
        bool mirrored = TileFacingRules.UsesFlipX(cell.Type, cell.State) && TileFacingRules.FacingFromShape(cell.Shape) < 0;
        sketch.Add(Stratum.Thing, picture, (columns * Tile - picture.Width) / 2f, -FootMargin, mirrored);
    }
}

/// <summary>A thing that gives light, and can be put out.</summary>
public sealed class LampLook(string name, int variants, TileLightCreateComponent light) : ThingLook(name, variants)
{
    public TileLightCreateComponent Light => light;

    readonly Sprite[] putOut = Load(name, variants, "-out");

    /// <summary>As a multiple of a torch's flame; 0 for a light behind glass or paper.</summary>
    public float FlameSize { get; init; }

    /// <summary>Degrees by which it leans out from a block beside it, when neither a floor nor a wall holds it.</summary>
    public float Lean { get; init; }

    /// <summary>The light of the lamp that stands on this cell and burns; null without one.</summary>
    public static TileLightCreateComponent? LightOf(Cell cell) =>
        CellLooks.FindTile(cell.Type, cell.State) is LampLook lamp && cell.Root == cell && IsLit(cell) ? lamp.Light : null;

    public static bool IsLit(Cell cell) => TileLightData.IsOn(cell.ExtraData);

    public override void Compose(in CellSketch sketch)
    {
        if (IsLit(sketch.Cell)) base.Compose(sketch);
        else Stand(sketch, putOut);
        // Turned around its light, it shines from the same place.
        if (Lean > 0) sketch.Turn(Lean * SideOfHolder(sketch.Cell), light.offset);
    }

    protected override void AddComponents(CommandBuffer commands, Entity entity) => commands.Add(entity, light);

    /// <summary>-1 for a block on the left, 1 for one on the right, 0 for a floor or a wall.</summary>
    static int SideOfHolder(Cell cell)
    {
        if (cell.HasWall || !cell.Below.Exists || cell.Below.Data.Bearing) return 0;
        if (cell.Left.Data.Bearing) return -1;
        return cell.Right.Data.Bearing ? 1 : 0;
    }
}
