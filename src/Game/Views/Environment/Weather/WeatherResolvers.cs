namespace ThornveilWeather;

public static class WeatherTemperatureResolver
{
    /// <summary>By the land behind the place, however deep it lies. A land without a temperature has rain.</summary>
    public static WeatherLocalMode ResolveMode(Vector2 place, float snowThreshold)
    {
        var biome = BiomeManager.GetBackgroundBiomeType((int)place.Y, (int)place.X);
        if (ConfigManager.Instance.BiomeDataMap.TryGetValue((int)biome, out var land))
            return land.Temperature < snowThreshold ? WeatherLocalMode.Snow : WeatherLocalMode.Rain;

        Log.WarningOnce("[Weather] Cannot resolve camera ambient temperature, using rain mode");
        return WeatherLocalMode.Rain;
    }
}

/// <summary>How much of the storm is seen and how much is heard, each 0 to 1.</summary>
public readonly record struct WeatherExposureSample(float visualWeight, float audioWeight);

/// <summary>Below the ground the rain is out of sight at once, while its sound fades with depth.</summary>
public static class WeatherExposureResolver
{
    const float SurfaceTolerance = 1, UndergroundFadeDepth = 40, PcFallbackSurfaceY = 310;

    public static WeatherExposureSample Evaluate(Vector2 camera)
    {
        var ground = TileManager.groundHeightArray;
        int column = Round.Down(camera.X);
        return Evaluate(camera.Y, column >= 0 && column < ground.Length ? ground[column] + 1 : PcFallbackSurfaceY);
    }

    public static WeatherExposureSample Evaluate(float cameraY, float surfaceY)
    {
        float depth = surfaceY - cameraY;
        return new(depth <= SurfaceTolerance ? 1 : 0, 1 - Scalar.Clamp01(depth / UndergroundFadeDepth));
    }
}
