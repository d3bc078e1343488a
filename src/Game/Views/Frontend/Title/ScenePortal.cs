using Engine.Graphics;
using Engine.Interface;
using Engine.Scene;
using Engine.Time;

namespace Thornveil;

/// <summary>The landscape behind the title. Its layers drift to the left, the near ones faster.</summary>
public sealed class ScenePortal : ViewBase
{
    const float UsualLoopWidth = 2200;

    /// <summary>Canvas units a second, from far to near; further layers go like the last.</summary>
    static readonly float[] MountainLayerSpeeds = [-2, -4, -7, -10], CloudFarSpeeds = [-10];

    readonly List<(LayoutBox Root, float LoopWidth, float Speed)> parallaxLayers = [];

    protected override void OnInitDone()
    {
        Collect("Image/MountainLayerRoot", MountainLayerSpeeds);
        Collect("Image/CloudFarRoot", CloudFarSpeeds);
    }

    protected override void OnAppearDone()
    {
        Screen.IsCovered = true;
        Defer(() => Screen.IsCovered = false);
    }

    protected override void OnUpdate()
    {
        foreach (var (root, loopWidth, speed) in parallaxLayers)
        {
            var place = root.AnchoredPosition;
            root.AnchoredPosition = new((place.X + speed * Clock.Delta) % loopWidth, place.Y);
        }
    }

    void Collect(string path, float[] speeds)
    {
        foreach (var (index, layer) in Find(path).Children.Index())
        {
            if (!layer.Active) continue;
            float speed = speeds[Math.Min(index, speeds.Length - 1)];
            parallaxLayers.Add((layer.Box(), LoopWidthOf(layer), speed));
        }
    }

    /// <summary>A layer repeats its picture; where the second begins, it looks as it did at the start.</summary>
    static float LoopWidthOf(SceneObject layer)
    {
        float second = layer.Find("Tile_1")?.Box().AnchoredPosition.X ?? 0;
        if (second > 1) return second;
        float half = layer.Box().SizeDelta.X / 2;
        return half > 1 ? half : UsualLoopWidth;
    }
}
