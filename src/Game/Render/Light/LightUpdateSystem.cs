using Engine.Graphics;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>Tells all shaders how dark the hour is, and which colour its daylight has.</summary>
[After<WeatherEnvironmentOverrideSystem>]
public sealed class LightUpdateSystem : EntitySystem
{
    public const string SkyColorName = "_SkyColor", WallColorName = "_WallColor", DaylightName = "daylight";

    const float WALL_COLOR_ALPHA = 0.87f;

    static readonly Color ThunderFlash = new(0.75f, 0.8f, 0.82f, 0.15f);

    // White made darker would give grey nights and no evening.
    static readonly Color Night = Color.Parse("#4C61A8"), Dawn = Color.Parse("#F4D0BE"), Dusk = Color.Parse("#F2AE8C"), Storm = Color.Parse("#8C9AB6");

    static readonly DayCurve Daylight = new((4.5f, Night, 1), (6, Dawn, 1), (8, Color.White, 1), (16, Color.White, 1), (18, Dusk, 1), (20, Night, 1));

    /// <summary>White by day, with the darkness as its alpha; a storm tints it, and lightning lifts it.</summary>
    public static Color SkyColorAt(float hour, in WeatherEnvironmentOverride weather) =>
        InWeather(DayPalette.SkyLight.At(hour).Color, weather.mobileForegroundColor.WithAlpha(weather.mobileForegroundDarkness), ThunderFlash, weather);

    protected override void OnStartRunning() => ShaderValues.Global.Set(WallColorName, Color.Black.WithAlpha(WALL_COLOR_ALPHA));

    protected override void OnUpdate()
    {
        float hour = World.GetSystem<WorldTimeSystem>().WorldTime24H;
        WeatherEnvironmentOverrideSystem.TryGetOverride(out var weather);
        var clear = Daylight.At(hour).Color;
        ShaderValues.Global.Set(SkyColorName, SkyColorAt(hour, weather));
        ShaderValues.Global.Set(DaylightName, InWeather(clear, clear * Storm, Color.White, weather));
    }

    static Color InWeather(Color clear, Color storm, Color flash, in WeatherEnvironmentOverride weather) =>
        weather.active == 1 ? Color.Lerp(Color.Lerp(clear, storm, weather.weatherWeight), flash, weather.thunderFlashWeight) : clear;
}
