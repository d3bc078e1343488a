using Engine.Graphics;
using Engine.Interface;
using Engine.Scene;

namespace Vesk.Framework;

/// <summary>Draws a part of a view <see cref="order"/> steps above the view itself, wherever that goes in its layer.</summary>
public sealed class Sorting : Behaviour
{
    public int order = 1;

    /// <summary>The part is made of interface nodes; otherwise of renderers.</summary>
    public bool isUI;

    ViewLayerChild? followed;
    CanvasOrder? added;

    public void SetOrder(int offset)
    {
        order = offset;
        UpdateSorting();
    }

    public void UpdateSorting()
    {
        Follow(Object.GetInParents<ViewLayerChild>());
        if (followed is not null) Apply(followed.Rank.Layer, followed.Rank.Order + order);
        else if (ViewLayers.GetLayerByChild(Object) is { } layer) Apply(layer.sortingLayer, 0);
    }

    protected override void OnEnable()
    {
        Count(+1);
        UpdateSorting();
    }

    protected override void OnDisable() => Count(-1);

    protected override void OnDestroy()
    {
        Follow(null);
        added?.Destroy();
    }

    static void Count(int change)
    {
        if (Facade.HasInstance) Facade.Instance.ViewCore.sortingCanvasCount += change;
    }

    void Follow(ViewLayerChild? child)
    {
        followed?.onSortingChanged -= UpdateSorting;
        followed = child;
        followed?.onSortingChanged += UpdateSorting;
    }

    void Apply(int layer, int sortingOrder)
    {
        if (isUI)
        {
            var onCanvas = Object.Get<CanvasOrder>() ?? (added = Object.Add<CanvasOrder>());
            onCanvas.Layer = layer;
            onCanvas.Order = sortingOrder;
        }
        else
            foreach (var renderer in Object.AllInChildren<Renderer>()) renderer.SortingOrder = sortingOrder;
    }
}
