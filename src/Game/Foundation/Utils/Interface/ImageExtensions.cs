using Engine.Graphics;
using Engine.Interface;
using Engine.Resources;
using Engine.Scene;

namespace Vesk.Utils;

/// <summary>Pictures by their address. Where a resource or a bundle has none, the image keeps the one it has.</summary>
public static class ImageExtensions
{
    /// <param name="resPath">Of a picture, or of a template that shows one.</param>
    public static void SetSpriteWithRes(this Image image, string resPath) =>
        image.Sprite = Assets.Find<Sprite>(resPath) ?? Assets.Find<SceneObject>(resPath)?.Get<SpriteRenderer>()?.Sprite
            ?? image.Sprite;

    public static void SetSpriteWithAB(this Image image, string abName, string assetName) =>
        image.Sprite = ABFacade.Instance.LoadAsset<Sprite>(abName, assetName) ?? image.Sprite;

    /// <summary>False for an address that is not "bundle|asset".</summary>
    public static bool SetSpriteWithABUrl(this Image image, string abUrl)
    {
        if (!ABFacade.ABUrlToName(abUrl, out var abName, out var assetName) || assetName == "") return false;
        image.SetSpriteWithAB(abName, assetName);
        return true;
    }

    /// <summary>A name that the atlas lacks empties the image, so that a reused slot never shows its last item.</summary>
    public static void SetSpriteWithAtlas(this Image image, string atlasName, string spriteName) =>
        image.Sprite = AtlasFacade.Instance.GetSprite(atlasName, spriteName);

    public static void SetSpriteWithAtlas(this SpriteRenderer renderer, string atlasName, string spriteName) =>
        renderer.Sprite = AtlasFacade.Instance.GetSprite(atlasName, spriteName);

    /// <param name="address">A resource path, or "bundle|asset".</param>
    public static void SetTexture(this TextureImage image, string address) =>
        image.Texture = ResFacade.LoadByAddress<Texture>(address) ?? image.Texture;
}
