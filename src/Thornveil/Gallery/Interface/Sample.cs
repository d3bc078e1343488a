using System.Xml.Linq;
using Engine.Interface;

namespace Thornveil.Gallery;

/// <summary>
/// Does to a skin what the view's code would: "set" changes attributes, "list" fills a list with copies of its first row.
/// </summary>
static class Sample
{
    public static void Apply(XElement sample, SkinNode skin)
    {
        foreach (var element in sample.Elements())
        {
            var change = SkinNode.From(element);
            change.Attributes.Remove("path", out string? path);
            var found = Find(skin, path ?? "");
            if (found is []) throw change.Fault($"there is no node \"{path}\"");
            if (change.Kind == "list") FillList(skin, found[0], change, element.Value);
            else
                foreach (var node in found)
                    foreach (var (key, value) in change.Attributes) node.Attributes[key] = value;
        }

        // The sample stands in for the components too.
        foreach (var node in Walk(skin)) node.Components.Clear();
    }

    /// <summary>"*" is every child, "#2" the child at index 2.</summary>
    static List<SkinNode> Find(SkinNode node, string path)
    {
        if (path is "" or ".") return [node];
        string[] steps = path.Split('/', 2);
        var next = steps[0] switch
        {
            "*" => node.Children,
            ['#', .. var index] => node.Children.Skip(int.Parse(index)).Take(1),
            var name => node.Children.Where(child => child.Name == name).Take(1),
        };
        return [.. next.SelectMany(child => Find(child, steps.ElementAtOrDefault(1) ?? ""))];
    }

    static IEnumerable<SkinNode> Walk(SkinNode node) => node.Children.SelectMany(Walk).Prepend(node);

    static void FillList(SkinNode skin, SkinNode list, SkinNode change, string lines)
    {
        var template = change["template"] is { } path ? Find(skin, path)[0] : list.Children[0];
        string[] rows = lines.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        var above = Walk(skin).Where(node => Walk(node).Contains(list)).SelectMany(node => node.Components).ToList();
        for (int i = 0; i < change.Number("count", rows.Length); i++)
        {
            var row = template.Copy();
            row.Attributes["active"] = "yes";
            if (!change.Words("fields").Contains("pos"))
                foreach (var component in above) PlaceRow(row, i, component);
            foreach (var (field, value) in change.Words("fields").Zip(rows.ElementAtOrDefault(i)?.Split('|') ?? []))
                Set(row, field, value.Trim());
            list.Children.Add(row);
        }
        template.Attributes["active"] = "no";
    }

    /// <summary>Where the list component would put it.</summary>
    static void PlaceRow(SkinNode row, int index, SkinNode list)
    {
        if (list.Kind == "CraftingItemScrollView") Put(0.5f, new(0, -list.Number("cellSizeY") * (index + 0.5f)));
        if (list.Kind != "ScrollView") return;

        var cell = row.Pair("size");
        var space = list.Number("arrangementSpace");
        var perLine = (int)list.Number("maxPerLine", 1);
        var (line, column) = Math.DivRem(index, perLine);
        float share = (column + 1f) / (perLine + 1);
        float x = cell.X * (column + 0.5f - perLine * share);
        float y = -space - cell.Y / 2 - (cell.Y + space) * line;
        Put(share, new(x, y));

        void Put(float across, Vector2 middle) =>
            (row.Attributes["anchor"], row.Attributes["pivot"], row.Attributes["pos"]) =
                ($"{across},1", "0.5", $"{middle.X},{middle.Y}");
    }

    /// <param name="field">"path.attribute". A value of "-" hides words and pictures, and leaves all else as it is.</param>
    static void Set(SkinNode row, string field, string value)
    {
        int dot = field.LastIndexOf('.');
        string key = field[(dot + 1)..];
        foreach (var node in Find(row, field[..Math.Max(0, dot)]))
        {
            if (value != "-") node.Attributes[key] = value;
            else if (key is "text" or "sprite") node.Attributes["active"] = "no";
        }
    }
}
