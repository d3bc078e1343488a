using Engine.Interface;
using Engine.Scene;

namespace Vesk.Framework;

/// <summary>The eleven layers under the canvas; a higher one is drawn over a lower one.</summary>
public sealed class ViewLayers
{
    public const int
        LayerScene = 0, LayerPanel0 = 1, LayerPanel1 = 2, LayerPlayer = 3, LayerPanelPlayer = 4, LayerAlert = 5,
        LayerGuide = 6, LayerTips = 7, LayerNotice = 8, LayerBusyness = 9, LayerTop = 10, LAYER_COUNT = 11;

    const float FarthestZ = 19999, SceneSpace = 7000, LAYER_SPACE = 500;

    readonly ViewLayer[] layers = new ViewLayer[LAYER_COUNT];

    internal ViewLayers(SceneObject root)
    {
        float z = FarthestZ;
        for (int index = 0; index < LAYER_COUNT; index++)
        {
            var node = new SceneObject($"{index}", root) { Layer = root.Layer, LocalPosition = new(0, 0, z) };
            node.Rect().Stretch();
            layers[index] = node.Add(new ViewLayer(index));
            z -= index == LayerScene ? SceneSpace : LAYER_SPACE;
        }
    }

    /// <exception cref="IndexOutOfRangeException">There is no such layer.</exception>
    public ViewLayer GetLayer(int layerIndex) => layers[layerIndex];

    public static ViewLayer? GetLayerByChild(SceneObject target) => target.GetInParents<ViewLayer>();

    public void AddChild(SceneObject target, int layerIndex) => GetLayer(layerIndex).AddChild(target);

    internal void Dispose()
    {
        foreach (var layer in layers) layer.Object.DestroyNow();
    }
}

/// <summary>
/// Stacks its children in the order they came: each nearer, and with a higher sorting order, than the one before.
/// </summary>
public sealed class ViewLayer : Behaviour
{
    const float DEFAULT_SPACE_Z = 10, OutOfSightX = -10000;
    const int DEFAULT_SPACE_SORTING_ORDER = 10;

    internal ViewLayer(int index) => this.index = index;

    public int index { get; }

    /// <summary>The layer of the canvas's order; 0 is left for what stands outside all views.</summary>
    public int sortingLayer => index + 1;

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
            Log.Error("SwapChild只能用于layer子对象之间的深度交换");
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
        var (z, order) = (0f, 0);
        foreach (var node in Object.Children)
        {
            if (node.Get<ViewLayerChild>() is not { } child) continue;
            node.LocalPosition = node.LocalPosition with { Z = z };
            child.SetSorting(sortingLayer, order);
            (z, order) = (z - child.zSpace, order + child.sortingOrderSpace);
        }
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

    internal void SetSorting(int layer, int order)
    {
        if (Rank == (layer, order)) return;
        var onCanvas = Object.GetOrAdd<CanvasOrder>();
        (onCanvas.Layer, onCanvas.Order) = Rank = (layer, order);
        onSortingChanged?.Invoke();
    }
}
