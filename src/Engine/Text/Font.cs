using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine.Text;

/// <summary>
/// The one font of the program: a Chinese face of the system, and for letters it lacks whichever face has them.
/// Widths are unhinted, so a text breaks at the same places on every screen.
/// </summary>
public static class Font
{
    const float MeasuringSize = 256;
    const float ItalicSlant = -0.22f;
    const ushort NoGlyph = 0;

    /// <summary>Fonts for Japanese, Korean and traditional Chinese lack it.</summary>
    const int ChineseLetter = '说';

    public const string NoChinese = "No Chinese font is installed, so Chinese letters show as boxes. Install fonts-wqy-microhei.";

    static readonly string[] Preferred =
        ["WenQuanYi Micro Hei", "Microsoft YaHei", "PingFang SC", "Noto Sans CJK SC", "Source Han Sans SC"];

    static readonly SKTypeface main = FindChineseFace();
    static readonly SKFont pen = new(main) { Subpixel = true, LinearMetrics = true, Hinting = SKFontHinting.None };
    static readonly Dictionary<int, (SKTypeface Face, ushort Glyph, float Advance)> known = [];

    /// <summary>False when <see cref="NoChinese"/> holds.</summary>
    public static bool IsChinese => HasChinese(main);

    /// <summary>Without it not one letter or picture can be read, and the failure would name other files.</summary>
    /// <exception cref="StartException"/>
    public static void Require()
    {
        if (OperatingSystem.IsLinux() && !NativeLibrary.TryLoad("libfontconfig.so.1", out _))
            throw new StartException("The game needs fontconfig. On Debian or Ubuntu: sudo apt install libfontconfig1.");
    }

    /// <summary>Has the system's fonts searched on another thread; the first text waits for what is left of that.</summary>
    public static void Prepare() => Task.Run(() => RuntimeHelpers.RunClassConstructor(typeof(Font).TypeHandle));

    /// <summary>How far the pen moves after this letter, in units of the font size.</summary>
    public static float Advance(int code) => Lookup(code).Advance;

    /// <summary>The shape of a letter standing on the origin, y down; null for a blank.</summary>
    internal static SKPath? Shape(int code, float size, bool bold, bool italic)
    {
        var (face, glyph, advance) = Lookup(code);
        if (glyph != NoGlyph) return Pen(face, size, bold, italic).GetGlyphPath(glyph);
        return code == ' ' ? null : EmptyBox(advance * size, size);
    }

    /// <summary>Stands for a letter that no face has. It is drawn here, because there may be no face at all.</summary>
    static SKPath EmptyBox(float width, float size)
    {
        float line = size / 12;
        var outer = new SKRect(line, -0.78f * size, width - line, 0.06f * size);
        using var box = new SKPathBuilder { FillType = SKPathFillType.EvenOdd };
        box.AddRect(outer);
        box.AddRect(SKRect.Inflate(outer, -line, -line));
        return box.Detach();
    }

    static (SKTypeface Face, ushort Glyph, float Advance) Lookup(int code)
    {
        if (known.TryGetValue(code, out var found)) return found;
        var face = Pen(main, MeasuringSize).ContainsGlyph(code) ? main : SKFontManager.Default.MatchCharacter(code) ?? main;
        ushort glyph = Pen(face, MeasuringSize).GetGlyph(code);
        float emptyBox = LineBreaks.IsWide(code) ? 1 : 0.5f;
        float advance = glyph != NoGlyph ? pen.MeasureText([glyph]) / MeasuringSize : emptyBox;
        return known[code] = (face, glyph, advance);
    }

    static SKFont Pen(SKTypeface face, float size, bool bold = false, bool italic = false)
    {
        pen.Typeface = face;
        pen.Size = size;
        pen.Embolden = bold;
        pen.SkewX = italic ? ItalicSlant : 0;
        return pen;
    }

    static SKTypeface FindChineseFace()
    {
        var system = SKFontManager.Default;
        var face = Preferred.Select(system.MatchFamily).FirstOrDefault(HasChinese) ?? system.MatchCharacter(ChineseLetter);
        if (face is not null) return face;
        Log.Warning($"[Font] {NoChinese}");
        return SKTypeface.Default;
    }

    static bool HasChinese(SKTypeface? face)
    {
        if (face is null) return false;
        using var font = new SKFont(face);
        return font.ContainsGlyph(ChineseLetter);
    }
}
