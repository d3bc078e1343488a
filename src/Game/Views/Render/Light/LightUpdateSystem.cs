using Engine.Graphics;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>Tells all shaders how dark the hour is, and which colour its daylight has.</summary>
[In<PictureGroup>]
public sealed class LightUpdateSystem : EntitySystem
{
    public const string SkyColorName = "_SkyColor", WallColorName = "_WallColor", DaylightName = "daylight";

    const float WALL_COLOR_ALPHA = 0.87f;

    static readonly Color ThunderFlash = new(0.75f, 0.8f, 0.82f, 0.15f);

    // White made darker would give grey nights and no evening.
    static readonly Color Night = Color.Parse("#7084CE"), Dawn = Color.Parse("#F4D0BE"), Dusk = Color.Parse("#F2AE8C");
    static readonly Color Storm = Color.Parse("#8C9AB6");

    static readonly DayCurve Daylight = DayCurve.OfPhases(Night, Dawn, Color.White, Dusk);

    /// <summary>White by day, with the darkness as its alpha; a storm tints it, and lightning lifts it.</summary>
    public static Color SkyColorAt(float hour, in WeatherEnvironmentOverride weather) =>
        weather.ComposeColor(DayPalette.SkyLight.At(hour).Color,
            weather.mobileForegroundColor.WithAlpha(weather.mobileForegroundDarkness), ThunderFlash);

    protected override void OnStartRunning() => ShaderValues.Global.Set(WallColorName, Color.Black.WithAlpha(WALL_COLOR_ALPHA));

    protected override void OnUpdate()
    {
        float hour = World.GetSystem<WorldTimeSystem>().WorldTime24H;
        WeatherEnvironmentOverrideSystem.TryGetOverride(out var weather);
        var clear = Daylight.At(hour).Color;
        ShaderValues.Global.Set(SkyColorName, SkyColorAt(hour, weather));
        ShaderValues.Global.Set(DaylightName, weather.ComposeColor(clear, clear * Storm, Color.White));
    }
}
