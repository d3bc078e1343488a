using System.Collections;
using System.Diagnostics.CodeAnalysis;

namespace Vesk.Utils;

/// <summary>
/// Assets addressed as "bundle|asset". The game ships everything as resources and has no bundle folder, so content
/// that names a bundle gets the same answer from every load: the notice that it is missing, and nothing.
/// </summary>
public sealed class ABFacade : MonoSingle<ABFacade>
{
    /// <summary>Posted with the file name of the bundle.</summary>
    public const string NOTI_AB_MISSING = "noti_ab_missing";

    public const char ABURLSeparator = '|';
    public const string abExt = ".bundle";

    /// <summary>The answers that wait for each bundle, in the order they were asked for.</summary>
    readonly Dictionary<string, List<Action>> requestMap = [];

    public static string GetABRealName(string abName) =>
        abName.ToLowerInvariant() + (abName.EndsWith(abExt, StringComparison.OrdinalIgnoreCase) ? "" : abExt);

    public static bool ConformABUrl(string path)
    {
        int at = path.IndexOf(ABURLSeparator);
        return at > 0 && at < path.Length - 1;
    }

    public static string NameToABUrl(string abName, string assetName) => $"{abName}{ABURLSeparator}{assetName}";

    public static bool ABUrlToName(
        string abUrl, [NotNullWhen(true)] out string? abName, [NotNullWhen(true)] out string? assetName)
    {
        (abName, assetName) = abUrl.Split(ABURLSeparator) is [var bundle, var asset] ? (bundle, asset) : (null, null);
        if (abName is not null && assetName is not null) return true;
        Logger.LogError($"ABUrl转Name失败 abUrl = {abUrl}");
        return false;
    }

    public T? LoadAsset<T>(string abName, string assetName) where T : class
    {
        string abRName = GetABRealName(abName);
        Missing(abRName, $"同步加载AssetBundle错误,abRealName={abRName} path={abRName}");
        return null;
    }

    /// <summary>Calls back in a later frame with the asset and the two names. Requests for one bundle share one load.</summary>
    public void LoadAssetAsync<T>(string abName, string assetName, Action<T?, string, string> callback) where T : class
    {
        string abRName = GetABRealName(abName);
        if (requestMap.TryAdd(abRName, [])) StartRoutine(Load(abRName));
        requestMap[abRName].Add(() => callback(null, abName, assetName));
    }

    IEnumerator Load(string abRName)
    {
        yield return null;
        Missing(abRName, $"异步加载AssetBundle错误,abRealName={abRName} url={abRName}");
        if (requestMap.Remove(abRName, out var answers)) answers.ForEach(answer => answer());
    }

    static void Missing(string abRName, string error)
    {
        Facade.Instance.PostNotification(NOTI_AB_MISSING, abRName);
        Logger.LogError(error);
    }
}
