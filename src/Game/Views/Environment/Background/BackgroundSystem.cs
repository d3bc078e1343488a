using Engine.Graphics;
using Engine.Resources;
using Engine.Scene;
using ThornveilRenderCameraSystem;
using ThornveilWorldSystem;
using static Thornveil.BiomeManager;
using static Thornveil.ShaderPropertyName;
using static ThornveilWeather.WeatherEnvironmentOverride;

namespace Thornveil;

/// <summary>Shows the far land of the biome that the camera is in, fades it into the next, and gives it light and fog.</summary>
[In<PictureGroup>, After<SkyBackgroundSystem>, After<RenderCameraMoveSystem>]
public sealed class BackgroundSystem : EntitySystem
{
    /// <summary>Nobody travels this far in a normal frame: whoever wakes at home is there at once, and so is its land.</summary>
    public const float Leap = 20;

    const float FOGFADETIME = 1;

    /// <summary>This many columns before a land begins, its pictures are prepared.</summary>
    const int Foresight = 24;

    [Gate] readonly Query localPlayers = LocalPlayer.DeadOrAlive();
    readonly HashSet<BiomeType> missed = [], foreseen = [];
    TileGrid? world;
    Landscape? current, previous;
    BiomeType preBiomeType;
    float curAnimTime;
    Vector2 lastPlace;

    public BiomeType CurBiomeType { get; private set; }

    /// <summary>The sky islands float over the savanna.</summary>
    public static int GetBackgroundPrefabIndex(BiomeType biome) =>
        (int)(biome == BiomeType.SkyIsland ? BiomeType.Savanna : biome);

    public static string TemplateOf(BiomeType biome) => $"Thornveil/ABResources/Bg/PF_Bg_{GetBackgroundPrefabIndex(biome)}";

    /// <summary>Never below the ground, so that the land does not rise over the sky while the player digs down.</summary>
    public static Vector2 EyeFor(Vector2 camera, ReadOnlySpan<ushort> groundRows)
    {
        if (groundRows.IsEmpty) return camera;
        float column = Math.Clamp(camera.X, 0, groundRows.Length - 1);
        float ground = float.Lerp(groundRows[(int)column], groundRows[(int)MathF.Ceiling(column)], column % 1);
        return camera with { Y = Math.Max(camera.Y, ground) };
    }

    protected override void OnUpdate()
    {
        if (localPlayers.IsEmpty || RenderManager.Current is not { } render) return;
        var camera = render.CameraPlace;
        bool leaps = Vector2.Distance(camera, lastPlace) > Leap;
        lastPlace = camera;
        if (leaps || world != TileManager.Current?.Grid) Enter(TileManager.Current?.Grid);
        render.BgCamera.Eye = EyeFor(camera, TileManager.groundHeightArray);

        var biome = GetBackgroundBiomeType((int)camera.Y, (int)camera.X);
        if (!current.Alive() || biome != CurBiomeType) Show(biome, render.BgCamera);
        Foresee((int)camera.X - Foresight);
        Foresee((int)camera.X + Foresight);
        curAnimTime = Math.Max(curAnimTime - Time.Delta, 0);
        PublishLightAndFog(World.GetSystem<WorldTimeSystem>().WorldTime24H);
    }

    /// <summary>A world begins with its own land, and so does a place far off. What was seen last stands elsewhere.</summary>
    void Enter(TileGrid? next)
    {
        world = next;
        if (current.Alive()) current.Object.DestroyNow();
        PostEffectManager.Instance?.EndBgFade();
        curAnimTime = 0;
    }

    void Foresee(int column)
    {
        if (BandOf(column) is { } biome && foreseen.Add(biome))
            Assets.Find<SceneObject>(TemplateOf(biome))?.Get<Landscape>()?.PreparePictures();
    }

    void Show(BiomeType biome, BgCamera camera)
    {
        preBiomeType = CurBiomeType;
        CurBiomeType = biome;
        var template = Assets.Find<SceneObject>(TemplateOf(biome));
        if (template?.Get<Landscape>() is null)
        {
            string fault = template is null ? "背景资源缺失 path=" : "背景预制体实体无效 path=";
            if (missed.Add(biome)) Debug.LogError($"{fault}{TemplateOf(biome)} 生态={biome}");
            return;
        }

        if (previous.Alive()) previous.Object.DestroyNow();
        previous = current;
        current = template.Instantiate(camera.Object).Get<Landscape>()!;
        current.Object.SetLayer(RenderLayers.Background);
        if (!previous.Alive()) return;

        // Whoever turns back half way sees the fade run backwards from where it was.
        curAnimTime = FOGFADETIME - curAnimTime;
        previous.Object.SetLayer(RenderLayers.FadingBackground);
        PostEffectManager.Instance?.OnBgFade();
    }

    void PublishLightAndFog(float hour)
    {
        var from = LandscapePalette.Of(preBiomeType);
        var to = LandscapePalette.Of(CurBiomeType);
        float share = 1 - curAnimTime / FOGFADETIME;
        var range = Vector3.Lerp(from.FogRange, to.FogRange, share);
        var light = Shade.Lerp(from.Light.At(hour), to.Light.At(hour), share);
        var fog = Shade.Lerp(from.Fog.At(hour), to.Fog.At(hour), share);
        var planet = ShaderValues.Global.GetVector(PLANETPOS);

        WeatherEnvironmentOverrideSystem.TryGetOverride(out var weather);
        ShaderValues.Global
            .Set(COLOR_LIGHT, INTENSITY_LIGHT, weather.Compose(light, weather.backgroundLight, thunderFlashBackgroundLightColor))
            .Set(COLOR_FOG, POWER_FOG, weather.Compose(fog, weather.fog, thunderFlashFogColor))
            .Set(COLOR_AMBIENTFOG, POWER_AMBIENTFOG, weather.Compose(DayPalette.AmbientFog.At(hour), weather.ambientFog))
            .Set(PARAMS_FOG, new Vector4(range.X, range.Y, planet.X, planet.Y))
            .Set(DISTANCE_AMBIENTFOG, range.Z);
    }
}
