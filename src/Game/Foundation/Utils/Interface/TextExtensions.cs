using Engine.Interface;
using Engine.Text;

namespace Vesk.Utils;

/// <summary>How wide words would be on one line.</summary>
public static class TextExtensions
{
    static readonly TextLayout ruler = new();

    /// <summary>These words, or the label's own. Tags count for what they do, if the label heeds them.</summary>
    public static float CalcWidth(this Label label, string? content = null) =>
        ruler.Set(content ?? label.Text, label.Style).Size.X;

    /// <summary>Tags count as the letters they are written with.</summary>
    public static float CalcFontWidth(TextStyle style, string content) => ruler.Set(content, style with { Rich = false }).Size.X;
}
