using System.Globalization;
using System.Xml.Linq;

namespace Engine.Interface;

/// <summary>One node or component of a skin, with parts and styles already worked in.</summary>
/// <param name="source">The element it was written in, for error messages.</param>
public sealed class SkinNode(string kind, XElement source)
{
    public string Kind => kind;
    public XElement Source => source;
    public string Name => this["name"] ?? kind;
    public Dictionary<string, string> Attributes { get; private init; } = [];
    public List<SkinNode> Components { get; private init; } = [];
    public List<SkinNode> Children { get; private init; } = [];

    /// <summary>Null for an attribute that is missing or empty.</summary>
    public string? this[string key] => Attributes.GetValueOrDefault(key) is { Length: > 0 } value ? value : null;

    /// <summary>An element's attributes as they stand, without what is inside it.</summary>
    public static SkinNode From(XElement element) =>
        new(element.Name.LocalName, element)
        { Attributes = element.Attributes().ToDictionary(a => a.Name.LocalName, a => a.Value) };

    public XElement ToElement() => new(kind, Attributes.Select(pair => new XAttribute(pair.Key, pair.Value)));

    public bool Has(string key) => this[key] is not null;

    public bool Switch(string key, bool otherwise = false) => this[key] is { } value ? value != "no" : otherwise;

    public string[] Words(string key) => this[key]?.Split(' ', StringSplitOptions.RemoveEmptyEntries) ?? [];

    public float Number(string key, float otherwise = 0) => this[key] is { } value ? ParseNumber(value) : otherwise;

    /// <summary>The first of the enumeration unless given.</summary>
    public T Choice<T>(string key) where T : struct, Enum
    {
        if (this[key] is not { } word) return default;
        return Enum.TryParse(word, ignoreCase: true, out T choice) ? choice : throw Fault($"{key} cannot be \"{word}\"");
    }

    /// <summary>"*" gives NaN.</summary>
    public Vector2 Pair(string key, float otherwise = 0) => Numbers(key) switch
    {
        [] => new(otherwise),
        [var both] => new(both),
        [var x, var y] => new(x, y),
        _ => throw Fault($"{key}=\"{this[key]}\" needs one or two numbers"),
    };

    public Sides Sides(string key) => Numbers(key) switch
    {
        [] => default,
        [var all] => new(all, all, all, all),
        [var x, var y] => new(x, y, x, y),
        [var left, var top, var right, var bottom] => new(left, top, right, bottom),
        _ => throw Fault($"{key}=\"{this[key]}\" needs one, two or four numbers"),
    };

    public float ParseNumber(string text)
    {
        if (text == "*") return float.NaN;
        if (float.TryParse(text, CultureInfo.InvariantCulture, out float number)) return number;
        throw Fault($"\"{text}\" is not a number");
    }

    public SkinNode Copy() => new(kind, source)
    {
        Attributes = new(Attributes),
        Components = [.. Components],
        Children = [.. Children.Select(child => child.Copy())],
    };

    public ContentException Fault(string problem) => new(source, $"<{kind}>: {problem}.");

    float[] Numbers(string key) =>
        [.. (this[key] ?? "").Split([',', ' '], StringSplitOptions.RemoveEmptyEntries).Select(ParseNumber)];
}
