using Engine.Graphics;
using Engine.Interface;

namespace Vesk.Utils.Components;

// For pictures. A label has a gradient, an outline and a shadow among its own settings.

/// <summary>Shades a graphic from its left edge to its right, or from its lower edge to its upper.</summary>
public sealed class Gradient : MeshEffect
{
    /// <summary>The numbers are those of the axes.</summary>
    public enum Type { Horizontal, Vertical }

    public enum Blend { Override, Add, Multiply }

    public Type GradientType { get; set => Change(ref field, value); }
    public Blend BlendMode { get; set => Change(ref field, value); } = Blend.Multiply;
    public Color From { get; set => Change(ref field, value); } = Color.Black;
    public Color To { get; set => Change(ref field, value); } = Color.White;

    /// <summary>Moves the shades along by this share of the graphic.</summary>
    public float Offset { get; set => Change(ref field, value); }

    public override void ModifyMesh(Sketch sketch)
    {
        int axis = (int)GradientType;
        float least = float.MaxValue, most = float.MinValue;
        foreach (var vertex in sketch.Vertices)
        {
            least = Math.Min(least, vertex.Position[axis]);
            most = Math.Max(most, vertex.Position[axis]);
        }
        foreach (ref var vertex in sketch.Vertices)
        {
            float share = Scalar.Clamp01(Scalar.InverseLerp(least, most, vertex.Position[axis]) - Offset);
            PackedColor own = vertex.Tint, shade = Color.Lerp(From, To, share);
            vertex.Tint = new(Mix(own.R, shade.R), Mix(own.G, shade.G), Mix(own.B, shade.B), Mix(own.A, shade.A));
        }
    }

    byte Mix(byte own, byte shade) => BlendMode switch
    {
        Blend.Override => shade,
        Blend.Add => byte.CreateSaturating(own + shade),
        _ => (byte)(own * shade / byte.MaxValue),
    };
}

/// <summary>Gives a graphic a soft rim: rings of tinted copies lie behind it, the outermost at the full distance.</summary>
public sealed class CircleOutline : MeshEffect
{
    public Color effectColor { get; set => Change(ref field, value); } = Color.Black.WithAlpha(0.5f);
    public Vector2 effectDistance { get; set => Change(ref field, value); } = new(1, -1);

    /// <summary>The rim fades with the graphic.</summary>
    public bool useGraphicAlpha { get; set => Change(ref field, value); } = true;

    public int circleCount { get; set => Change(ref field, Math.Max(1, value)); } = 4;

    /// <summary>The copies in the innermost ring, and how many more each further ring has.</summary>
    public int firstSample { get; set => Change(ref field, Math.Max(2, value)); } = 2;
    public int sampleIncrement { get; set => Change(ref field, Math.Max(1, value)); } = 2;

    public override void ModifyMesh(Sketch sketch)
    {
        CanvasVertex[] corners = [.. sketch.Vertices];
        Texture[] textures = [.. sketch.Textures];
        sketch.Clear();
        foreach (var offset in Offsets())
            AddCopy(corner => corner with { Position = corner.Position + offset, Tint = RimOf(corner.Tint) });
        AddCopy(corner => corner);

        void AddCopy(Converter<CanvasVertex, CanvasVertex> change)
        {
            foreach (var (texture, quad) in textures.Zip(Array.ConvertAll(corners, change).Chunk(4)))
                sketch.AddCorners(texture, quad[0], quad[1], quad[2], quad[3]);
        }
    }

    PackedColor RimOf(PackedColor own) => useGraphicAlpha ? effectColor.WithAlpha(effectColor.A * own.A / 255) : effectColor;

    /// <summary>Every other ring is turned by half a step, so that its copies fill the gaps of its neighbours.</summary>
    IEnumerable<Vector2> Offsets()
    {
        for (int ring = 1, samples = firstSample; ring <= circleCount; ring++, samples += sampleIncrement)
            for (int sample = 0; sample < samples; sample++)
            {
                var (sin, cos) = float.SinCosPi((2f * sample + ring % 2) / samples);
                yield return effectDistance * ring / circleCount * new Vector2(cos, sin);
            }
    }
}
