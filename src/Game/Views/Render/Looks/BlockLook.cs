using Engine.Graphics;

namespace Thornveil;

/// <summary>
/// A block or wall that fills its cell: a body, and on its corners the pieces of a border. Natural ground has two
/// outlines: that of all of it together, inked towards the air, and a soft one of the single material inside.
/// </summary>
public sealed class BlockLook : CellLook
{
    /// <summary>Its layer among the bodies.</summary>
    public required byte Body { get; init; }

    /// <summary>Null for what one can look through: pieces would lie over the body and make it twice as thick.</summary>
    public EdgeStyle? Edge { get; init; }

    /// <summary>Borders of a higher rank lie over those of a lower one.</summary>
    public int Rank { get; init; }

    public GroundTint? Tint { get; init; }
    public IDecoration[] Decorations { get; init; } = [];

    bool IsMirror => Array.Exists(Decorations, static decoration => decoration is Reflection);
    bool IsNatural => Edge == GroundArt.Natural;

    public override void Compose(in CellSketch sketch)
    {
        var cell = sketch.Cell;
        sketch.Add(IsWall ? Stratum.WallBody : Stratum.Body, new Rect(cell.Corner, Vector2.One), new QuadLook(Body),
            TintAt(cell.J));
        if (Edge is not null) AddBorder(sketch, Edge);
        foreach (var decoration in Decorations) decoration.Compose(sketch, this);
    }

    /// <summary>The neighbours that have a picture if they are of this kind: a wall behind a solid tile has none.</summary>
    public Neighbours ShownAround(Cell cell) =>
        IsWall ? cell.NeighboursThat(static (_, other) => other.Data.Transparent) : Neighbours.All;

    protected override void AddComponents(CommandBuffer commands, Entity entity)
    {
        if (IsMirror) commands.Add<ShaderTileMirrorComponent>(entity);
    }

    void AddBorder(in CellSketch sketch, EdgeStyle edge)
    {
        var cell = sketch.Cell;
        var (own, whole) = IsNatural ? NaturalNeighbours(cell) : (sketch.Link, sketch.Link);
        if (own == Neighbours.All) return;

        var shown = ShownAround(cell);
        var softEdge = IsWall ? GroundArt.SoftWall : GroundArt.Soft;
        foreach (var quarter in Quarter.All)
        {
            if (quarter.PieceFor(own) is not { } piece || !quarter.IsOursToDraw(own, shown)) continue;
            var column = cell.J + quarter.Right;
            var row = cell.I + quarter.Up;
            var outline = quarter.PieceFor(whole);
            byte inner = piece == outline ? default : softEdge.Cut(piece, column, row);
            var look = new QuadLook(Body, edge.Cut(outline, column, row), edge.Rim(outline, column, row), inner);
            sketch.Add((IsWall ? Stratum.WallBorder : Stratum.Border)[Rank], quarter.PlaceAt(cell), look, TintAt(column));
        }
    }

    /// <summary>Those with the same body, such as ore in rock; and all natural ones.</summary>
    (Neighbours Own, Neighbours Whole) NaturalNeighbours(Cell cell)
    {
        // Sand that falls is seen where it has just been, and what lies below that is itself.
        if (!IsWall && cell.IsEmpty) return (Neighbours.None, Neighbours.None);

        int own = 0, whole = 0;
        for (int number = 0; number < Neighbourhood.Count; number++)
        {
            var other = cell.Neighbour(number);
            var look = IsWall ? CellLooks.FindWall(other.WallType, other.WallState) : CellLooks.FindTile(other.Type, other.State);
            if (look is not BlockLook { IsNatural: true } block) continue;
            whole |= 1 << number;
            if (block.Body == Body) own |= 1 << number;
        }
        return ((Neighbours)own, (Neighbours)whole);
    }

    PackedColor TintAt(int column) => Tint?.At(column) ?? GroundTint.Neutral;
}
