using System.Xml.Linq;
using Engine.Resources;

namespace Engine.Interface;

/// <summary>What all skins share: named colours, styles and parts.</summary>
public sealed class Theme
{
    public const string Folder = "interface/";

    readonly Dictionary<string, string> colors;
    readonly Dictionary<string, XElement> styles, parts;

    public Theme(XElement styleSheet, XElement partList)
    {
        colors = styleSheet.Elements("color").ToDictionary(NameOf, color => (string)color.Attribute("value")!);
        styles = styleSheet.Elements("style").ToDictionary(NameOf);
        parts = partList.Elements("part").ToDictionary(NameOf);
    }

    /// <summary>The one in the content folder.</summary>
    public static Theme Current => field ??= new(Root("styles.xml"), Root("parts.xml"));

    /// <summary>Reads a name or "#RRGGBB", with or without a strength: "ink 60%".</summary>
    public bool TryColor(string text, out Color color)
    {
        string[] words = text.Split(' ');
        if (!Color.TryParse(colors.GetValueOrDefault(words[0], words[0]), out color)) return false;
        if (words is not [_, var strength]) return words.Length == 1;
        if (!int.TryParse(strength.TrimEnd('%'), out int percent)) return false;
        color = color.WithAlpha(percent / 100f);
        return true;
    }

    internal XElement? Part(string name) => parts.GetValueOrDefault(name);

    /// <summary>The attributes of a style, then those of its bases.</summary>
    internal IEnumerable<(string Key, string Value)>? Style(string name)
    {
        if (!styles.TryGetValue(name, out var style)) return null;
        var own = style.Attributes().Where(a => a.Name != "name" && a.Name != "base").Select(a => (a.Name.LocalName, a.Value));
        if (style.Attribute("base") is not { } parent) return own;
        return own.Concat(Style(parent.Value) ?? throw new ContentException(style, $"There is no style \"{parent.Value}\"."));
    }

    static string NameOf(XElement element) =>
        (string?)element.Attribute("name") ?? throw new ContentException(element, $"<{element.Name}> has no name.");

    static XElement Root(string file) => XmlFile.Load(ContentFolder.PathOf(Folder + file)).Root!;
}
