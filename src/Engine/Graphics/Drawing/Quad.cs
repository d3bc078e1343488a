namespace Engine.Graphics;

/// <summary>Four numbers that a quad hands to its shader. The sprite shader takes the first as its <see cref="Dye"/>.</summary>
public readonly record struct QuadLook(byte A, byte B = 0, byte C = 0, byte D = 0)
{
    public static implicit operator QuadLook(Dye dye) => new(dye.Row);
}

/// <summary>One picture: its lower left corner and two sides, so that it turns and mirrors for free.</summary>
/// <param name="Part">Of the texture: left, top, width, height.</param>
public record struct Quad(Vector2 Corner, Vector2 Across, Vector2 Up, Vector4 Part, PackedColor Tint, QuadLook Look = default)
{
    public Quad(Rect place, Vector4 part, PackedColor tint, QuadLook look = default)
        : this(place.Min, new(place.Width, 0), new(0, place.Height), part, tint, look) { }

    /// <summary>All of a texture, untinted.</summary>
    public Quad(Rect place, QuadLook look = default) : this(place, Sprite.Whole, PackedColor.White, look) { }

    /// <summary>The upright rectangle around it.</summary>
    public readonly Rect Bounds => Rect.FromCenter(Corner + (Across + Up) / 2, Vector2.Abs(Across) + Vector2.Abs(Up));

    public readonly Quad Transformed(in Matrix3x2 matrix) => this with
    {
        Corner = Vector2.Transform(Corner, matrix),
        Across = Vector2.TransformNormal(Across, matrix),
        Up = Vector2.TransformNormal(Up, matrix),
    };

    /// <summary>In the same place, with left and right exchanged.</summary>
    public readonly Quad Mirrored() => this with { Corner = Corner + Across, Across = -Across };
}

/// <summary>Takes quads in the order of drawing.</summary>
public interface IQuadSink
{
    void Add(Texture texture, in Quad quad);
}
