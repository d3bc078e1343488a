using Engine.Graphics;
using Engine.Scene;
using ThornveilWorldSystem;
using static Thornveil.ShaderPropertyName;
using static ThornveilWeather.WeatherEnvironmentOverride;

namespace Thornveil;

/// <summary>Turns the hour and the weather into the sky: its colours, sun, moon, stars and drifting clouds.</summary>
[In<PictureGroup>]
public sealed class SkyBackgroundSystem : EntitySystem
{
    const string Template = "Thornveil/ABResources/Bg/PF_Bg_Sky";
    const float LightningGain = 1.1f;

    SceneObject? sky;
    PlanetRenderer sun = null!, moon = null!;
    SkyRenderer stars = null!;
    BackGroundLayerCloudComponent[] clouds = [];

    protected override void OnUpdate()
    {
        if (RenderManager.Current?.BgCamera is not { } camera) return;
        if (!sky.Alive() && !TryCreateSky(camera)) return;
        foreach (var cloud in clouds) cloud.Drift(Time.Delta);

        var clock = World.GetSystem<WorldTimeSystem>();
        WeatherEnvironmentOverrideSystem.TryGetOverride(out var weather);
        var hour = clock.WorldTime24H;
        var phase = Planets.PhaseAt(clock.WorldTime);
        ColorTheAir(hour, phase, weather);
        ShowPlanets(hour, phase, weather.Clearness);
        ShaderValues.Global
            .Set(PLANETPOS, camera.PlaceOnArc(Planets.SunRules(hour) ? sun.Arc : moon.Arc))
            .Set(PLANETGLOW, Planets.GlowAt(hour));
    }

    bool TryCreateSky(BgCamera camera)
    {
        sky = ResFacade.Instantiate(Template, camera.Object);
        if (sky is null)
        {
            Enabled = false;
            return false;
        }
        sun = sky.Find("Sun")!.Get<PlanetRenderer>()!;
        moon = sky.Find("Moon")!.Get<PlanetRenderer>()!;
        stars = sky.Find("Stars")!.Get<SkyRenderer>()!;
        clouds = [.. sky.AllInChildren<BackGroundLayerCloudComponent>()];
        return true;
    }

    static void ColorTheAir(float hour, MoonPhase phase, in WeatherEnvironmentOverride weather)
    {
        var glow = DayPalette.Glow.At(hour);
        if (!Planets.SunRules(hour)) glow = glow with { Color = glow.Color.WithAlpha(glow.Color.A * phase.LightMultiplier) };

        SkyPaint.Publish(hour, weather);
        ShaderValues.Global
            .Set(COLOR_SKY, INTENSITY_SKY,
                weather.Compose(DayPalette.Sky.At(hour), weather.sky, thunderFlashSkyColor, LightningGain))
            .Set(COLOR_HORIZON, INTENSITY_HORIZON,
                weather.Compose(DayPalette.Horizon.At(hour), weather.horizon, thunderFlashHorizonColor))
            .Set(GLOWCOLOR_PLANET, GLOWPOWER_PLANET, weather.Compose(glow, weather.glow))
            .Set(COLOR_CLOUD_1, COLORPOWER_CLOUD, weather.Compose(DayPalette.Cloud1.At(hour), weather.cloud1))
            .Set(COLOR_CLOUD_2, weather.Compose(DayPalette.Cloud2.At(hour), weather.cloud2).Color)
            .Set(COLOR_CLOUD_3, weather.Compose(DayPalette.Cloud3.At(hour), weather.cloud3).Color)
            .Set(GLOWCOLOR_CLOUD, GLOWPOWER_CLOUD, weather.Compose(DayPalette.CloudGlow.At(hour), weather.cloudGlow));
    }

    void ShowPlanets(float hour, MoonPhase phase, float clearness)
    {
        sun.Arc = Planets.SunAt(hour);
        moon.Arc = Planets.MoonAt(hour);
        Light(sun, DayPalette.Sun.At(hour));
        Light(moon, DayPalette.Moon.At(hour));
        Light(stars, DayPalette.Stars.At(hour));
        moon.Values.Set("_Offset", phase.Offset).Set("_Type", phase.Type).Set("_Edge1", phase.Edge1).Set("_Edge2", phase.Edge2);

        void Light(BackdropRenderer body, Shade shade)
        {
            body.Object.Active = shade.Intensity * clearness > 0;
            body.Values.Set("_Color", shade.Color).Set("_Intensity", shade.Intensity * clearness);
        }
    }
}
