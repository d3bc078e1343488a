namespace Engine.Text;

/// <summary>What decides where the letters of a text stand.</summary>
/// <param name="LineHeight">In units of the largest letter of the line.</param>
/// <param name="LetterSpacing">Extra space between two letters.</param>
/// <param name="Rich">Whether tags are obeyed (see <see cref="Markup"/>) or shown as they are.</param>
public readonly record struct TextStyle(
    float Size, bool Bold = false, bool Italic = false, float LineHeight = 1.35f, float LetterSpacing = 0, bool Rich = false);

/// <summary>One letter, or one inline picture, with the look its tags gave it.</summary>
public record struct Letter(int Code, float Size, bool Bold, bool Italic)
{
    /// <summary>Null where the text's own colour applies.</summary>
    public Color? Color;

    /// <summary>The target of the link this letter belongs to.</summary>
    public string? Link;

    /// <summary>The path of the picture that stands here in place of a letter.</summary>
    public string? Picture;

    /// <summary>Where it begins in the text, tags included.</summary>
    public int Index;

    public float Width;

    /// <summary>From the start of its line.</summary>
    public float X;
}

/// <summary>The letters from <paramref name="First"/> up to, but not including, <paramref name="End"/>.</summary>
/// <param name="Top">How far below the top of the text the line begins; the baseline is counted the same way.</param>
public readonly record struct TextLine(int First, int End, float Width, float Top, float Height, float Baseline);
