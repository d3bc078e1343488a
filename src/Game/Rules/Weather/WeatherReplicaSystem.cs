namespace ThornveilWeather;

/// <summary>A guest's weather: what the host last said, moved on by the frames since. Only the host ends a storm.</summary>
[In<WeatherGroup>, After<WeatherSimulationSystem>]
public sealed class WeatherReplicaSystem : EntitySystem
{
    /// <summary>Seconds. A smaller difference from the host is halved, so that the sky does not jump.</summary>
    const float SnapBeyond = 1;

    const float ClockTolerance = 0.0001f;

    public static void ApplyRemoteState(in WeatherWorldState told, float authorityWorldTime)
    {
        var weather = WeatherApi.Weather;
        ref var state = ref weather.State;
        if (told.revision < state.revision) return;

        if (told.revision > state.revision)
        {
            state = told;
            if (!told.IsActive) state.profileId = WeatherProfileId.None;
            weather.Local.MarkApplied(told.revision, told.thunderSequence);
        }
        else
        {
            if (authorityWorldTime + ClockTolerance < weather.Local.lastAuthorityWorldTime) return;
            float behind = told.elapsedSeconds - state.elapsedSeconds;
            state.elapsedSeconds += Math.Abs(behind) > SnapBeyond ? behind : behind / 2;
        }
        weather.Local.lastAuthorityWorldTime = authorityWorldTime;
    }

    /// <summary>
    /// A host who was restarted is back at his last save, and counts his storms and their thunder from there. Whatever he says
    /// next is believed, and until then the sky stays as it is.
    /// </summary>
    public static void ForgetCounts()
    {
        var weather = WeatherApi.Weather;
        weather.State.revision = weather.Local.thunderRevision = 0;
    }

    public static void EnqueueRemoteThunder(in WeatherPendingThunder thunder)
    {
        var weather = WeatherApi.Weather;
        if (!weather.State.IsActive || thunder.weatherRevision != weather.State.revision) return;
        if (weather.Local.HasApplied(thunder.weatherRevision, thunder.thunderSequence)) return;
        foreach (var waiting in weather.Thunder)
            if (waiting.weatherRevision == thunder.weatherRevision && waiting.thunderSequence == thunder.thunderSequence) return;
        weather.Thunder.Add(thunder);
    }

    protected override void OnUpdate()
    {
        ref var state = ref WeatherApi.Weather.State;
        if (WeatherApi.IsAuthority() || !state.IsActive) return;
        state.elapsedSeconds = Math.Min(state.elapsedSeconds + Time.Delta, state.durationSeconds);
    }
}
