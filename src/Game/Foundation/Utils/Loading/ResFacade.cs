using Engine.Resources;
using Engine.Scene;

namespace Vesk.Utils;

/// <summary>The framework's way to resources. <see cref="Assets"/> keeps what was loaded, so there is no cache here.</summary>
public static class ResFacade
{
    /// <summary>Null when there is none, which is logged as an error, once.</summary>
    public static T? Load<T>(string path) where T : class
    {
        Debug.Log($"Load assset frome resource folder,path:{path},cache:False,type:{typeof(T).Name}");
        var found = Assets.Find<T>(path);
        if (found is not null) return found;

        string complaint = $"Resources中找不到资源：{path}";
        if (Log.IsNews(complaint)) Logger.LogError(complaint);
        return null;
    }

    /// <summary>A live copy of a template.</summary>
    public static SceneObject? Instantiate(string path, SceneObject? parent = null) =>
        Load<SceneObject>(path)?.Instantiate(parent);

    /// <summary>For addresses from content, which are either a resource path or "bundle|asset".</summary>
    public static T? LoadByAddress<T>(string address) where T : class
    {
        if (!ABFacade.ConformABUrl(address)) return Load<T>(address);
        return ABFacade.ABUrlToName(address, out var abName, out var assetName)
            ? ABFacade.Instance.LoadAsset<T>(abName, assetName)
            : null;
    }

    public static void ClearCache() => Assets.UnloadUnused();

    public static void UnLoadAsset<T>(string path) where T : class
    {
        Assets.Unload<T>(path);
        Logger.LogWarning($"Asset对象被卸载,Resource' path={path}");
    }
}
