namespace Vesk.Utils;

public static class StringExtensions
{
    /// <summary>No longer than that, and never ending in half a surrogate pair.</summary>
    public static string Shorten(this string text, int most)
    {
        if (text.Length <= most) return text;
        return text[..(char.IsHighSurrogate(text[most - 1]) ? most - 1 : most)];
    }
}
