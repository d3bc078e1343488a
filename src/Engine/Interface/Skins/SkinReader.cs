using System.Text.RegularExpressions;
using System.Xml.Linq;

namespace Engine.Interface;

/// <summary>Turns the elements of a skin file into a plain tree: parts are expanded, styles filled in, words checked.</summary>
public sealed partial class SkinReader(Theme theme)
{
    static readonly HashSet<string> Kinds = ["skin", "node", "image", "raw", "text", "row", "column", "grid"];

    static readonly HashSet<string> NodeAttributes =
    [
        "name", "active", "layer", "style", "touch", "alpha", "mask", "grey",
        "at", "anchor", "pivot", "pos", "size", "inset", "scale", "turn", "page", "free", "grow",
        "sprite", "color", "fill", "from", "fit",
        "text", "font", "align", "outline", "shadow", "gradient", "lines", "spacing", "wrap", "cut", "rich",
        "layout", "gap", "pad", "cell", "columns", "rows", "order",
    ];

    /// <summary>Inside a part: its arguments, and what its use contains.</summary>
    sealed record Scope(Dictionary<string, string> Arguments, List<SkinNode> Inner);

    [GeneratedRegex(@"\{(\w+)\}")]
    private static partial Regex Parameter();

    public SkinNode Read(XElement skin)
    {
        var root = ReadNode(skin, new([], []));
        if (!root.Has("at") && !root.Has("anchor") && !root.Has("size")) root.Attributes["at"] = "fill";
        return Styled(root);
    }

    SkinNode ReadNode(XElement element, Scope scope)
    {
        var node = Plain(element, scope);
        node.Attributes.Remove("if");
        string words = string.Concat(element.Nodes().OfType<XText>().Select(text => text.Value)).Trim();
        if (words != "") node.Attributes["text"] = Fill(words, scope);

        foreach (var child in element.Elements().Where(child => IsWanted(child, scope)))
        {
            if (char.IsUpper(child.Name.LocalName[0])) node.Components.Add(Plain(child, scope));
            else if (child.Name == "inner") node.Children.AddRange(scope.Inner);
            else node.Children.Add(ReadNode(child, scope));
        }

        if (theme.Part(node.Kind) is { } part) return Unfold(part, node);
        return Kinds.Contains(node.Kind) ? node : throw node.Fault("there is no such part");
    }

    SkinNode Unfold(XElement part, SkinNode use)
    {
        var arguments = new Dictionary<string, string>();
        foreach (var parameter in part.Attributes().Where(attribute => attribute.Name != "name"))
        {
            string key = parameter.Name.LocalName;
            arguments[key] = use.Attributes.Remove(key, out string? given) ? given : parameter.Value;
        }

        var top = ReadNode(part.Elements().Single(), new(arguments, use.Children));
        if (!part.Descendants("inner").Any()) top.Children.AddRange(use.Children);
        top.Components.AddRange(use.Components);
        foreach (var (key, value) in use.Attributes) top.Attributes[key] = value;
        return top;
    }

    SkinNode Styled(SkinNode node)
    {
        foreach (string name in Enumerable.Reverse(node.Words("style")))
            foreach (var (key, value) in theme.Style(name) ?? throw node.Fault($"there is no style \"{name}\""))
                node.Attributes.TryAdd(key, value);

        if (node.Attributes.Keys.FirstOrDefault(key => !NodeAttributes.Contains(key)) is { } unknown)
            throw node.Fault($"there is no attribute \"{unknown}\"");
        foreach (var child in node.Children) Styled(child);
        return node;
    }

    static SkinNode Plain(XElement element, Scope scope)
    {
        var node = new SkinNode(element.Name.LocalName, element);
        foreach (var attribute in element.Attributes()) node.Attributes[attribute.Name.LocalName] = Fill(attribute.Value, scope);
        return node;
    }

    static bool IsWanted(XElement element, Scope scope) =>
        element.Attribute("if") is not { } condition || Fill(condition.Value, scope) is not ("" or "no");

    static string Fill(string text, Scope scope) =>
        Parameter().Replace(text, match => scope.Arguments.GetValueOrDefault(match.Groups[1].Value, match.Value));
}
