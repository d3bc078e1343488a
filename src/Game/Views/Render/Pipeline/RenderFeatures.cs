using Engine.Graphics;

namespace Thornveil;

/// <summary>Draws one layer by itself into a square texture that is stretched over the view, unless the layer is empty.</summary>
public sealed class RenderObjectToRtFeature(string name, int layer, RenderFeatureTypeEnum id, int baseSize = 512)
    : RenderPass(name)
{
    RenderTarget? texture;

    public int Size => (int)(baseSize * id.TextureFactor());

    public Texture? Texture => texture;

    /// <summary>The box around what was drawn in this frame, in world units; null when there was nothing.</summary>
    public Rect? Extent { get => Active ? field : null; private set; }

    /// <summary>Where given, this one is drawn only in frames in which that one holds something.</summary>
    public RenderObjectToRtFeature? OnlyWith { get; init; }

    public override void Draw(Camera camera, Batch batch)
    {
        Extent = null;
        int layers = camera.CullingMask & RenderLayers.MaskOf(layer);
        if (OnlyWith is { Extent: null } || !DrawList.Any(DrawStage.Matter, layers)) return;

        batch.Begin(RenderTarget.Fit(ref texture, Size, Size), camera.DrawnView, Color.Clear);
        batch.BeginMeasuring();
        DrawList.Draw(batch, DrawStage.Matter, layers);
        Extent = batch.EndMeasuring();
    }

    public override void Dispose() => texture?.Dispose();
}

/// <summary>A copy of the camera's picture so far. It is taken only when a pass asks for it.</summary>
public sealed class CustomGrabScreenRenderFeature(string name, RenderFeatureTypeEnum id, int baseSize = 512) : RenderPass(name)
{
    RenderTarget? copy;

    public Vector2 SizeFor(Vector2 cameraPixels) =>
        id.GetQualityScale() is { } scale ? Vector2.Min(new(Round.HalfToEven(baseSize * scale)), cameraPixels) : cameraPixels;

    public override void Draw(Camera camera, Batch batch) { }

    /// <summary>Leaves the batch on the camera's target.</summary>
    public Texture Take(Camera camera, Batch batch)
    {
        var size = SizeFor(camera.PixelSize);
        var target = RenderTarget.Fit(ref copy, (int)size.X, (int)size.Y);
        batch.Begin(target, camera.DrawnView);
        if (camera.Target is not null) batch.Cover(Material.Copy, camera.Target);
        else if (Device.IsReady) target.CopyScreen();
        batch.Begin(camera.Target, camera.DrawnView);
        return target;
    }

    public override void Dispose() => copy?.Dispose();
}

/// <summary>Draws a material over the camera's picture. Without one it does nothing.</summary>
public sealed class CommonPostRenderFeature(string name) : RenderPass(name)
{
    /// <summary>Tiles by which an effect may reach beyond its mask.</summary>
    const float Spill = 0.25f;

    public Material? Mat { get; set; }

    /// <summary>The shader's "mask". With one, only the pixels around what it holds are touched.</summary>
    public RenderObjectToRtFeature? Mask { get; init; }

    /// <summary>The shader's "cover": what stands in front of the effect. "covered" is 0 while there is none.</summary>
    public RenderObjectToRtFeature? Cover { get; init; }

    /// <summary>The shader's "picture".</summary>
    public CustomGrabScreenRenderFeature? Source { get; init; }

    public override void Draw(Camera camera, Batch batch)
    {
        var area = (Mask is null ? batch.View : Mask.Extent)?.Grow(Spill);
        if (Mat is null || Source is { Active: false } || area?.Overlaps(batch.View) != true) return;

        var picture = Source?.Take(camera, batch);
        if (Mask?.Texture is { } mask) Mat.Values.Set("mask", mask);
        if (Cover?.Texture is { } cover) Mat.Values.Set("cover", cover);
        if (Cover is not null) Mat.Values.Set("covered", Cover.Extent is null ? 0f : 1f);
        batch.PushClip(area.Value);
        batch.Cover(Mat, picture);
        batch.PopClip();
    }
}
