using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>
/// Lifts a part of the HUD over a panel that blurs the world. The world runs on behind it, and so must whatever tells of danger.
/// </summary>
public sealed class SharpOverBlur : Behaviour
{
    CanvasOrder place = null!;

    static ViewCore Views => Facade.Instance.ViewCore;

    protected override void OnCreate()
    {
        int layer = Views.Layers.GetLayer(ViewLayers.LayerPlayer).sortingLayer;
        place = Object.Add(new CanvasOrder { Layer = layer, Enabled = false });
    }

    protected override void OnLateUpdate()
    {
        bool isBlurred = Views.UIRootCanvas.Blur > 0;
        place.Enabled = isBlurred;
        Object.Layer = isBlurred ? Canvas.AboveBlurLayer : Canvas.OrdinaryLayer;
    }
}
