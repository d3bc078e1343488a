using Engine.Animation;
using Engine.Graphics;
using Engine.Scene;
using static Thornveil.QualityEnum;

namespace Thornveil;

/// <summary>
/// The switches of the world's picture: the effects over it, its resolution, the quality of each pass, the water's passes.
/// </summary>
public sealed class PostEffectManager : Behaviour, IDistortionSwitch
{
    const float BgFadeTime = 1.2f;

    /// <summary>What makes water and air shimmer. The water itself is not among them, or the editor could not show it.</summary>
    static readonly string[] WaterChain =
        [SceneRenderer.DistortionMaskName, SceneRenderer.DistortionName, SceneRenderer.GrabName];

    [ResetWithGame] static bool isSuspendedForMapEditor;

    Tween? bgFade;

    public QualityEnum Quality_TileOutline_Normal = Medium, Quality_TileOutline_Red = Medium, Quality_CreatureOutline = Medium;
    public QualityEnum Quality_SkyLight = Low, Quality_SceneLight = Low;
    public QualityEnum Quality_DistortionMask = Medium, Quality_GrabScreen = Medium;
    public QualityEnum Quality_BackWall = Medium, Quality_FrontWall = Medium, Quality_BackGround = Medium;

    /// <summary>
    /// Told the new texture while the old one still exists. Whoever listens shows it; while nobody does, it fills the screen.
    /// </summary>
    public event Action<RenderTarget>? OnResolutionChangeEvent;

    [ResetWithGame]
    public static PostEffectManager? Instance { get; private set; }

    /// <summary>The camera on its own object.</summary>
    public Camera SceneCamera => Object.Get<Camera>()!;

    public PostHert HertEffect { get; } = new();
    public PostOverCold OverColdEffect { get; } = new();
    public PostOverHeat OverHeatEffect { get; } = new();
    public PostBuildingGrid BuildingGridEffect { get; } = new();

    /// <summary>How far the new landscape has taken the place of the old, from 0 to 1.</summary>
    public float BgBlend { get; private set; } = 1;

    public static void SetSuspendedForMapEditor(bool suspended)
    {
        isSuspendedForMapEditor = suspended;
        Instance?.SwitchWaterChain();
    }

    /// <param name="index">One of the <see cref="SceneRenderer.Slots"/>; any other number switches nothing.</param>
    public static void SetRendererFeatureActive(SceneRenderer? renderer, int index, bool active) =>
        renderer?.Slots.ElementAtOrDefault(index)?.Active = active;

    /// <summary>Null until a resolution is set: the world is drawn straight onto the screen then.</summary>
    public RenderTarget? GetSceneRT() => SceneCamera.Target;

    public void OnSetResolution(int width, int height)
    {
        var previous = SceneCamera.Target;
        if (width == 0 || height == 0 || previous?.Size == new Vector2(width, height)) return;
        SceneCamera.Target = new RenderTarget(width, height) { Name = $"SceneRT_{width}x{height}" };
        OnResolutionChangeEvent?.Invoke(SceneCamera.Target);
        previous?.Dispose();
    }

    /// <summary>In the middle of a fade, the land that was coming goes again from where it had got to.</summary>
    public void OnBgFade()
    {
        bgFade?.Kill();
        BgBlend = 1 - BgBlend;
        bgFade = Tween.To(BgBlend, 1, BgFadeTime, blend => BgBlend = blend).BoundTo(this);
    }

    public void EndBgFade() => bgFade?.Complete();

    public void OnHert(bool active) => Switch(HertEffect, active);

    public void OnOverCold(bool active) => Switch(OverColdEffect, active);

    public void OnOverHeat(bool active)
    {
        DistortionFeatureUsageRegistry.SetDistortionActive(OverHeatEffect, active);
        Switch(OverHeatEffect, active);
    }

    public void OnBuildingGrid(bool active) => Switch(BuildingGridEffect, active);

    /// <summary>The lens under the finger; its middle is given from 0 to 1, from the lower left of the screen.</summary>
    public void OnZoom(bool active, float x, float y)
    {
        var magnifier = Object.Get<SceneRenderer>()!.Magnifier;
        magnifier.Active = active;
        if (active) magnifier.Mat!.Values.Set("_Pos", new Vector2(x, y));
    }

    /// <summary>What the last world did to the player is not seen in the next.</summary>
    public void StopAllEffects()
    {
        OnHert(false);
        OnOverCold(false);
        OnOverHeat(false);
        OnBuildingGrid(false);
        OnZoom(false, 0, 0);
    }

    public QualityEnum GetQuality(RenderFeatureTypeEnum identity) => identity switch
    {
        RenderFeatureTypeEnum.TileOutline => Quality_TileOutline_Normal,
        RenderFeatureTypeEnum.TileOutlineRed => Quality_TileOutline_Red,
        RenderFeatureTypeEnum.CreatureOutline => Quality_CreatureOutline,
        RenderFeatureTypeEnum.SkyLight => Quality_SkyLight,
        RenderFeatureTypeEnum.SceneLight => Quality_SceneLight,
        RenderFeatureTypeEnum.DistortionMask => Quality_DistortionMask,
        RenderFeatureTypeEnum.GrabScreen => Quality_GrabScreen,
        RenderFeatureTypeEnum.BackWall => Quality_BackWall,
        RenderFeatureTypeEnum.FrontWall => Quality_FrontWall,
        RenderFeatureTypeEnum.BackGround => Quality_BackGround,
        _ => Low,
    };

    // The chain stays on whoever uses it: its passes cost nothing while their layers are empty.
    public void SetDistortionFeaturesActive(bool active) => SwitchWaterChain();

    public void SetGrabScreenActive(bool active) => SwitchWaterChain();

    protected override void OnCreate()
    {
        Instance = this;
        Object.GetOrAdd<SceneRenderer>();
        SceneCamera.Passes.Add(new ShowPass(this));
        PostEffectBase[] backToFront = [BuildingGridEffect, OverColdEffect, OverHeatEffect, HertEffect];
        foreach (var effect in backToFront) Object.Add(effect);
        DistortionFeatureUsageRegistry.Bind(this);
    }

    protected override void OnDestroy()
    {
        DistortionFeatureUsageRegistry.SetDistortionActive(OverHeatEffect, false);
        DistortionFeatureUsageRegistry.Unbind(this);
        SceneCamera.Target?.Dispose();
        Instance = null;
    }

    static void Switch(PostEffectBase effect, bool active)
    {
        if (active) effect.Play();
        else effect.Stop();
    }

    void SwitchWaterChain()
    {
        foreach (string name in WaterChain) SceneCamera.FindPass(name)?.Active = !isSuspendedForMapEditor;
    }

    sealed class ShowPass(PostEffectManager manager) : RenderPass("Show")
    {
        public override bool ShowsTarget => true;

        public override void Draw(Camera camera, Batch batch)
        {
            bool isShownByAView = manager.OnResolutionChangeEvent is not null && !Screen.HidesOverlay;
            if (camera.Target is null || isShownByAView) return;
            batch.Begin(target: null, camera.DrawnView);
            batch.Cover(Material.Copy, camera.Target);
        }
    }
}
