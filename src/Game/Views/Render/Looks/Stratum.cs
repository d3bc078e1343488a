using Engine.Graphics;
using static Thornveil.GameLayers;

namespace Thornveil;

/// <summary>
/// The pieces of all cells that are drawn together. First all bodies, then all borders from hard to soft to built: cell
/// by cell, the next body would cut a border off.
/// </summary>
public sealed class Stratum
{
    /// <summary>How many kinds of border lie over each other.</summary>
    public const int Ranks = 12;

    /// <summary>In front of trees and furniture, but behind all who walk, or they would hide small faces.</summary>
    const float BladeDepth = 0.5f;

    [Cache] static readonly List<Stratum> all = [];

    // Back to front.
    public static readonly Stratum WallBody = new(WALL_LAYER, () => GroundArt.Body);
    public static readonly Stratum[] WallBorder = Borders(WALL_LAYER);
    public static readonly Stratum Reflection = new(WALL_LAYER, () => MirrorCamera.Glass);
    public static readonly Stratum WallTrim = new(WALL_LAYER, () => GroundArt.Trim);
    public static readonly Stratum WallFrame = new(WALL_LAYER, () => GroundArt.Trim);
    public static readonly Stratum WallCap = new(WALL_LAYER, () => GroundArt.Trim);
    public static readonly Stratum Ledge = new(TILE_BACK_LAYER, () => GroundArt.Ledge);
    public static readonly Stratum Thing = new(TILE_BACK_LAYER, () => GroundArt.Trim);
    public static readonly Stratum Blades = new(BladeDepth, () => GroundArt.Trim);
    public static readonly Stratum Body = new(TILE_FRONT_LAYER, () => GroundArt.Body);
    public static readonly Stratum[] Border = Borders(TILE_FRONT_LAYER);
    public static readonly Stratum Trim = new(TILE_FRONT_LAYER, () => GroundArt.Trim);

    /// <summary>The free ends of turf, over the strips of the cells beside them.</summary>
    public static readonly Stratum Cap = new(TILE_FRONT_LAYER, () => GroundArt.Trim);

    readonly Func<Material> material;

    Stratum(float depth, Func<Material> material)
    {
        Index = all.Count;
        SortKey = new(depth, all.Count);
        this.material = material;
        all.Add(this);
    }

    public static IReadOnlyList<Stratum> All => all;

    public int Index { get; }
    public SortKey SortKey { get; }
    public Material Material => material();

    static Stratum[] Borders(float depth) =>
        [.. Enumerable.Range(0, Ranks).Select(_ => new Stratum(depth, () => GroundArt.Border))];
}
