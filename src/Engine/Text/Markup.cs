using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Engine.Text;

/// <summary>
/// Reads rich text: <c>color=#RRGGBB</c>, <c>size=24</c>, <c>b</c>, <c>i</c> and <c>a href=target</c> with their closing
/// tags, and <c>quad name=path size=24 width=1/</c> for a picture. Anything else in angle brackets is ordinary text.
/// </summary>
static partial class Markup
{
    const int PictureCode = 0xFFFC;
    const float LargestSize = 500;

    static readonly Dictionary<string, string> NamedColors = new()
    {
        ["white"] = "#FFFFFF",
        ["black"] = "#000000",
        ["grey"] = "#808080",
        ["red"] = "#FF0000",
        ["green"] = "#008000",
        ["blue"] = "#0000FF",
        ["yellow"] = "#FFFF00",
        ["orange"] = "#FFA500",
        ["purple"] = "#800080",
        ["cyan"] = "#00FFFF",
    };

    /// <summary>The tags that are open, innermost last, each with the look before it.</summary>
    static readonly List<(string Tag, Letter Before)> open = [];

    [GeneratedRegex(@"\G<(?:/(?<close>color|size|b|i|a)|(?<open>b|i)|(?<open>color|size|a)(?: href)?=(?<value>[^<>\s]+))>")]
    private static partial Regex Tag();

    [GeneratedRegex(@"\G<quad(?:\s+(?:name=(?<name>[^<>\s]+?)|size=(?<size>[\d.]+)|width=(?<width>[\d.]+)|\w+=[^<>\s]+?))+\s*/>")]
    private static partial Regex PictureTag();

    public static void Read(ReadOnlySpan<char> text, TextStyle style, List<Letter> letters)
    {
        open.Clear();
        var look = new Letter(0, style.Size, style.Bold, style.Italic);

        // The patterns need a string.
        string? tagged = style.Rich && text.Contains('<') ? text.ToString() : null;
        for (int at = 0; at < text.Length;)
        {
            int tagLength = tagged?[at] == '<' ? ReadTag(tagged, at, ref look, letters) : 0;
            if (tagLength > 0)
            {
                at += tagLength;
                continue;
            }
            Rune.DecodeFromUtf16(text[at..], out var rune, out int length);
            int code = rune.Value == '\t' ? ' ' : rune.Value;
            if (code == '\n') letters.Add(look with { Code = code, Index = at });
            else if (code >= ' ') letters.Add(look with { Code = code, Index = at, Width = Font.Advance(code) * look.Size });
            at += length;
        }
    }

    /// <summary>The length of the tag that was obeyed; 0 when none stands here.</summary>
    static int ReadTag(string text, int at, ref Letter look, List<Letter> letters)
    {
        if (Tag().Match(text, at) is { Success: true } tag)
        {
            bool obeyed = tag.Groups["close"].Success
                ? Close(tag.Groups["close"].Value, ref look)
                : Open(tag.Groups["open"].Value, tag.Groups["value"].Value.Trim('"'), ref look);
            return obeyed ? tag.Length : 0;
        }

        var picture = PictureTag().Match(text, at);
        if (picture.Groups["name"] is { Success: true } name
            && Measure(picture.Groups["size"].Value) is { } size && Measure(picture.Groups["width"].Value) is { } width)
            letters.Add(look with { Code = PictureCode, Index = at, Picture = name.Value, Size = size, Width = size * width });
        return picture.Length;
    }

    static bool Open(string tag, string value, ref Letter look)
    {
        var before = look;
        switch (tag)
        {
            case "b": look.Bold = true; break;
            case "i": look.Italic = true; break;
            case "a": look.Link = value; break;
            case "size" when Measure(value) is { } size: look.Size = size; break;
            case "color" when Color.TryParse(NamedColors.GetValueOrDefault(value, value), out var tint): look.Color = tint; break;
            default: return false;
        }
        open.Add((tag, before));
        return true;
    }

    /// <summary>Also closes whatever was opened inside it and left open.</summary>
    static bool Close(string tag, ref Letter look)
    {
        int depth = open.FindLastIndex(entry => entry.Tag == tag);
        if (depth < 0) return false;
        look = open[depth].Before;
        open.RemoveRange(depth, open.Count - depth);
        return true;
    }

    static float? Measure(string text) =>
        float.TryParse(text, CultureInfo.InvariantCulture, out float value) && value > 0 ? Math.Min(value, LargestSize) : null;
}
