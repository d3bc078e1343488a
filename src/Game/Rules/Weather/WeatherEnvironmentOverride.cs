namespace ThornveilWeather;

/// <summary>What a storm does to the colours of the world. Its weights are zero in clear weather.</summary>
public record struct WeatherEnvironmentOverride(
    byte active, float weatherWeight, Color mobileForegroundColor, float mobileForegroundDarkness, float thunderFlashWeight)
    : IComponent
{
    public static readonly Color thunderFlashSkyColor = new(0.44143826f, 0.5561212f, 0.6037736f);
    public static readonly Color thunderFlashHorizonColor = new(0.6026166f, 0.67247695f, 0.6981132f);
    public static readonly Color thunderFlashBackgroundLightColor = new(0.7830189f, 0.7830189f, 0.7830189f);
    public static readonly Color thunderFlashFogColor = new(0.31149876f, 0.37296784f, 0.3773585f, 0.23137255f);

    /// <summary>Of sun, moon and stars.</summary>
    public float planetOpacity;

    /// <summary>How much falls and how loud it is, each 0 to 1.</summary>
    public float amountNormalized, rainVolume, snowVolume;

    /// <summary>Tiles a second, to the right.</summary>
    public float windX;

    /// <summary>The storm's counterparts of the <see cref="DayPalette"/> and the <see cref="LandscapePalette"/>.</summary>
    public Shade sky, horizon, glow, cloud1, cloud2, cloud3, cloudGlow, backgroundLight, fog, ambientFog;

    /// <summary>From the clear value towards the storm's, and from there towards the lightning's.</summary>
    public readonly Color ComposeColor(Color clear, Color storm, Color flash) =>
        active == 1 ? Color.Lerp(Color.Lerp(clear, storm, Share(weatherWeight)), flash, Share(thunderFlashWeight)) : clear;

    public readonly float ComposeScalar(float clear, float storm, float flash) =>
        active == 1 ? float.Lerp(float.Lerp(clear, storm, Share(weatherWeight)), flash, Share(thunderFlashWeight)) : clear;

    /// <param name="flashColor">Null where lightning changes nothing of the storm's colour.</param>
    public readonly Shade Compose(Shade clear, Shade storm, Color? flashColor = null, float flashGain = 1) => new(
        ComposeColor(clear.Color, storm.Color, flashColor ?? storm.Color),
        ComposeScalar(clear.Intensity, storm.Intensity, storm.Intensity * flashGain));

    /// <summary>How much of sun, moon and stars comes through.</summary>
    public readonly float Clearness => active == 1 ? Share(planetOpacity) : 1;

    static float Share(float weight) => float.IsNaN(weight) ? 1 : Scalar.Clamp01(weight);
}
