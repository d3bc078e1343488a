namespace Thornveil;

public static class WeatherSimulationCore
{
    /// <summary>Seconds between two chances of a storm.</summary>
    public const float NaturalCheckInterval = 450;

    public static WeatherWorldState CreateDefaultClear(float interval = NaturalCheckInterval) =>
        new() { naturalCheckRemainingSeconds = interval };

    /// <summary>A storm that had run out is over; a running one goes on.</summary>
    public static WeatherWorldState ApplyLoadedState(WeatherWorldState loaded, float interval = NaturalCheckInterval)
    {
        loaded.revision++;
        if (loaded.naturalCheckRemainingSeconds <= 0) loaded.naturalCheckRemainingSeconds = interval;
        if (loaded.active == 0) return loaded with { profileId = WeatherProfileId.None, elapsedSeconds = 0, durationSeconds = 0 };

        bool hasRunOut = loaded.durationSeconds > 0 && loaded.durationSeconds <= loaded.elapsedSeconds;
        return hasRunOut || loaded.profileId != WeatherProfileId.Thunderstorm
            ? CreateDefaultClear(interval) with { revision = loaded.revision }
            : loaded with { source = WeatherSource.SaveRestore };
    }
}
