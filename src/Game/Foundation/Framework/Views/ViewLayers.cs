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
            node.Box().Stretch();
            layers[index] = node.Add(new ViewLayer(index, zSpace: index == LayerScene ? SceneSpace : LAYER_SPACE));
            z -= layers[index].zSpace;
        }
    }

    /// <summary>Whether each view has a place of its own in the canvas's order.</summary>
    internal bool SortsViews
    {
        get => layers[0].SortsViews;
        set => Array.ForEach(layers, layer => layer.SortsViews = value);
    }

    /// <exception cref="IndexOutOfRangeException">There is no such layer.</exception>
    public ViewLayer GetLayer(int layerIndex) => layers[layerIndex];

    public static ViewLayer? GetLayerByChild(SceneObject target) => target.GetInParents<ViewLayer>();

    public void AddChild(SceneObject target, int layerIndex) => GetLayer(layerIndex).AddChild(target);

    public static void SwapChild(SceneObject a, SceneObject b)
    {
        if (GetLayerByChild(a) is not { } layer || GetLayerByChild(b) is not { } other) Log.Error(ViewLayer.OnlyChildrenSwap);
        else if (layer != other) Log.Error($"{ViewLayer.OnlyChildrenSwap},子对象需要在同一layer中");
        else layer.SwapChild(a, b);
    }

    /// <summary>What lies above a view that blurs all else, such as a question, is not blurred with it.</summary>
    internal void KeepSharpAbove(int layerIndex)
    {
        foreach (var layer in layers)
            layer.Object.Layer = layer.index > layerIndex ? Canvas.AboveBlurLayer : Canvas.OrdinaryLayer;
    }

    internal void Dispose()
    {
        foreach (var layer in layers) layer.Object.DestroyNow();
    }
}
