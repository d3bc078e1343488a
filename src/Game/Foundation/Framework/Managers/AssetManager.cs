using Engine.Resources;
using Engine.Scene;

namespace Thornveil;

/// <summary>
/// Resources for as long as a world lasts. The cache itself is that of <see cref="Assets"/>; this remembers which
/// templates the world asked for, and lets them go with it. Pictures stay, because the menus share them.
/// </summary>
public sealed class AssetManager : Manager<AssetManager>, IManager
{
    readonly HashSet<string> templates = [];

    public void Init() => Debug.Log("Init AssetManager");

    /// <summary>Null when there is none; the next request looks again.</summary>
    public T? GetAsset<T>(string path) where T : class
    {
        var asset = Assets.Find<T>(path);
        if (asset is SceneObject) templates.Add(path);
        return asset;
    }

    public void UnloadAsset<T>(string path) where T : class => Assets.Unload<T>(path);

    public void Dispose()
    {
        foreach (string path in templates) UnloadAsset<SceneObject>(path);
        templates.Clear();
        Assets.UnloadUnused();
    }
}
