using Engine.Scene;

namespace Engine.Interface;

/// <summary>
/// The rectangle of an interface node, tied to its parent's by anchors; y points up. The object's local position is
/// where the pivot stands: setting either that or <see cref="AnchoredPosition"/> changes the other.
/// </summary>
public sealed class LayoutBox : Behaviour
{
    /// <summary>
    /// As a <see cref="PreferredSize"/>: as large as the words, the picture or the children, even when they change.
    /// </summary>
    public const float FitContent = float.NaN;

    static readonly Vector2 Middle = new(0.5f);

    Vector2 anchorMin = Middle, anchorMax = Middle, pivot = Middle, anchoredPosition, sizeDelta, preferredSize;

    /// <summary>What the object's position was last worked out from, and what came of it.</summary>
    (SceneObject? Parent, Vector2 AnchorPoint, Vector2 Position) placed;

    /// <summary>Shares of the parent's rectangle, from its lower left corner.</summary>
    [NotCopied] public Vector2 AnchorMin { get => anchorMin; set => Change(ref anchorMin, value); }
    [NotCopied] public Vector2 AnchorMax { get => anchorMax; set => Change(ref anchorMax, value); }

    /// <summary>The point it is placed, scaled and turned by, as a share of its own size.</summary>
    [NotCopied] public Vector2 Pivot { get => pivot; set => Change(ref pivot, value); }

    /// <summary>The pivot's distance from its place between the anchors.</summary>
    [NotCopied] public Vector2 AnchoredPosition { get => anchoredPosition; set => Change(ref anchoredPosition, value); }

    /// <summary>
    /// How much larger it is than the span between its anchors. An axis that is changed stops fitting its content.
    /// </summary>
    [NotCopied]
    public Vector2 SizeDelta
    {
        get => sizeDelta;
        set => PreferredSize =
            new(value.X == sizeDelta.X ? preferredSize.X : value.X, value.Y == sizeDelta.Y ? preferredSize.Y : value.Y);
    }

    /// <summary>The <see cref="SizeDelta"/> it asks for; a layout group may give it another.</summary>
    [NotCopied]
    public Vector2 PreferredSize
    {
        get => preferredSize;
        set
        {
            if (preferredSize.Equals(value)) return;
            preferredSize = value;
            Object.MarkChanged();
            Resize(new(float.IsNaN(value.X) ? sizeDelta.X : value.X, float.IsNaN(value.Y) ? sizeDelta.Y : value.Y));
        }
    }

    /// <summary>Its share of the space that is left over in a row or column.</summary>
    public float Grow { get; set => Change(ref field, value); }

    /// <summary>Keeps its own place although its parent is a layout group.</summary>
    public bool IgnoresLayout { get; set => Change(ref field, value); }

    /// <summary>In its own space: counted from the pivot.</summary>
    public Rect Rect { get; private set; }

    [NotCopied] public Vector2 Size { get => Rect.Size; set => SizeDelta += value - Rect.Size; }

    /// <summary>The lower left corner's distance from the lower left anchor.</summary>
    [NotCopied]
    public Vector2 OffsetMin { get => anchoredPosition - sizeDelta * pivot; set => SetOffsets(value, OffsetMax); }

    /// <summary>The upper right corner's distance from the upper right anchor.</summary>
    [NotCopied]
    public Vector2 OffsetMax { get => OffsetMin + sizeDelta; set => SetOffsets(OffsetMin, value); }

    /// <summary>The object's revision when it was last laid out.</summary>
    internal int LaidOutAt { get; set; } = -1;

    /// <summary>Makes it cover its parent.</summary>
    public LayoutBox Stretch()
    {
        AnchorMin = Vector2.Zero;
        AnchorMax = Vector2.One;
        AnchoredPosition = Vector2.Zero;
        PreferredSize = Vector2.Zero;
        return this;
    }

    /// <summary>The upright rectangle around it, in the space of another object.</summary>
    public Rect BoundsIn(SceneObject other) =>
        Matrix3x2.Invert(other.LocalToWorld, out var toOther) ? Rect.Bounds(Object.LocalToWorld * toOther) : default;

    /// <summary>Null when it is on no canvas.</summary>
    public Vector2? ScreenToLocal(Vector2 screenPoint) =>
        Object.GetInParents<Canvas>() is { } canvas ? Object.ToLocal(canvas.ScreenToWorld(screenPoint)) : null;

    /// <summary>Null when it is on no canvas.</summary>
    public Vector2? LocalToScreen(Vector2 localPoint) => Object.GetInParents<Canvas>()?.WorldToScreen(Object.ToWorld(localPoint));

    public bool ContainsScreenPoint(Vector2 screenPoint) => ScreenToLocal(screenPoint) is { } point && Rect.Contains(point);

    /// <summary>For layouts: changes the size, but not the preferred size.</summary>
    internal void Resize(Vector2 newSizeDelta) => Change(ref sizeDelta, newSizeDelta);

    /// <summary>For layout groups: takes this place, given from the parent's upper left corner.</summary>
    internal void Occupy(Vector2 fromUpperLeft, Vector2 size)
    {
        anchorMin = Vector2.UnitY;
        anchorMax = Vector2.UnitY;
        sizeDelta = size;
        anchoredPosition = new(fromUpperLeft.X + size.X * pivot.X, -fromUpperLeft.Y - size.Y * (1 - pivot.Y));
        Place();
    }

    internal static LayoutBox AddTo(SceneObject node)
    {
        var box = node.Add<LayoutBox>();
        box.anchoredPosition = node.LocalPosition.AsVector2();
        box.Place();
        return box;
    }

    protected internal override void OnMoved()
    {
        var position = Object.LocalPosition.AsVector2();
        if (Object.Parent != placed.Parent) Place();
        else if (position != placed.Position)
        {
            anchoredPosition = position - placed.AnchorPoint;
            placed.Position = position;
        }
    }

    protected internal override void OnCopied(Behaviour original)
    {
        var from = (LayoutBox)original;
        anchorMin = from.anchorMin;
        anchorMax = from.anchorMax;
        pivot = from.pivot;
        anchoredPosition = from.anchoredPosition;
        sizeDelta = from.sizeDelta;
        preferredSize = from.preferredSize;
        Place();
    }

    void SetOffsets(Vector2 min, Vector2 max)
    {
        SizeDelta = max - min;
        AnchoredPosition = min + (max - min) * pivot;
    }

    void Change<T>(ref T current, T value)
    {
        if (EqualityComparer<T>.Default.Equals(current, value)) return;
        current = value;
        Object.MarkChanged();
        Place();
    }

    void Place()
    {
        var parent = Object.Parent?.Get<LayoutBox>()?.Rect ?? default;
        var span = (anchorMax - anchorMin) * parent.Size;
        var anchorPoint = parent.Min + anchorMin * parent.Size + span * pivot;
        placed = (Object.Parent, anchorPoint, anchorPoint + anchoredPosition);
        Object.LocalPosition = new(placed.Position, Object.LocalPosition.Z);

        var rect = new Rect(-pivot * (span + sizeDelta), span + sizeDelta);
        if (rect == Rect) return;
        Rect = rect;
        Object.MarkChanged();
        for (int i = 0; i < Object.Children.Count; i++) Object.Children[i].Get<LayoutBox>()?.Place();
    }
}

public static class LayoutBoxLookup
{
    /// <summary>The node's box; one without gets an empty one in the middle of its parent.</summary>
    public static LayoutBox Box(this SceneObject node) => node.Get<LayoutBox>() ?? LayoutBox.AddTo(node);
}
