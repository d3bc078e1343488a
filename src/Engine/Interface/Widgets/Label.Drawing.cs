using Engine.Graphics;
using Engine.Text;

namespace Engine.Interface;

public readonly record struct TextOutline(float Width, Color Color);

public readonly record struct TextShadow(Vector2 Offset, Color Color);

/// <summary>Multiplies the colour of the letters, from the upper to the lower edge of each line or from left to right.</summary>
public readonly record struct TextGradient(Color From, Color To, bool Across = false);

// How the words look.
public partial class Label
{
    /// <summary>Narrow letters are painted for this many places within a pixel, so that their spacing stays even.</summary>
    const float Shifts = 4;

    public TextOutline? Outline { get; set => Change(ref field, value); }
    public TextShadow? Shadow { get; set => Change(ref field, value); }
    public TextGradient? Gradient { get; set => Change(ref field, value); }
    public Color LinkColor { get; set => Change(ref field, value); } = new(0, 0, 1);

    protected override void Draw(Sketch sketch, Rect area)
    {
        var layout = LayOut(area.Width);
        if (Shadow is { } shadow) DrawLetters(sketch, layout, shadow.Offset, Outline?.Width ?? 0, shadow.Color);
        if (Outline is { } outline) DrawLetters(sketch, layout, Vector2.Zero, outline.Width, outline.Color);
        DrawLetters(sketch, layout, Vector2.Zero, rim: 0, backing: null);
    }

    /// <param name="backing">The one colour of a shadow or outline; null for the letters themselves.</param>
    void DrawLetters(Sketch sketch, TextLayout layout, Vector2 offset, float rim, Color? backing)
    {
        foreach (var line in layout.Lines)
        {
            var start = StartOf(line, layout) + offset;
            int firstVertex = sketch.Vertices.Length;
            foreach (ref readonly var letter in layout.Letters[line.First..line.End])
            {
                var pen = start + new Vector2(letter.X, line.Top - line.Baseline);
                var own = backing ?? letter.Color ?? (letter.Link is null ? Color.WithAlpha(1) : LinkColor);
                if (letter.Picture is null) DrawLetter(sketch, letter, pen, rim, own.WithAlpha(own.A * Color.A));
                else if (backing is null) DrawPicture(sketch, letter, new(pen.X + letter.Width / 2, start.Y - line.Height / 2));
            }
            if (backing is null && Gradient is { } gradient)
                Shade(sketch.Vertices[firstVertex..], gradient, new(start.X, start.Y - line.Height, line.Width, line.Height));
        }
    }

    /// <summary>The canvas puts the node's upper left corner on a whole pixel; from there every letter gets one too.</summary>
    void DrawLetter(Sketch sketch, in Letter letter, Vector2 pen, float rim, Color color)
    {
        if (letter.Code == '\n') return;
        float density = Math.Min(sketch.Density, Glyphs.LargestSize / letter.Size);
        var corner = new Vector2(Box.Rect.Left, Box.Rect.Top);
        var exact = (pen - corner) * density;
        float x = LineBreaks.IsWide(letter.Code) ? MathF.Round(exact.X) : MathF.Round(exact.X * Shifts) / Shifts;
        var pixel = new Vector2(MathF.Floor(x), MathF.Round(exact.Y));

        var key = new GlyphKey(letter.Code, letter.Size * density, letter.Bold, letter.Italic, rim * density, x - pixel.X);
        if (Glyphs.Get(key) is not { } glyph) return;
        var place = new Rect(corner + (pixel + glyph.Place.Min) / density, glyph.Place.Size / density);
        sketch.Add(glyph.Page, place, glyph.Part, color, isLetter: true);
    }

    void DrawPicture(Sketch sketch, in Letter letter, Vector2 middle) =>
        sketch.Add(Sprite.Load(letter.Picture!), Rect.FromCenter(middle, new(letter.Size)), Color.White.WithAlpha(Color.A));

    static void Shade(Span<CanvasVertex> vertices, TextGradient gradient, Rect line)
    {
        foreach (ref var vertex in vertices)
        {
            float share = gradient.Across
                ? Scalar.InverseLerp(line.Left, line.Right, vertex.Position.X)
                : Scalar.InverseLerp(line.Top, line.Bottom, vertex.Position.Y);
            PackedColor shade = Color.Lerp(gradient.From, gradient.To, share), own = vertex.Tint;
            vertex.Tint = new(Times(own.R, shade.R), Times(own.G, shade.G), Times(own.B, shade.B), Times(own.A, shade.A));
        }

        static byte Times(byte a, byte b) => (byte)(a * b / 255);
    }
}
