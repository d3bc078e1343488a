using Engine.Interface;
using Engine.Scene;

namespace Vesk.Framework;

/// <summary>
/// Stacks its children in the order they came: each nearer, and with a higher sorting order, than the one before.
/// </summary>
public sealed class ViewLayer : Behaviour
{
    internal const string OnlyChildrenSwap = "SwapChild只能用于layer子对象之间的深度交换";

    const float DEFAULT_SPACE_Z = 10, OutOfSightX = -10000;
    const int DEFAULT_SPACE_SORTING_ORDER = 10;

    internal ViewLayer(int index, float zSpace)
    {
        this.index = index;
        this.zSpace = zSpace;
    }

    public int index { get; }

    /// <summary>The depth that its children may take together.</summary>
    public float zSpace { get; }

    /// <summary>The layer of the canvas's order; 0 is left for what stands outside all views.</summary>
    public int sortingLayer => index + 1;

    internal bool SortsViews
    {
        get;
        set
        {
            field = value;
            Restack();
        }
    } = true;

    /// <summary>Puts it on top, whether it is new here or not.</summary>
    public void AddChild(SceneObject target, float zSpace = 0, int sortingOrderSpace = 0)
    {
        var child = target.GetOrAdd<ViewLayerChild>();
        child.zSpace = zSpace == 0 ? DEFAULT_SPACE_Z : zSpace;
        child.sortingOrderSpace = sortingOrderSpace < 1 ? DEFAULT_SPACE_SORTING_ORDER : sortingOrderSpace;
        target.SetParent(Object);
        TopChild(target);
    }

    public bool IsChild(SceneObject target) => target.Parent == Object;

    public bool IsTop(SceneObject target) => IsChild(target) && Object.Children[^1] == target;

    public void TopChild(SceneObject child)
    {
        if (!IsChild(child))
        {
            Log.Error("TopChild只能用于layer子对象");
            return;
        }
        child.SiblingIndex = int.MaxValue;
        Restack();
    }

    public void SwapChild(SceneObject a, SceneObject b)
    {
        if (!IsChild(a) || !IsChild(b))
        {
            Log.Error(OnlyChildrenSwap);
            return;
        }
        (a.SiblingIndex, b.SiblingIndex) = (b.SiblingIndex, a.SiblingIndex);
        Restack();
    }

    /// <summary>Moves it aside; its views stay active.</summary>
    public void SetLayerVisible(bool visible) => Object.SetLocalPosX(visible ? 0 : OutOfSightX);

    public void SetLayerActive(bool active) => Object.Active = active;

    void Restack()
    {
        var z = 0f;
        var order = 0;
        foreach (var node in Object.Children)
        {
            if (node.Get<ViewLayerChild>() is not { } child) continue;
            node.LocalPosition = node.LocalPosition with { Z = z };
            child.SetSorting(sortingLayer, order, SortsViews);
            z -= child.zSpace;
            order += child.sortingOrderSpace;
        }
        if (z < -zSpace)
            Logger.Log("layer中所有child的zSpace之和超出layer的zSpace，如确定如此，需增加layer的zSpace。"
                + $"layer:{index},layer.zSpace:{zSpace},childs.zSpace{z}");
    }
}

/// <summary>The place of a view in its layer.</summary>
public sealed class ViewLayerChild : Behaviour
{
    internal float zSpace;
    internal int sortingOrderSpace;

    public event Action? onSortingChanged;

    /// <summary>What is greater is drawn on top.</summary>
    public (int Layer, int Order) Rank { get; private set; }

    internal void SetSorting(int layer, int order, bool tellsCanvas)
    {
        if (tellsCanvas)
        {
            var onCanvas = Object.GetOrAdd<CanvasOrder>();
            onCanvas.Layer = layer;
            onCanvas.Order = order;
        }
        else Object.Get<CanvasOrder>()?.DestroyNow();

        if (Rank == (layer, order)) return;
        Rank = (layer, order);
        onSortingChanged?.Invoke();
    }
}
