using System.Runtime.InteropServices;
using Engine.Graphics;

namespace Engine.Interface;

/// <param name="Look">A: whether it is a letter. B: whether it is greyed. C: its dye.</param>
public record struct CanvasVertex(Vector2 Position, Vector2 Uv, PackedColor Tint, QuadLook Look = default);

/// <summary>The quads of one graphic, in its own space. They are kept until the graphic changes.</summary>
public sealed class Sketch : IQuadSink
{
    readonly List<CanvasVertex> vertices = [];
    readonly List<Texture> textures = [];

    /// <summary>Four for each of the <see cref="Textures"/>.</summary>
    public Span<CanvasVertex> Vertices => CollectionsMarshal.AsSpan(vertices);

    public ReadOnlySpan<Texture> Textures => CollectionsMarshal.AsSpan(textures);

    /// <summary>Screen pixels for each unit of the graphic.</summary>
    public float Density { get; private set; }

    public void Add(Sprite sprite, Rect place, PackedColor tint) => Add(sprite.Texture, place, sprite.Part, tint);

    /// <param name="part">Of the texture: left, top, width, height.</param>
    public void Add(Texture texture, Rect place, Vector4 part, PackedColor tint, bool isLetter = false) =>
        Add(texture, new Quad(place, part, tint), new QuadLook(A: isLetter ? (byte)1 : (byte)0));

    public void Add(Texture texture, in Quad quad) => Add(texture, quad, new QuadLook(A: 0, C: quad.Look.A));

    /// <summary>Any four corners, going round.</summary>
    public void AddCorners(Texture texture, CanvasVertex a, CanvasVertex b, CanvasVertex c, CanvasVertex d)
    {
        textures.Add(texture);
        vertices.AddRange((ReadOnlySpan<CanvasVertex>)[a, b, c, d]);
    }

    public void Clear()
    {
        vertices.Clear();
        textures.Clear();
    }

    internal void Begin(float density)
    {
        Density = density;
        Clear();
    }

    void Add(Texture texture, in Quad quad, QuadLook look)
    {
        var (corner, across, up, part, tint, _) = quad;
        float left = part.X, top = part.Y, right = part.X + part.Z, bottom = part.Y + part.W;
        AddCorners(texture,
            new(corner, new(left, bottom), tint, look), new(corner + up, new(left, top), tint, look),
            new(corner + across + up, new(right, top), tint, look), new(corner + across, new(right, bottom), tint, look));
    }
}
