using static ThornveilWeather.WeatherCurveFactory;

namespace ThornveilWeather;

/// <summary>All the numbers of one kind of storm. Times are seconds; the curves run over the storm's progress.</summary>
public sealed class WeatherProfile
{
    public readonly float durationSeconds = 600;
    public readonly float naturalCheckInterval = WeatherSimulationCore.NaturalCheckInterval, naturalChance = 0.1f;

    /// <summary>How often the temperature at the camera is read.</summary>
    public readonly float weatherModeTick = 1;

    /// <summary>It snows below this. The snow mountain has -20 degrees.</summary>
    public readonly float snowTemperatureThreshold = -15;

    /// <summary>Tiles a second.</summary>
    public readonly float maxWindX = -5;

    public readonly float thunderCheckTick = 10, nearLightningDuration = 0.3f;
    public readonly float farThunderDelayMin, farThunderDelayMax = 0.1f;
    public readonly float nearThunderDelayMin = 0.1f, nearThunderDelayMax = 0.9f;

    public readonly int snowAudioId = 54, rainAudioId = 55, farThunderAudioId = 56, nearThunderAudioId = 57;

    public readonly Curve lightingCurve = CreateLighting(), planetOpacityCurve = CreatePlanetOpacity();
    public readonly Curve amountCurve = CreateAmount(), windCurve = CreateWind();
    public readonly Curve rainVolumeCurve = CreateRainVolume(), snowVolumeCurve = CreateSnowVolume();
    public readonly Curve farThunderProbabilityCurve = CreateFarThunder(), nearThunderProbabilityCurve = CreateNearThunder();

    /// <summary>Over the life of one flash.</summary>
    public readonly Curve nearFlashCurve = CreateNearFlash();

    public readonly WeatherBackgroundKeyframe[] backgroundKeyframes = CreateBackgroundKeyframes();
    public readonly WeatherSkyKeyframe[] skyKeyframes = CreateSkyKeyframes();
    public readonly WeatherCloudKeyframe[] cloudKeyframes = CreateCloudKeyframes();

    public readonly Color mobileForegroundColor = new(0.37459952f, 0.42225975f, 0.4339623f);
    public readonly float mobileForegroundDarkness = 0.35f;

    /// <summary>The curves overshoot a little at their ends.</summary>
    public static float Sample01(Curve curve, float t) =>
        curve.Evaluate(t) is var value && float.IsFinite(value) ? Scalar.Clamp01(value) : 0;
}

public static class WeatherProfileProvider
{
    [Cache] static readonly WeatherProfile Thunderstorm = new();

    public static WeatherProfile GetThunderstorm() => Thunderstorm;

    /// <summary>Null for the kinds of weather that are only a name so far.</summary>
    public static WeatherProfile? Get(WeatherProfileId id) => id == WeatherProfileId.Thunderstorm ? Thunderstorm : null;
}
