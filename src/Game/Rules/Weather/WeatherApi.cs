using Thornveil.Network;

namespace ThornveilWeather;

/// <summary>How the rest of the game reaches the weather.</summary>
public static class WeatherApi
{
    public static WeatherSingleton Weather => Bootstrap.Weather;

    /// <inheritdoc cref="WeatherBootstrapSystem.IsPresenting"/>
    public static bool IsPresenting => Bootstrap.IsPresenting;

    static WeatherBootstrapSystem Bootstrap => World.Default!.GetSystem<WeatherBootstrapSystem>();

    /// <summary>Whether this device makes the weather: alone, or as the host of a room.</summary>
    public static bool IsAuthority() => NetGameManager.HasAuthority;

    public static WeatherStartResult TryStart(WeatherProfileId profileId, WeatherSource source)
    {
        if (!IsAuthority()) return WeatherStartResult.NotAuthority;
        if (WeatherProfileProvider.Get(profileId) is not { } profile) return WeatherStartResult.UnsupportedProfile;

        var result = WeatherSimulationCore.TryStart(ref Weather.State, profileId, source, profile.durationSeconds);
        Weather.Sync.dirtyImmediate |= result == WeatherStartResult.Started;
        return result;
    }

    public static bool TryStop()
    {
        if (!IsAuthority() || !WeatherSimulationCore.TryStop(ref Weather.State)) return false;
        Weather.Sync.dirtyImmediate = true;
        return true;
    }

    public static WeatherWorldState CaptureSnapshot() => Weather.State;

    public static void ApplySaveSnapshot(WeatherWorldState loaded)
    {
        Weather.State = WeatherSimulationCore.ApplyLoadedState(loaded);
        Weather.Sync.dirtyImmediate = true;
    }

    /// <summary>A world that has never rolled for a storm gets its own sequence of them; any other keeps what it has.</summary>
    public static void SeedFromWorld(uint worldSeed)
    {
        if (Weather.State is { seed: 0, rngState: 0 }) Weather.State.seed = XorShift32.WangHash(worldSeed);
    }

    public static void ResumePresentation() => Bootstrap.IsPresenting = true;

    public static void ClearStateForExit() => Weather.Reset();

    /// <summary>A world is left: the sky clears.</summary>
    public static void ShutdownPresentation()
    {
        ClearStateForExit();
        Bootstrap.IsPresenting = false;
    }
}
