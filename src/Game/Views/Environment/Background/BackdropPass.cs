using Engine.Graphics;

namespace Thornveil;

/// <summary>
/// Sky and landscape, only down to the lowest row through which they can be seen: they are many layers of pixels.
/// While two lands fade, the old one is drawn whole, with its sky, and laid over the new; layer by layer they would be ghosts.
/// </summary>
sealed class BackdropPass() : RenderPass("Backdrop")
{
    /// <summary>The rounded edges of the ground let a little more through than its cells.</summary>
    const float Margin = 0.2f;

    RenderTarget? old;

    public override void Draw(Camera camera, Batch batch)
    {
        var view = batch.View;
        float lowest = SkyLightPass.Daylight is { } daylight ? Math.Max(view.Bottom, daylight.Horizon - Margin) : view.Bottom;
        if (lowest >= view.Top) return;
        var open = Rect.FromCorners(new(view.Left, lowest), view.Max);

        DrawWithout(RenderLayers.FadingBackground);
        if (PostEffectManager.Instance is not { BgBlend: < 1 and var blend }) return;

        batch.Begin(RenderTarget.Fit(ref old, (int)camera.PixelSize.X, (int)camera.PixelSize.Y), view, Color.Clear);
        DrawWithout(RenderLayers.Background);
        batch.Begin(camera.Target, view);
        batch.Add(old, new Quad(view, Sprite.Whole, Color.White.WithAlpha(1 - blend)));

        void DrawWithout(int layer)
        {
            batch.PushClip(open);
            DrawList.Draw(batch, DrawStage.Backdrop, camera.CullingMask & ~RenderLayers.MaskOf(layer));
            batch.PopClip();
        }
    }

    public override void Dispose() => old?.Dispose();
}
