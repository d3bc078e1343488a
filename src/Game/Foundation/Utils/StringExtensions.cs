namespace Vesk.Utils;

public static class StringExtensions
{
    /// <summary>No longer than that, and never with half of a character that takes two places.</summary>
    public static string Shorten(this string text, int most)
    {
        if (text.Length <= most) return text;
        return text[..(char.IsHighSurrogate(text[most - 1]) ? most - 1 : most)];
    }
}
