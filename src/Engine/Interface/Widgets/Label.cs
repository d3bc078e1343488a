using System.Diagnostics.CodeAnalysis;
using Engine.Text;

namespace Engine.Interface;

/// <summary>Words. This file: what they say and where they stand.</summary>
public partial class Label : Graphic, IContent
{
    /// <summary>Two, because measuring asks for the whole width and drawing for what fits the box.</summary>
    readonly TextLayout whole = new(), fitted = new();

    /// <summary>Null while what it says is only in <see cref="written"/>.</summary>
    string? text = "";
    ShortText written;

    [AllowNull]
    public string Text
    {
        get => text ??= written.Letters.ToString();
        set => Change(ref text, value ?? "");
    }

    public float FontSize { get; set => Change(ref field, value); } = 16;
    public bool Bold { get; set => Change(ref field, value); }
    public bool Italic { get; set => Change(ref field, value); }
    public Alignment Alignment { get; set => Change(ref field, value); } = Alignment.Left;

    /// <summary>In font sizes.</summary>
    public float LineHeight { get; set => Change(ref field, value); } = 1.35f;

    public float LetterSpacing { get; set => Change(ref field, value); }

    /// <summary>Whether tags such as color, size, b, i, a and quad are obeyed. What people typed may hold some too.</summary>
    public bool Rich { get; set => Change(ref field, value); }

    /// <summary>Whether lines end at the right edge, or run past it.</summary>
    public bool Wrap { get; set => Change(ref field, value); } = true;

    /// <summary>Whether it keeps to one line, which ends in "…" if it is too long.</summary>
    public bool Cut { get; set => Change(ref field, value); }

    public TextStyle Style => new(FontSize, Bold, Italic, LineHeight, LetterSpacing, Rich);

    /// <summary>The width that needs no wrapping.</summary>
    public float PreferredWidth => Measure(float.PositiveInfinity).X;

    ReadOnlySpan<char> Letters => text ?? written.Letters;

    /// <summary>Sets <see cref="Text"/> and leaves no garbage: for numbers that change all the time.</summary>
    public void Write(in ShortText words)
    {
        if (words.Letters.SequenceEqual(Letters)) return;
        written = words;
        text = null;
        Invalidate();
    }

    public Vector2 Measure(float space)
    {
        var size = Letters.IsEmpty ? Vector2.Zero : LayOut(space).Size;
        return new(MathF.Ceiling(size.X), MathF.Ceiling(size.Y));
    }

    /// <summary>One box for each line that a link takes, in the node's space.</summary>
    public IEnumerable<(string Link, Rect Box)> LinkBoxes()
    {
        var boxes = new List<(string Link, Rect Box)>();
        var layout = LayOut(Box.Size.X);
        foreach (var line in layout.Lines)
        {
            var start = StartOf(line, layout);
            string? previous = null;
            foreach (var letter in layout.Letters[line.First..line.End])
            {
                var box = new Rect(start.X + letter.X, start.Y - line.Height, letter.Width, line.Height);
                if (letter.Link is { } link)
                {
                    if (link == previous) boxes[^1] = (link, Rect.FromCorners(boxes[^1].Box.Min, box.Max));
                    else boxes.Add((link, box));
                }
                previous = letter.Link;
            }
        }
        return boxes;
    }

    public string? LinkAt(Vector2 localPoint) => LinkBoxes().FirstOrDefault(link => link.Box.Contains(localPoint)).Link;

    TextLayout LayOut(float space)
    {
        bool fits = whole.Set(Letters, Style).Size.X <= space;
        if (Cut && !(fits && whole.Lines.Length == 1)) return fitted.Set(Shortened(space), Style);
        if (fits) return whole;
        return Wrap ? fitted.Set(Letters, Style, space) : whole;
    }

    string Shortened(float space)
    {
        const char Ellipsis = '…';
        float room = space - Font.Advance(Ellipsis) * FontSize;
        int end = 0;
        while (whole.Letters[end] is { Code: not '\n' } letter && letter.X + letter.Width <= room) end++;
        return $"{Letters[..whole.Letters[end].Index]}{Ellipsis}";
    }

    /// <summary>The upper left corner of a line, in the node's space.</summary>
    Vector2 StartOf(TextLine line, TextLayout layout)
    {
        var area = Box.Rect;
        var spare = (area.Size - new Vector2(line.Width, layout.Size.Y)) * Alignment.Share();
        return new(area.Left + spare.X, area.Top - spare.Y - line.Top);
    }
}
