namespace ThornveilWeather;

public enum WeatherStartResult : byte { Started, AlreadyActive, UnsupportedProfile, NotAuthority, InvalidState }

public enum WeatherLocalMode : byte { Unknown, Rain, Snow }

/// <summary>What this device makes of the storm. Two players under different skies see different weather.</summary>
public record struct WeatherLocalRuntime() : IComponent
{
    /// <summary>What is shown, and what the temperature asks for.</summary>
    public WeatherLocalMode localMode = WeatherLocalMode.Rain, targetMode = WeatherLocalMode.Rain;

    /// <summary>How far the one has turned into the other, 0 to 1.</summary>
    public float modeBlend;

    public float temperatureTickAccum;

    /// <summary>Seconds for which a storm that has ended is still seen and heard.</summary>
    public float fadeOutRemaining;

    /// <summary>The latest thunder that was played or passed over. Each storm counts from 1, hence the revision.</summary>
    public uint thunderRevision, lastAppliedThunderSequence;

    /// <summary>The host's clock in the last state that was taken from him.</summary>
    public float lastAuthorityWorldTime;

    /// <summary>1 in pure snow, 0 in pure rain.</summary>
    public readonly float SnowShare => localMode == WeatherLocalMode.Snow ? 1 - modeBlend : modeBlend;

    public readonly bool HasApplied(uint revision, uint sequence) =>
        revision == thunderRevision && sequence <= lastAppliedThunderSequence;

    public void MarkApplied(uint revision, uint sequence)
    {
        if (HasApplied(revision, sequence)) return;
        thunderRevision = revision;
        lastAppliedThunderSequence = sequence;
    }
}

/// <summary>When the host next tells the room of the weather.</summary>
public record struct WeatherNetSyncState() : IComponent
{
    public float stateHeartbeatRemaining = WeatherSimulationSystem.StormHeartbeat;
    public bool dirtyImmediate;
    public uint lastBroadcastRevision;
}

/// <summary>A thunderclap that waits for its time, or whose flash still lights the sky.</summary>
/// <param name="visualSeed">Gives the bolt the same place on every screen; never 0.</param>
public record struct WeatherPendingThunder(
    uint weatherRevision, uint thunderSequence, ThunderKind kind, float scheduledAuthorityWorldTime, uint visualSeed)
    : IListElement
{
    public float flashRemaining;
    public bool presented;
}

/// <summary>The one entity that holds the weather. It lasts as long as the entity world.</summary>
public readonly record struct WeatherSingleton(EntityManager Entities, Entity Entity)
{
    public ref WeatherWorldState State => ref Entities.Get<WeatherWorldState>(Entity);
    public ref WeatherEnvironmentOverride Override => ref Entities.Get<WeatherEnvironmentOverride>(Entity);
    public ref WeatherLocalRuntime Local => ref Entities.Get<WeatherLocalRuntime>(Entity);
    public ref WeatherNetSyncState Sync => ref Entities.Get<WeatherNetSyncState>(Entity);
    public EntityList<WeatherPendingThunder> Thunder => Entities.GetList<WeatherPendingThunder>(Entity);

    /// <summary>Clear skies, and no memory of any storm.</summary>
    public void Reset()
    {
        Entities.Add(Entity, WeatherSimulationCore.CreateDefaultClear());
        Entities.Add(Entity, new WeatherEnvironmentOverride());
        Entities.Add(Entity, new WeatherLocalRuntime());
        Entities.Add(Entity, new WeatherNetSyncState());
        Entities.EnsureList<WeatherPendingThunder>(Entity).Clear();
    }
}

/// <summary>Makes the weather's entity.</summary>
[In<InitializationGroup>]
public sealed class WeatherBootstrapSystem : EntitySystem
{
    public WeatherSingleton Weather { get; private set; }

    /// <summary>False between worlds, when neither rain nor thunder may be seen or heard.</summary>
    public bool IsPresenting { get; set; }

    protected override void OnCreate()
    {
        Weather = new(Entities, Entities.Create());
        Weather.Reset();
        Enabled = false;
    }
}
