using System.Runtime.CompilerServices;

namespace Engine.Text;

/// <summary>A few words and numbers, written like any <c>$"{hp}/{most}"</c> but without making a string.</summary>
[InterpolatedStringHandler]
public struct ShortText
{
    public const int MaxLetters = 64;

    [InlineArray(MaxLetters)]
    struct Buffer
    {
        char first;
    }

    Buffer buffer;
    int length;

    /// <summary>For the compiler.</summary>
    public ShortText(int literalLength, int formattedCount) { }

    [System.Diagnostics.CodeAnalysis.UnscopedRef]
    public readonly ReadOnlySpan<char> Letters => buffer[..length];

    /// <summary>What does not fit is left out, words and numbers alike.</summary>
    public void AppendLiteral(string words)
    {
        if (words.TryCopyTo(buffer[length..])) length += words.Length;
    }

    public void AppendFormatted<T>(T figure, string? format = null) where T : ISpanFormattable
    {
        if (figure.TryFormat(buffer[length..], out int written, format, provider: null)) length += written;
    }
}
