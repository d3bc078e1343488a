namespace ThornveilWeather;

/// <summary>Some of a storm's colours at one hour of the day.</summary>
public interface IWeatherKeyframe<TSelf>
{
    float timeOfDay { get; }

    TSelf Towards(in TSelf next, float share);
}

public readonly record struct WeatherBackgroundKeyframe(float timeOfDay, Shade light, Shade fog)
    : IWeatherKeyframe<WeatherBackgroundKeyframe>
{
    public WeatherBackgroundKeyframe Towards(in WeatherBackgroundKeyframe next, float share) => this with
    {
        light = Shade.Lerp(light, next.light, share),
        fog = Shade.Lerp(fog, next.fog, share),
    };
}

public readonly record struct WeatherSkyKeyframe(float timeOfDay, Shade sky, Shade horizon, Shade glow, Shade ambientFog)
    : IWeatherKeyframe<WeatherSkyKeyframe>
{
    public WeatherSkyKeyframe Towards(in WeatherSkyKeyframe next, float share) => this with
    {
        sky = Shade.Lerp(sky, next.sky, share),
        horizon = Shade.Lerp(horizon, next.horizon, share),
        glow = Shade.Lerp(glow, next.glow, share),
        ambientFog = Shade.Lerp(ambientFog, next.ambientFog, share),
    };
}

public readonly record struct WeatherCloudKeyframe(
    float timeOfDay, Color color1, Color color2, Color color3, float power, Shade glow) : IWeatherKeyframe<WeatherCloudKeyframe>
{
    public WeatherCloudKeyframe Towards(in WeatherCloudKeyframe next, float share) => this with
    {
        color1 = Color.Lerp(color1, next.color1, share),
        color2 = Color.Lerp(color2, next.color2, share),
        color3 = Color.Lerp(color3, next.color3, share),
        power = float.Lerp(power, next.power, share),
        glow = Shade.Lerp(glow, next.glow, share),
    };
}

public static class WeatherKeyframeSampler
{
    /// <summary>Blends between the keys around the hour. The first and the last key hold up to midnight.</summary>
    /// <param name="keys">At least one, by ascending hour.</param>
    public static T Sample<T>(T[] keys, float hour) where T : IWeatherKeyframe<T>
    {
        for (int next = 1; next < keys.Length; next++)
        {
            if (hour > keys[next].timeOfDay) continue;
            var previous = keys[next - 1];
            return previous.Towards(keys[next], Scalar.InverseLerp(previous.timeOfDay, keys[next].timeOfDay, hour));
        }
        return keys[^1];
    }
}
