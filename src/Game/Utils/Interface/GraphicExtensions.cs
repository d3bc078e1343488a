using Engine.Graphics;
using Engine.Interface;
using Engine.Scene;
using Engine.Text;

namespace Vesk.Utils;

/// <summary>Greying and flashing, pictures by their address, and the width of words.</summary>
public static class GraphicExtensions
{
    static readonly Material ColorFlash = new("interface-flash");
    static readonly TextLayout ruler = new();

    /// <summary>Greys every picture and label at and below the node.</summary>
    public static void ToGray(this SceneObject? node) => SetGrey(node, true);

    public static void BackGray(this SceneObject? node) => SetGrey(node, false);

    public static void ShowColorFlash(this Graphic graphic) => graphic.Material = ColorFlash;

    public static void HideColorFlash(this Graphic graphic)
    {
        if (graphic.Material == ColorFlash) graphic.Material = null;
    }

    /// <summary>Where there is no such picture, the image keeps the one it has.</summary>
    /// <param name="address">A resource path, or "bundle|asset".</param>
    public static void SetSpriteWithRes(this Image image, string address) =>
        image.Sprite = ResFacade.LoadByAddress<Sprite>(address) ?? image.Sprite;

    public static void SetSpriteWithAtlas(this Image image, string atlasName, string spriteName) =>
        image.Sprite = AtlasFacade.Instance.GetSprite(atlasName, spriteName);

    public static void SetSpriteWithAtlas(this SpriteRenderer renderer, string atlasName, string spriteName) =>
        renderer.Sprite = AtlasFacade.Instance.GetSprite(atlasName, spriteName);

    /// <inheritdoc cref="SetSpriteWithRes"/>
    public static void SetTexture(this TextureImage image, string address) =>
        image.Texture = ResFacade.LoadByAddress<Texture>(address) ?? image.Texture;

    /// <summary>How wide these words, or the label's own, would be in its font without wrapping.</summary>
    public static float CalcWidth(this Label label, string? content = null) =>
        ruler.Set(content ?? label.Text, label.Style).Size.X;

    static void SetGrey(SceneObject? node, bool grey)
    {
        foreach (var graphic in node?.AllInChildren<Graphic>() ?? []) graphic.Grey = grey;
    }
}
