using Engine.Graphics;
using SkiaSharp;

namespace Engine.Text;

/// <summary>A letter as it is painted. All measures are screen pixels.</summary>
/// <param name="Rim">Above 0, the letter is fattened by this much all round: its outline.</param>
/// <param name="Shift">The part of a pixel by which it is shifted to the right.</param>
public readonly record struct GlyphKey(int Code, float Size, bool Bold, bool Italic, float Rim = 0, float Shift = 0);

/// <param name="Place">In pixels from the pen on the baseline, y up.</param>
public readonly record struct Glyph(LetterPage Page, Vector4 Part, Rect Place);

/// <summary>Pictures of letters, each painted at the very size it is shown at, on pages that are added as needed.</summary>
public static class Glyphs
{
    public const float LargestSize = 256;

    const int Side = 2048;
    const int Gutter = 1;

    /// <summary>Resizing the window asks for ever new sizes; beyond this many pages all is forgotten and painted anew.</summary>
    const int MaxPages = 8;

    static readonly Dictionary<GlyphKey, Glyph?> painted = [];
    static readonly List<LetterPage> pages = [];
    static int penX, shelfTop, shelfHeight;

    /// <summary>Glyphs fetched under an earlier number are no longer valid.</summary>
    public static int Generation { get; private set; }

    /// <summary>Null for a blank.</summary>
    public static Glyph? Get(GlyphKey key) => painted.TryGetValue(key, out var glyph) ? glyph : painted[key] = Paint(key);

    /// <summary>Call between frames, when no glyph is about to be drawn.</summary>
    internal static void Tidy()
    {
        if (pages.Count <= MaxPages) return;
        pages.ForEach(page => page.Dispose());
        pages.Clear();
        painted.Clear();
        Generation++;
    }

    static Glyph? Paint(GlyphKey key)
    {
        using var shape = Font.Shape(key.Code, key.Size, key.Bold, key.Italic);
        if (shape is null || shape.IsEmpty) return null;

        var bounds = shape.TightBounds;
        bounds.Offset(key.Shift, 0);
        var box = SKRectI.Ceiling(SKRect.Inflate(bounds, key.Rim + Gutter, key.Rim + Gutter), outwards: true);
        if (box.Width > Side || box.Height > Side) return null;

        using var bitmap = new SKBitmap(box.Width, box.Height, SKColorType.Alpha8, SKAlphaType.Premul);
        using var canvas = new SKCanvas(bitmap);
        using var paint = new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round };
        canvas.Clear();
        canvas.Translate(key.Shift - box.Left, -box.Top);
        if (key.Rim > 0) PaintFattened(canvas, paint, key, shape.TightBounds);
        else canvas.DrawPath(shape, paint);

        var (left, top) = FindRoom(box.Width, box.Height);
        pages[^1].Add(left, top, box.Width, bitmap.GetPixelSpan());
        return new(pages[^1], new Vector4(left, top, box.Width, box.Height) / Side,
            new(box.Left, -box.Bottom, box.Width, box.Height));
    }

    /// <summary>Even a bold letter's outline is drawn round the regular shape, which takes a fifth of the time.</summary>
    static void PaintFattened(SKCanvas canvas, SKPaint paint, GlyphKey key, SKRect bounds)
    {
        using var regular = Font.Shape(key.Code, key.Size, bold: false, key.Italic)!;
        var thin = regular.TightBounds;
        canvas.Translate(bounds.MidX - thin.MidX, bounds.MidY - thin.MidY);
        canvas.DrawPath(regular, paint);
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = 2 * key.Rim + Math.Min(bounds.Width - thin.Width, bounds.Height - thin.Height);
        canvas.DrawPath(regular, paint);
    }

    /// <summary>Letters stand side by side on shelves, each shelf as high as its tallest letter.</summary>
    static (int Left, int Top) FindRoom(int width, int height)
    {
        if (penX + width > Side)
        {
            penX = 0;
            shelfTop += shelfHeight;
            shelfHeight = 0;
        }
        if (pages.Count == 0 || shelfTop + height > Side)
        {
            pages.Add(new(Side));
            penX = 0;
            shelfTop = 0;
            shelfHeight = 0;
        }
        shelfHeight = Math.Max(shelfHeight, height);
        penX += width;
        return (penX - width, shelfTop);
    }
}
