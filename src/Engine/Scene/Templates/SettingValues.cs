using System.Collections;
using System.Globalization;

namespace Engine.Scene;

/// <summary>How the text of an attribute becomes the value of a setting.</summary>
public static class SettingValues
{
    static readonly Dictionary<Type, Func<string, object?>> parsers = new()
    {
        [typeof(string)] = text => text,
        [typeof(bool)] = text => Switch(text),
        [typeof(Vector2)] = text => new Vector2(Numbers(text, 2)),
        [typeof(Vector3)] = text => new Vector3(Numbers(text, 3)),
        [typeof(Vector4)] = text => new Vector4(Numbers(text, 4)),
        [typeof(Color)] = text => Color.Parse(text),
    };

    /// <summary>Adds a further type, such as a picture by its name.</summary>
    public static void AddParser<T>(Func<string, T?> parser) => parsers[typeof(T)] = text => parser(text);

    public static bool Switch(string text) => text switch
    {
        "yes" => true,
        "no" => false,
        _ => throw new FormatException($"\"{text}\" is neither yes nor no"),
    };

    /// <summary>Numbers separated by commas; a single one serves for all.</summary>
    public static float[] Numbers(string text, int count)
    {
        var numbers = Array.ConvertAll(text.Split(','), part => float.Parse(part, CultureInfo.InvariantCulture));
        if (numbers.Length == count) return numbers;
        if (numbers is [var single]) return [.. Enumerable.Repeat(single, count)];
        throw new FormatException($"\"{text}\" should be {count} numbers");
    }

    /// <param name="node">Objects and behaviours are written as paths below this one.</param>
    internal static object? Read(string text, Type type, SceneObject node)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (parsers.TryGetValue(type, out var parser)) return parser(text);
        if (type.IsEnum) return Enum.Parse(type, text, ignoreCase: true);
        if (type.IsPrimitive) return Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
        if (type.IsSubclassOf(typeof(SceneThing))) return ReadReference(text, type, node);
        if (typeof(IList).IsAssignableFrom(type)) return ReadList(text, type, node);
        throw new FormatException($"a {type.Name} cannot be written as text");
    }

    static SceneThing ReadReference(string path, Type type, SceneObject node)
    {
        var target = (path == "." ? node : node.Find(path))
            ?? throw new FormatException($"there is no node \"{path}\" below {node.Name}");
        return type == typeof(SceneObject) ? target
            : target.Behaviours.FirstOrDefault(type.IsInstanceOfType)
                ?? throw new FormatException($"\"{path}\" has no {type.Name}");
    }

    /// <summary>Entries are separated by blanks; "step-0..3" is four of them.</summary>
    static object ReadList(string text, Type type, SceneObject node)
    {
        var entryType = type.GetElementType() ?? type.GenericTypeArguments[0];
        string[] words = [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).SelectMany(SpellOut)];
        var entries = Array.CreateInstance(entryType, words.Length);
        for (int i = 0; i < words.Length; i++) entries.SetValue(Read(words[i], entryType, node), i);
        return type.IsArray ? entries : Activator.CreateInstance(type, [entries])!;
    }

    static IEnumerable<string> SpellOut(string word)
    {
        if (word.Split("..") is not [var start, var end] || !int.TryParse(end, out int last)) return [word];
        string stem = start.TrimEnd("0123456789".ToCharArray());
        int first = int.Parse(start[stem.Length..]);
        return Enumerable.Range(first, last - first + 1).Select(number => stem + number);
    }
}
