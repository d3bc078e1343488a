using Engine.Scene;

namespace Engine.Interface;

// What nodes show.
sealed partial class SkinBuilder
{
    const string WordsColor = "brown", RimColor = "ink";

    void AddImage(SceneObject node, SkinNode skin)
    {
        var image = node.Add(new Image
        {
            Sprite = skin["sprite"] is { } name ? Pictures.Named(name) : null,
            IsPlain = skin.Has("color"),
            PreserveAspect = skin.Switch("fit"),
            FillAmount = skin.Number("fill", otherwise: 1),
            FillFrom = skin.Choice<FillFrom>("from"),
        });
        Tint(image, skin, "white");
    }

    void AddLabel(SceneObject node, SkinNode skin)
    {
        var label = node.Add<Label>();
        label.Text = skin["text"]?.Replace("\\n", "\n");
        if (skin.Words("font") is [var size, .. var cut])
        {
            label.FontSize = skin.ParseNumber(size);
            label.Bold = cut.Contains("bold");
            label.Italic = cut.Contains("italic");
        }
        label.Alignment = Align(skin, Alignment.Left);
        label.Wrap = skin.Switch("wrap", otherwise: true);
        label.Cut = skin.Switch("cut");
        label.Rich = skin.Switch("rich");
        label.LineHeight = skin.Number("lines", label.LineHeight);
        label.LetterSpacing = skin.Number("spacing");
        Tint(label, skin, WordsColor);

        if (skin.Words("outline") is [var width, .. var rim])
            label.Outline = new(skin.ParseNumber(width), ColorOf(skin, rim, RimColor));
        if (skin.Words("shadow") is [var drop, .. var shade])
            label.Shadow = new(new Vector2(1, -1) * skin.ParseNumber(drop), ColorOf(skin, shade, RimColor));
        if (skin.Words("gradient") is [var top, .. var bottom])
            label.Gradient = new(ColorOf(skin, [top], "white"), ColorOf(skin, bottom, "white"));
    }

    void Tint(Graphic graphic, SkinNode skin, string usual)
    {
        graphic.Color = ColorOf(skin, skin.Words("color"), usual);
        graphic.Grey = skin.Switch("grey");
    }

    Color ColorOf(SkinNode skin, string[] words, string usual)
    {
        string text = words is [] ? usual : string.Join(' ', words);
        return theme.TryColor(text, out var color) ? color : throw skin.Fault($"\"{text}\" is not a colour");
    }
}
