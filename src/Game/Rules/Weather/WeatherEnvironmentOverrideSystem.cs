using ThornveilWorldSystem;
using static ThornveilWeather.WeatherProfile;

namespace ThornveilWeather;

/// <summary>Works out the storm's strength and colours for sky, background, light and rain, which run after it.</summary>
[In<WeatherGroup>, After<WeatherReplicaSystem>]
public sealed class WeatherEnvironmentOverrideSystem : EntitySystem
{
    static WeatherProfile Profile => WeatherProfileProvider.GetThunderstorm();

    /// <summary>True during a storm.</summary>
    public static bool TryGetOverride(out WeatherEnvironmentOverride found)
    {
        found = World.Default?.FindSystem<WeatherBootstrapSystem>()?.Weather.Override ?? default;
        return found.active == 1;
    }

    /// <summary>A storm without lightning.</summary>
    public static WeatherEnvironmentOverride StormAt(float progress, float hour)
    {
        var background = WeatherKeyframeSampler.Sample(Profile.backgroundKeyframes, hour);
        var sky = WeatherKeyframeSampler.Sample(Profile.skyKeyframes, hour);
        var cloud = WeatherKeyframeSampler.Sample(Profile.cloudKeyframes, hour);
        return new()
        {
            active = 1,
            weatherWeight = Sample01(Profile.lightingCurve, progress),
            planetOpacity = Sample01(Profile.planetOpacityCurve, progress),
            amountNormalized = Sample01(Profile.amountCurve, progress),
            windX = Sample01(Profile.windCurve, progress) * Profile.maxWindX,
            rainVolume = Sample01(Profile.rainVolumeCurve, progress),
            snowVolume = Sample01(Profile.snowVolumeCurve, progress),
            backgroundLight = background.light,
            fog = background.fog,
            sky = sky.sky,
            horizon = sky.horizon,
            glow = sky.glow,
            ambientFog = sky.ambientFog,
            cloud1 = new(cloud.color1, cloud.power),
            cloud2 = new(cloud.color2, cloud.power),
            cloud3 = new(cloud.color3, cloud.power),
            cloudGlow = cloud.glow,
            mobileForegroundColor = Profile.mobileForegroundColor,
            mobileForegroundDarkness = Profile.mobileForegroundDarkness,
        };
    }

    protected override void OnUpdate()
    {
        var weather = WeatherApi.Weather;
        if (!weather.State.IsActive)
        {
            weather.Override = default;
            return;
        }

        float hour = World.GetSystem<WorldTimeSystem>().WorldTime24H;
        weather.Override = StormAt(WeatherSimulationCore.NormalizedProgress(weather.State), hour);
        weather.Override.thunderFlashWeight = AdvanceFlashes(weather.Thunder);
    }

    /// <summary>Returns the brightness of the brightest.</summary>
    float AdvanceFlashes(EntityList<WeatherPendingThunder> thunders)
    {
        float brightest = 0;
        foreach (ref var thunder in thunders)
        {
            if (thunder.flashRemaining <= 0) continue;
            float age = 1 - thunder.flashRemaining / Profile.nearLightningDuration;
            brightest = Math.Max(brightest, Sample01(Profile.nearFlashCurve, age));
            thunder.flashRemaining = Math.Max(0, thunder.flashRemaining - Time.Delta);
        }
        return brightest;
    }
}
