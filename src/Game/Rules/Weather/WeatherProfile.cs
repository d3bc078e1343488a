using static ThornveilWeather.WeatherCurveFactory;

namespace ThornveilWeather;

/// <summary>All the numbers of one kind of storm. Times are seconds; the curves run over the storm's progress.</summary>
public sealed class WeatherProfile
{
    public float durationSeconds = 600;
    public float naturalCheckInterval = WeatherSimulationCore.NaturalCheckInterval, naturalChance = 0.1f;

    /// <summary>How often the temperature at the camera is read.</summary>
    public float weatherModeTick = 1;

    /// <summary>It snows below this. The snow mountain has -20 degrees.</summary>
    public float snowTemperatureThreshold = -15;

    /// <summary>Tiles a second.</summary>
    public float maxWindX = -5;

    public float thunderCheckTick = 10, nearLightningDuration = 0.3f;
    public float farThunderDelayMin, farThunderDelayMax = 0.1f;
    public float nearThunderDelayMin = 0.1f, nearThunderDelayMax = 0.9f;

    public int snowAudioId = 54, rainAudioId = 55, farThunderAudioId = 56, nearThunderAudioId = 57;

    public Curve lightingCurve = CreateLighting(), planetOpacityCurve = CreatePlanetOpacity();
    public Curve amountCurve = CreateAmount(), windCurve = CreateWind();
    public Curve rainVolumeCurve = CreateRainVolume(), snowVolumeCurve = CreateSnowVolume();
    public Curve farThunderProbabilityCurve = CreateFarThunder(), nearThunderProbabilityCurve = CreateNearThunder();

    /// <summary>Over the life of one flash.</summary>
    public Curve nearFlashCurve = CreateNearFlash();

    public WeatherBackgroundKeyframe[] backgroundKeyframes = CreateBackgroundKeyframes();
    public WeatherSkyKeyframe[] skyKeyframes = CreateSkyKeyframes();
    public WeatherCloudKeyframe[] cloudKeyframes = CreateCloudKeyframes();

    public Color mobileForegroundColor = new(0.37459952f, 0.42225975f, 0.4339623f);
    public float mobileForegroundDarkness = 0.35f;

    /// <summary>The curves overshoot a little at their ends.</summary>
    public static float Sample01(Curve curve, float t)
    {
        float value = curve.Evaluate(t);
        return float.IsFinite(value) ? Scalar.Clamp01(value) : 0;
    }
}

public static class WeatherProfileProvider
{
    [ResetWithGame] static WeatherProfile? thunderstorm;

    public static WeatherProfile GetThunderstorm() => thunderstorm ??= new();

    /// <summary>Null for the kinds of weather that have no profile.</summary>
    public static WeatherProfile? Get(WeatherProfileId id) => id == WeatherProfileId.Thunderstorm ? GetThunderstorm() : null;

    /// <summary>Other numbers for the thunderstorm, in every world; null brings the usual ones back.</summary>
    public static void SetOverride(WeatherProfile? profile) => thunderstorm = profile;

    public static void ClearCache() => SetOverride(null);
}
