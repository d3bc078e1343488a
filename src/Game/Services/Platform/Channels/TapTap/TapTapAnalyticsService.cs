using System.Collections;
using System.Text.Json.Nodes;

namespace Thornveil.Platform.Channels;

/// <summary>Reports to TapDB. An event with even one property that cannot be sent is dropped whole.</summary>
public sealed class TapTapAnalyticsService : IAnalyticsService
{
    const int LongestUserId = 160, LongestPropertyName = 256;
    const string UserIdPunctuation = "_-+/=.,:";

    bool initialized;
    string? currentUserId;

    public void Init(string? appKey, string channelName)
    {
        if (initialized) return;
        initialized = NativeSdks.Try("[TapDB] 初始化失败：", () => NativeSdks.TapTap.ReportDeviceLogin()).Success;
        if (initialized) Debug.Log($"[TapDB] 初始化完成，channel={channelName}");
    }

    public void SetUserId(string? userId)
    {
        if (!initialized || userId is null || userId == currentUserId || !IsValidUserId(userId)) return;
        if (NativeSdks.Try("[TapDB] 设置账号失败：", () => NativeSdks.TapTap.SetUserId(userId)).Success) currentUserId = userId;
    }

    public void ClearUserId()
    {
        if (initialized && NativeSdks.Try("[TapDB] 清除账号失败：", () => NativeSdks.TapTap.ClearUser()).Success) currentUserId = null;
    }

    public void TrackEvent(string? eventName, IReadOnlyDictionary<string, object?>? properties)
    {
        if (!initialized || string.IsNullOrEmpty(eventName) || BuildPropertiesJson(properties) is not { } json) return;
        NativeSdks.Try($"[TapDB] 事件上报失败 name={eventName} error=", () => NativeSdks.TapTap.LogEvent(eventName, json));
    }

    static bool IsValidUserId(string userId) =>
        userId.Length is > 0 and <= LongestUserId
            && userId.All(sign => char.IsLetterOrDigit(sign) || UserIdPunctuation.Contains(sign));

    /// <summary>
    /// Null when the event must be dropped. TapDB takes flat properties, so a map or list goes as its JSON text.
    /// </summary>
    static string? BuildPropertiesJson(IReadOnlyDictionary<string, object?>? properties)
    {
        var json = new JsonObject();
        try
        {
            foreach (var (name, value) in properties ?? new Dictionary<string, object?>())
            {
                if (name.Length is 0 or > LongestPropertyName || value is null) return Drop("忽略非法事件属性");
                if (!IsConvertible(value)) return Drop($"事件属性包含不支持的值类型，key={name}");
                json[name] = value is IDictionary or IList ? Convert(value)!.ToJsonString() : Convert(value);
            }

            return json.ToJsonString();
        }
        catch (ArgumentException notANumber)
        {
            return Drop($"事件属性序列化失败：{notANumber.Message}");
        }
    }

    static bool IsConvertible(object? value) => value switch
    {
        null or string or bool or char or float or double or decimal => true,
        sbyte or byte or short or ushort or int or uint or long or ulong => true,
        IDictionary map => map.Keys.Cast<object>().All(key => key is string { Length: > 0 } && IsConvertible(map[key])),
        IList list => list.Cast<object?>().All(IsConvertible),
        _ => false,
    };

    static JsonNode? Convert(object? value) => value switch
    {
        null => null,
        string or char => value.ToString(),
        bool flag => flag,
        float number => number,
        double number => number,
        IDictionary map => new JsonObject(map.Keys.Cast<string>().Select(key => KeyValuePair.Create(key, Convert(map[key])))),
        IList list => new JsonArray([.. list.Cast<object?>().Select(Convert)]),
        _ => System.Convert.ToDecimal(value),
    };

    static string? Drop(string reason)
    {
        Debug.LogWarning($"[TapDB] {reason}");
        return null;
    }
}
