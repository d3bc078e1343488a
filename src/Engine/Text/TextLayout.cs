using System.Runtime.InteropServices;

namespace Engine.Text;

/// <summary>
/// A text broken into lines. Keep one and <see cref="Set"/> it as often as you like: only a change costs anything.
/// </summary>
public sealed class TextLayout
{
    /// <summary>Letters look centred in their line when the baseline lies this many font sizes below its middle.</summary>
    const float BaselineDrop = 0.36f;

    /// <summary>A text fits the width that was measured for it, whatever the rounding on the way.</summary>
    const float Slack = 0.5f;

    const int MinLettersOnLastLine = 4;

    readonly List<Letter> letters = [];
    readonly List<TextLine> lines = [];
    readonly List<char> text = [];
    (TextStyle Style, float Room) source;

    public ReadOnlySpan<Letter> Letters => CollectionsMarshal.AsSpan(letters);

    /// <summary>At least one, even for an empty text.</summary>
    public ReadOnlySpan<TextLine> Lines => CollectionsMarshal.AsSpan(lines);

    /// <summary>The widest line by the height of all.</summary>
    public Vector2 Size { get; private set; }

    /// <param name="space">Lines wrap at this width.</param>
    public TextLayout Set(ReadOnlySpan<char> words, TextStyle style, float space = float.PositiveInfinity)
    {
        bool isRead = lines.Count > 0 && source.Style == style && words.SequenceEqual(CollectionsMarshal.AsSpan(text));
        if (isRead && source.Room == space) return this;
        if (!isRead)
        {
            text.Clear();
            text.AddRange(words);
            letters.Clear();
            Markup.Read(words, style, letters);
        }
        source = (style, space);
        BreakLines();
        return this;
    }

    void BreakLines()
    {
        lines.Clear();
        Size = Vector2.Zero;
        int first = 0;
        do first = AddLine(first, EndOfLine(first));
        while (first < letters.Count);
        if (letters is [.., { Code: '\n' }]) AddLine(letters.Count, letters.Count);
    }

    int EndOfLine(int first)
    {
        var all = Letters;
        int lastChance = first;
        float x = 0;
        for (int i = first; i < all.Length; i++)
        {
            if (all[i].Code == '\n') return i + 1;
            if (i > first)
            {
                if (LineBreaks.AllowedBetween(all[i - 1].Code, all[i].Code)) lastChance = i;
                if (all[i].Code != ' ' && x + all[i].Width > source.Room + Slack)
                    return lastChance > first ? SpareForLastLine(first, lastChance) : i;
            }
            x += all[i].Width + source.Style.LetterSpacing;
        }
        return all.Length;
    }

    /// <summary>One letter alone on the last line reads badly, so a long line before it gives it some company.</summary>
    int SpareForLastLine(int first, int end)
    {
        int last = end;
        while (last < letters.Count && letters[last].Code != '\n') last++;
        int sooner = Math.Min(end, last - MinLettersOnLastLine);
        while (sooner > first && !LineBreaks.AllowedBetween(letters[sooner - 1].Code, letters[sooner].Code)) sooner--;
        return sooner - first >= MinLettersOnLastLine ? sooner : end;
    }

    int AddLine(int first, int end)
    {
        bool wrapped = end < letters.Count && letters[end - 1].Code != '\n';
        float x = 0, width = 0, size = first == end ? source.Style.Size : 0;
        foreach (ref var letter in CollectionsMarshal.AsSpan(letters)[first..end])
        {
            letter.X = x;
            x += letter.Width + source.Style.LetterSpacing;
            size = Math.Max(size, letter.Size);
            if (letter.Code != '\n' && !(wrapped && letter.Code == ' ')) width = letter.X + letter.Width;
        }
        float height = size * source.Style.LineHeight;
        lines.Add(new(first, end, width, Size.Y, height, Size.Y + height / 2 + size * BaselineDrop));
        Size = new(Math.Max(Size.X, width), Size.Y + height);
        return end;
    }
}
