using System.Collections;
using System.Reflection;

namespace Vesk.Utils;

/// <summary>Any object as one compact line for people to read: like JSON, without quotes or escapes.</summary>
static class LoggerJson
{
    /// <summary>Objects that lead back to themselves end here.</summary>
    const int MaxDepth = 4;

    public static string ToJson(object? value) => "解析=" + Dump(value, MaxDepth);

    static string Dump(object? value, int depth) => value switch
    {
        null => "null",
        bool flag => flag ? "true" : "false",
        DateTime time => $"{time:yyyy-MM-dd HH:mm:ss}",
        IConvertible or Guid => $"{value}",
        byte[] bytes => Convert.ToBase64String(bytes),
        _ when depth == 0 => value.GetType().Name,
        IDictionary map => List(map.Keys, key => $"{{k:{Dump(key, depth - 1)},v:{Dump(map[key], depth - 1)}}}"),
        IEnumerable items => List(items, item => Dump(item, depth - 1)),
        _ => $"{{{value.GetType().Name}:{string.Join(',', Properties(value, depth - 1))}}}",
    };

    static string List(IEnumerable items, Func<object, string> dump) =>
        $"[{string.Join(',', items.Cast<object>().Select(dump))}]";

    static IEnumerable<string> Properties(object value, int depth) =>
        from property in value.GetType().GetProperties(BindingFlags.Public | BindingFlags.Instance)
        where property.CanRead && property.GetIndexParameters().Length == 0 && !property.PropertyType.IsByRefLike
        select $"{property.Name}:{Dump(property.GetValue(value), depth)}";
}
