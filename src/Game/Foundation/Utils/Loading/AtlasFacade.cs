using Engine.Graphics;
using Engine.Resources;

namespace Vesk.Utils;

/// <summary>A folder of pictures. Each moves into the shared texture when it is first drawn.</summary>
public sealed class SpriteAtlas(string path)
{
    readonly TextCache<string> paths = new(spriteName => $"{path}/{spriteName}");

    public Sprite? GetSprite(string spriteName) => Assets.Load<Sprite>(paths[spriteName]);

    /// <summary>Finds an atlas wherever a resource path leads to a folder.</summary>
    internal static SpriteAtlas? At(string path) => Directory.Exists(ContentFolder.PathOf(path)) ? new(path) : null;
}

/// <summary>Pictures by the names of their atlas and sprite.</summary>
public sealed class AtlasFacade : MonoSingle<AtlasFacade>
{
    readonly Dictionary<string, SpriteAtlas> map = [];

    public SpriteAtlas? GetAtlas(string atlasName) => map.GetValueOrDefault(atlasName);

    /// <summary>Null unless the atlas was loaded and cached.</summary>
    public Sprite? GetSprite(string atlasName, string spriteName) => GetAtlas(atlasName)?.GetSprite(spriteName);

    /// <summary>Null forgets the name.</summary>
    public void SetAtlas(string atlasName, SpriteAtlas? atlas)
    {
        if (atlas is null) map.Remove(atlasName);
        else map[atlasName] = atlas;
    }

    public SpriteAtlas? LoadAtlasWithRes(string path, string atlasName, bool cacheAtlas = true) =>
        GetAtlas(atlasName) ?? Keep(atlasName, ResFacade.Load<SpriteAtlas>(path), cacheAtlas);

    public SpriteAtlas? LoadAtlasWithResByAtlasName(string atlasName, bool cacheAtlas = true) =>
        LoadAtlasWithRes(atlasName, atlasName, cacheAtlas);

    public SpriteAtlas? LoadAtlasWithAB(string abName, string assetName, string atlasName, bool cacheAtlas = true) =>
        GetAtlas(atlasName) ?? Keep(atlasName, ABFacade.Instance.LoadAsset<SpriteAtlas>(abName, assetName), cacheAtlas);

    /// <summary>For a cached atlas the callback comes inside this call.</summary>
    public void LoadAtlasWithABAsync(
        string abName, string assetName, string atlasName, bool cacheAtlas, Action<SpriteAtlas?, string, string> callback)
    {
        if (GetAtlas(atlasName) is { } known) callback(known, abName, atlasName);
        else ABFacade.Instance.LoadAssetAsync<SpriteAtlas>(
            abName, assetName, (atlas, _, _) => callback(Keep(atlasName, atlas, cacheAtlas), abName, assetName));
    }

    protected override void OnCreate() => Assets.Provide("", SpriteAtlas.At);

    SpriteAtlas? Keep(string atlasName, SpriteAtlas? atlas, bool cacheAtlas)
    {
        if (cacheAtlas) SetAtlas(atlasName, atlas);
        return atlas;
    }
}
