using Engine.Scene;

namespace Engine.Interface;

// Where nodes stand.
sealed partial class SkinBuilder
{
    static void Place(LayoutBox box, SkinNode skin, SkinNode? parent)
    {
        var (min, max, pivot) = Anchors(skin);
        Vector2 position = skin.Pair("pos"), size = skin.Pair("size", LayoutBox.FitContent);
        box.Grow = skin.Number("grow");
        box.IgnoresLayout = skin.Switch("free");

        bool isArranged = parent is not null && LayoutOf(parent) is not null && !box.IgnoresLayout;
        var inset = skin.Sides("inset");
        for (int axis = 0; axis < 2; axis++)
        {
            if (isArranged || min[axis] == max[axis]) continue;
            if (skin.Has("inset")) size[axis] = -inset.Sum[axis];
            else if (size[axis] is not < 0) size[axis] = 0;         // also FitContent, which is not a number
            position[axis] += inset.LowerLeft[axis] * (1 - pivot[axis]) - inset.UpperRight[axis] * pivot[axis];
        }

        if (parent?.Has("page") == true)
        {
            Vector2 page = parent.Pair("page"), span = (max - min) * page;
            position += min * page + span * pivot - page / 2;
            size += span;
            min = max = new(0.5f);
        }
        box.AnchorMin = min;
        box.AnchorMax = max;
        box.Pivot = pivot;
        box.AnchoredPosition = position;
        box.PreferredSize = size;
    }

    static (Vector2 Min, Vector2 Max, Vector2 Pivot) Anchors(SkinNode skin)
    {
        var (across, upwards) = skin.Words("at") switch
        {
            [] => ("center", "middle"),
            ["fill"] => ("fill", "fill"),
            [("top" or "bottom") and var edge] => ("center", edge),
            [var side] => (side, "middle"),
            [var side, var edge] => (side, edge),
            _ => throw skin.Fault("\"at\" takes one or two words"),
        };
        var (x, y) = (Span(across, "left", "center", "right"), Span(upwards, "bottom", "middle", "top"));
        Vector2 min = new(x.From, y.From), max = new(x.To, y.To);
        var pivot = skin.Has("pivot") ? skin.Pair("pivot") : (min + max) / 2;
        if (!skin.Has("anchor")) return (min, max, pivot);

        var (x0, y0, x1, y1) = skin.Sides("anchor");
        return (new(x0, y0), new(x1, y1), pivot);

        (float From, float To) Span(string word, params string[] places)
        {
            if (word == "fill") return (0, 1);
            int place = Array.IndexOf(places, word);
            return place >= 0 ? (place / 2f, place / 2f) : throw skin.Fault($"\"{word}\" is not a place");
        }
    }

    static string? LayoutOf(SkinNode skin) => skin.Kind is "row" or "column" or "grid" ? skin.Kind : skin["layout"];

    static void AddLayout(SceneObject node, SkinNode skin, string kind)
    {
        LayoutGroup group = kind switch
        {
            "row" or "column" => node.Add(new LineLayout { IsColumn = kind == "column" }),
            "grid" => node.Add(new GridLayout
            {
                Cell = skin.Pair("cell"),
                Columns = (int)skin.Number("columns"),
                Rows = (int)skin.Number("rows"),
                FillsColumnsFirst = skin["order"] == "down",
            }),
            _ => throw skin.Fault($"\"{kind}\" is not a layout"),
        };
        group.Padding = skin.Sides("pad");
        group.Gap = skin.Pair("gap");
        group.Alignment = Align(skin, Alignment.TopLeft);
    }

    /// <summary>An axis that "align" does not mention stays as it is in <paramref name="usual"/>.</summary>
    static Alignment Align(SkinNode skin, Alignment usual)
    {
        var (row, column) = Math.DivRem((int)usual, 3);
        foreach (string word in skin.Words("align"))
        {
            int x = Array.IndexOf(["left", "center", "right"], word);
            int y = Array.IndexOf(["top", "middle", "bottom"], word);
            if (x >= 0) column = x;
            else if (y >= 0) row = y;
            else throw skin.Fault($"\"{word}\" is not an alignment");
        }
        return (Alignment)(row * 3 + column);
    }
}
