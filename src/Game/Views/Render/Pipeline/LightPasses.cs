using Engine.Graphics;

namespace Thornveil;

/// <summary>
/// How much of the sky's light reaches each place. The map lies still in the world and is kept until its rays change.
/// </summary>
sealed class SkyLightPass() : RenderPass("SkyLight")
{
    const int BaseTexelsPerTile = 4;

    static readonly Material Fan = new("light/sky", Blend.Max), Open = new("copy", Blend.Replace);
    static readonly Material Soften = new("light/soften", Blend.Replace);

    RenderTarget? rough, map;
    (int Revision, float TexelsPerTile) drawn;

    /// <summary>Null while no world is shown.</summary>
    public static WallLightRenderSystem? Daylight =>
        World.Default?.FindSystem<WallLightRenderSystem>() is { Window.IsEmpty: false } system
            && TileManager.Current is { IsGridReady: true } ? system : null;

    public Texture? Map => map;

    /// <summary>What the map covers, in world units.</summary>
    public Rect Area { get; private set; }

    public override void Draw(Camera camera, Batch batch)
    {
        float texelsPerTile = BaseTexelsPerTile * RenderFeatureTypeEnum.SkyLight.TextureFactor();
        if (Daylight is not { } daylight || drawn == (daylight.Revision, texelsPerTile)) return;
        drawn = (daylight.Revision, texelsPerTile);
        Area = daylight.Window.Area;
        var (width, height) = ((int)(Area.Width * texelsPerTile), (int)(Area.Height * texelsPerTile));

        batch.Begin(RenderTarget.Fit(ref rough, width, height, TextureFormat.OneByte), Area, Color.Clear);
        batch.Use(Fan);
        batch.Draw(daylight.Fans);
        batch.Use(Open);
        batch.Draw(daylight.Bright, Texture.White);

        batch.Begin(RenderTarget.Fit(ref map, width, height, TextureFormat.OneByte), Area);
        batch.Cover(Soften, rough);
    }

    public override void Dispose()
    {
        rough?.Dispose();
        map?.Dispose();
        drawn = default;
    }
}

/// <summary>
/// The light of lamps, lava and spells over the camera's view, at a small size. It flickers, so it is drawn in every frame.
/// </summary>
sealed class SceneLightPass() : RenderPass("SceneLight")
{
    const int ScenePixelsPerTexel = 12;

    internal static readonly Texture Dark = new PixelTexture(1, 1);
    static readonly Material Shine = new("sprite", Blend.Screen);

    RenderTarget? map;

    public Texture Map => Active && map is not null ? map : Dark;

    public override void Draw(Camera camera, Batch batch)
    {
        var size = camera.PixelSize / ScenePixelsPerTexel * RenderFeatureTypeEnum.SceneLight.TextureFactor();
        batch.Begin(RenderTarget.Fit(ref map, (int)size.X, (int)size.Y), camera.DrawnView, Color.Clear);
        DrawList.Draw(batch, DrawStage.Light, camera.CullingMask, Shine);
    }

    public override void Dispose() => map?.Dispose();
}

/// <summary>
/// The alpha of whoever keeps a little light of his own, at half the size of the picture. What stands in front of him keeps none.
/// </summary>
sealed class OwnLightPass() : RenderPass("OwnLight")
{
    RenderTarget? map;
    bool isEmpty;

    public Texture Map => Active && !isEmpty && map is not null ? map : SceneLightPass.Dark;

    public override void Draw(Camera camera, Batch batch)
    {
        isEmpty = SkyLightPass.Daylight is null || !DrawList.Any(DrawStage.OwnLight, camera.CullingMask & RenderLayers.Visible);
        if (isEmpty) return;
        var size = camera.PixelSize / 2;
        batch.Begin(RenderTarget.Fit(ref map, (int)size.X, (int)size.Y), camera.DrawnView, Color.Clear);
        DrawList.Draw(batch, DrawStage.OwnLight, camera.CullingMask & RenderLayers.Visible);
        batch.Use(Material.Copy);
        batch.Draw(SkyLightPass.Daylight!.Solid, SceneLightPass.Dark);
    }

    public override void Dispose() => map?.Dispose();
}
