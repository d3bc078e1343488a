using Engine.Graphics;

namespace Thornveil;

/// <summary>Draws nothing itself: while it is off, its layer is left out of the scene.</summary>
sealed class LayerSwitch(string name, int layer) : RenderPass(name)
{
    public int HiddenLayers => Active ? 0 : RenderLayers.MaskOf(layer);

    public override void Draw(Camera camera, Batch batch) { }
}

/// <summary>All that light falls on, as it is drawn.</summary>
sealed class MatterPass(string name, params LayerSwitch[] switches) : RenderPass(name)
{
    public override void Draw(Camera camera, Batch batch)
    {
        int layers = camera.CullingMask & RenderLayers.Visible;
        foreach (var layer in switches) layers &= ~layer.HiddenLayers;
        DrawList.Draw(batch, DrawStage.Matter, layers);
    }
}

/// <summary>Matter × light. The scene keeps its alpha, so the sky shows through windows and water, unlit by the world.</summary>
sealed class LitScenePass(MatterPass matter, SkyLightPass sky, SceneLightPass lamps, OwnLightPass units) : RenderPass("LitScene")
{
    readonly Material lighting = new("light/lit-scene");
    RenderTarget? scene;

    public override void Draw(Camera camera, Batch batch)
    {
        if (!DrawList.Any(DrawStage.Matter, camera.CullingMask)) return;
        if (SkyLightPass.Daylight is null || sky.Map is null)
        {
            matter.Draw(camera, batch);
            return;
        }

        batch.Begin(RenderTarget.Fit(ref scene, (int)camera.PixelSize.X, (int)camera.PixelSize.Y), camera.DrawnView,
            Color.Clear);
        matter.Draw(camera, batch);

        batch.Begin(camera.Target, camera.DrawnView);
        lighting.Values.Set("skyMap", sky.Map).Set("skyArea",
            new Vector4(sky.Area.Left, sky.Area.Top, sky.Area.Width, -sky.Area.Height));
        lighting.Values.Set("lampMap", lamps.Map).Set("unitMap", units.Map);
        batch.Cover(lighting, scene);
    }

    public override void Dispose() => scene?.Dispose();
}

sealed class GlowPass() : RenderPass("Glow")
{
    public override void Draw(Camera camera, Batch batch) =>
        DrawList.Draw(batch, DrawStage.Glow, camera.CullingMask & RenderLayers.Visible);
}
