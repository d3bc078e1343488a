using System.Runtime.InteropServices;
using Engine.Graphics;

namespace Thornveil;

/// <summary>How one kind of tile or wall is drawn: the rule that turns a cell and its neighbours into quads.</summary>
public abstract class CellLook
{
    public bool IsWall { get; init; }

    public abstract void Compose(in CellSketch sketch);

    /// <summary>A render entity for the cell; it has no pieces until it is asked to choose them.</summary>
    public Entity CreateEntity(CommandBuffer commands, Cell cell, float depth)
    {
        var entity = commands.Create(new CellPictureComponent(cell.Entity, this));
        commands.Add(entity, new Position(new(cell.Corner, depth)));
        AddComponents(commands, entity);
        return entity;
    }

    /// <summary>Gives a new render entity whatever else this look needs.</summary>
    protected virtual void AddComponents(CommandBuffer commands, Entity entity) { }
}

/// <summary>A cell's picture in the making. It starts empty.</summary>
public readonly struct CellSketch
{
    readonly List<CellPiece> pieces;

    public CellSketch(Cell cell, Neighbours same, Neighbours link, List<CellPiece> pieces)
    {
        Cell = cell;
        Same = same;
        Link = link;
        this.pieces = pieces;
        pieces.Clear();
    }

    public Cell Cell { get; }
    public Neighbours Same { get; }
    public Neighbours Link { get; }

    /// <summary>
    /// One of several drawings: along a row they take turns. Their number should not divide the world's width, or each
    /// column has but one.
    /// </summary>
    public Sprite VariantOf(Sprite[] drawings) => drawings[Cell.Exists ? Cell.Index % drawings.Length : 0];

    /// <summary>The cell's part of a pattern that lies still in the world and repeats, cut row by row from the top.</summary>
    public Sprite PartOf(Sprite[] pattern, int columns)
    {
        int rows = pattern.Length / columns;
        return pattern[(rows - 1 - Cell.I % rows) * columns + Cell.J % columns];
    }

    public void Add(Stratum stratum, Texture? texture, Quad quad) => pieces.Add(new(stratum, texture, quad));

    /// <summary>A piece that takes its picture from the stratum's material.</summary>
    public void Add(Stratum stratum, Rect place, QuadLook look, PackedColor tint) =>
        Add(stratum, null, new Quad(place, Sprite.Whole, tint, look));

    /// <summary>A picture at its own size; left and bottom are pixels from the cell's lower left corner.</summary>
    public void Add(
        Stratum stratum, Sprite sprite, float left = 0, float bottom = 0, bool mirrored = false, PackedColor? tint = null)
    {
        var place = new Rect(Cell.Corner + new Vector2(left, bottom) / GroundArt.Tile, sprite.SizeInUnits);
        var quad = new Quad(place, sprite.Part, tint ?? GroundTint.Neutral);
        Add(stratum, sprite.Texture, mirrored ? quad.Mirrored() : quad);
    }

    /// <summary>Turns all of it to the left, around a place that is measured from the cell's corner.</summary>
    public void Turn(float degrees, Vector2 around)
    {
        var turn = Matrix3x2.CreateRotation(float.DegreesToRadians(degrees), Cell.Corner + around);
        foreach (ref var piece in CollectionsMarshal.AsSpan(pieces))
            piece = piece with { Quad = piece.Quad.Transformed(turn) };
    }
}
