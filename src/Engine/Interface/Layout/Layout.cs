using Engine.Scene;

namespace Engine.Interface;

/// <summary>What gives a node a size of its own: words, a picture, arranged children.</summary>
public interface IContent
{
    /// <param name="space">The width it may take; may be infinite.</param>
    Vector2 Measure(float space);
}

/// <summary>Fits nodes to their content and lets groups arrange their children. Only what has changed is visited.</summary>
public static class Layout
{
    /// <summary>The canvas does this before it draws; call it yourself when you need the sizes at once.</summary>
    public static void Update(SceneObject node) => Update(node, isArranged: node.Parent?.Get<LayoutGroup>() is { Enabled: true });

    /// <summary>The size a node asks for: its own numbers where it has any, else its content's.</summary>
    internal static Vector2 Measure(LayoutBox box, float space)
    {
        var own = box.PreferredSize;
        if (own is { X: > 0, Y: > 0 }) return own;
        var content = MeasureContent(box.Object, own.X > 0 ? own.X : space);
        return new(own.X > 0 ? own.X : content.X, own.Y > 0 ? own.Y : content.Y);
    }

    static void Update(SceneObject node, bool isArranged)
    {
        var box = node.Get<LayoutBox>();
        if (box?.LaidOutAt == node.Revision) return;
        if (box is not null && (!isArranged || box.IgnoresLayout)) FitToContent(box);

        var group = node.Get<LayoutGroup>() is { Enabled: true } found ? found : null;
        group?.Arrange();
        for (int i = 0; i < node.Children.Count; i++)
            if (node.Children[i].Active) Update(node.Children[i], isArranged: group is not null);
        box?.LaidOutAt = node.Revision;
    }

    static void FitToContent(LayoutBox box)
    {
        if (float.IsNaN(box.PreferredSize.X))
            box.Resize(box.SizeDelta with { X = MeasureContent(box.Object, float.PositiveInfinity).X });
        if (float.IsNaN(box.PreferredSize.Y))
            box.Resize(box.SizeDelta with { Y = MeasureContent(box.Object, box.Size.X).Y });
    }

    /// <summary>A picture behind children or words takes their size, not the other way round.</summary>
    static Vector2 MeasureContent(SceneObject node, float space) =>
        (node.Get<LayoutGroup>() ?? node.Get<Label>() ?? node.Get<IContent>())?.Measure(space) ?? Vector2.Zero;
}
