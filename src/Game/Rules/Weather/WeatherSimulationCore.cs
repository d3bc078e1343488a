using Engine.Time;

namespace ThornveilWeather;

/// <summary>
/// When storms come and when they thunder. All chance comes from the generator in the state, so a saved storm goes on as
/// if it had never been left.
/// </summary>
public static class WeatherSimulationCore
{
    /// <summary>Seconds between two chances of a storm.</summary>
    public const float NaturalCheckInterval = 450;

    const int MaxNaturalLoopsPerTick = 16;
    const uint GoldenRatio = 0x9E3779B1, FallbackSeedMask = 0xA341316C;

    public static WeatherWorldState CreateDefaultClear(float interval = NaturalCheckInterval) =>
        new() { naturalCheckRemainingSeconds = interval };

    /// <param name="forcedSeed">Without one, the storm's seed comes from the number of the frame.</param>
    public static WeatherStartResult TryStart(
        ref WeatherWorldState state, WeatherProfileId profileId, WeatherSource source, float durationSeconds,
        uint? forcedSeed = null)
    {
        if (profileId != WeatherProfileId.Thunderstorm) return WeatherStartResult.UnsupportedProfile;
        if (!IsPositive(durationSeconds)) return WeatherStartResult.InvalidState;
        if (state.IsActive) return WeatherStartResult.AlreadyActive;

        uint seed = EnsureNonZero(forcedSeed ?? ((uint)Clock.Frame * GoldenRatio) ^ (uint)(durationSeconds * 1000));
        state = new()
        {
            active = 1,
            profileId = profileId,
            source = source,
            revision = state.revision + 1,
            seed = seed,
            rngState = new XorShift32(seed).State,
            durationSeconds = durationSeconds,
            naturalCheckRemainingSeconds = state.naturalCheckRemainingSeconds,
        };
        return WeatherStartResult.Started;
    }

    public static bool TryStop(ref WeatherWorldState state)
    {
        if (!state.IsActive) return false;
        state = new()
        {
            revision = state.revision + 1,
            seed = state.seed,
            rngState = state.rngState,
            thunderSequence = state.thunderSequence,
            naturalCheckRemainingSeconds = state.naturalCheckRemainingSeconds,
        };
        return true;
    }

    /// <summary>A storm that had run out is over; a running one goes on.</summary>
    public static WeatherWorldState ApplyLoadedState(WeatherWorldState loaded, float interval = NaturalCheckInterval)
    {
        loaded.revision++;
        if (!IsPositive(loaded.naturalCheckRemainingSeconds)) loaded.naturalCheckRemainingSeconds = interval;
        if (!loaded.IsActive) return loaded with { profileId = WeatherProfileId.None, elapsedSeconds = 0, durationSeconds = 0 };

        bool hasRunOut = loaded.durationSeconds > 0 && loaded.durationSeconds <= loaded.elapsedSeconds;
        return hasRunOut || loaded.profileId != WeatherProfileId.Thunderstorm
            ? CreateDefaultClear(interval) with { revision = loaded.revision }
            : loaded with { source = WeatherSource.SaveRestore };
    }

    /// <summary>From 0 to 1; 0 in clear weather.</summary>
    public static float NormalizedProgress(in WeatherWorldState state) =>
        state.IsActive && state.durationSeconds > 0 ? Scalar.Clamp01(state.elapsedSeconds / state.durationSeconds) : 0;

    /// <summary>Counts down to the next chance of a storm, even during one. Returns whether a storm has begun.</summary>
    public static bool TickNatural(ref WeatherWorldState state, float deltaTime, WeatherProfile profile)
    {
        if (!IsPositive(deltaTime)) return false;
        bool hasBegun = false;
        state.naturalCheckRemainingSeconds -= deltaTime;
        for (int check = 0; check < MaxNaturalLoopsPerTick && state.naturalCheckRemainingSeconds <= 0; check++)
        {
            state.naturalCheckRemainingSeconds += profile.naturalCheckInterval;
            if (!state.IsActive) hasBegun = ThrowForAStorm(ref state, profile);
        }
        if (state.naturalCheckRemainingSeconds <= 0) state.naturalCheckRemainingSeconds = profile.naturalCheckInterval;
        return hasBegun;
    }

    /// <summary>Moves a running storm on, and adds the thunder that it decides on to <paramref name="outEvents"/>.</summary>
    public static void TickActive(
        ref WeatherWorldState state, float deltaTime, WeatherProfile profile, float authorityWorldTime,
        List<WeatherPendingThunder> outEvents)
    {
        if (!state.IsActive || !IsPositive(deltaTime)) return;
        state.elapsedSeconds += deltaTime;
        if (state.elapsedSeconds >= state.durationSeconds)
        {
            TryStop(ref state);
            return;
        }

        var random = CreateRng(state);
        uint checksDue = (uint)(state.elapsedSeconds / profile.thunderCheckTick);
        for (; state.thunderCheckIndex < checksDue; state.thunderCheckIndex++)
        {
            SampleThunder(ref state, ThunderKind.Far, profile.farThunderProbabilityCurve,
                profile.farThunderDelayMin, profile.farThunderDelayMax);
            SampleThunder(ref state, ThunderKind.Near, profile.nearThunderProbabilityCurve,
                profile.nearThunderDelayMin, profile.nearThunderDelayMax);
        }
        state.rngState = random.State;

        void SampleThunder(ref WeatherWorldState state, ThunderKind kind, Curve chance, float delayMin, float delayMax)
        {
            if (random.NextFloat() >= WeatherProfile.Sample01(chance, NormalizedProgress(state))) return;
            state.thunderSequence++;
            uint visualSeed = EnsureNonZero(random.NextUInt() - 1);
            float time = random.NextFloat(delayMin, delayMax) + authorityWorldTime;
            outEvents.Add(new(state.revision, state.thunderSequence, kind, time, visualSeed));
        }
    }

    static bool ThrowForAStorm(ref WeatherWorldState state, WeatherProfile profile)
    {
        if (state is { seed: 0, rngState: 0 })
            state.seed = EnsureNonZero(FallbackSeedMask ^ ((state.revision + 1) * GoldenRatio));
        var random = CreateRng(state);
        bool isStormy = random.NextFloat() < profile.naturalChance;
        state.rngState = random.State;
        if (isStormy)
            TryStart(ref state, WeatherProfileId.Thunderstorm, WeatherSource.Natural, profile.durationSeconds, state.rngState);
        return isStormy;
    }

    static XorShift32 CreateRng(in WeatherWorldState state) =>
        new(state.rngState != 0 ? state.rngState : EnsureNonZero(state.seed));

    static uint EnsureNonZero(uint value) => Math.Max(value, 1);

    static bool IsPositive(float value) => float.IsFinite(value) && value > 0;
}
