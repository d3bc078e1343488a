using Engine.Time;

namespace Thornveil.Network;

public enum CountdownMode { SelfReconnect, HostOfflineReconnect, HostExited, HostSaving }

/// <summary>What keeps a room from being played. Several things may at once; the player sees the gravest.</summary>
public sealed class RoomTrouble
{
    public const float HostTerminatingDissolveSeconds = 10;

    static readonly CountdownMode[] GravestFirst =
        [CountdownMode.HostExited, CountdownMode.SelfReconnect, CountdownMode.HostOfflineReconnect, CountdownMode.HostSaving];

    readonly Dictionary<CountdownMode, double> deadlines = [];

    public event Action? Changed;

    /// <summary>Null while all is well.</summary>
    public CountdownMode? Current { get; private set; }

    /// <summary>Whole seconds until the current trouble ends the room; 0 when it has no countdown.</summary>
    public int RemainingReconnectSeconds => Current is { } mode and not CountdownMode.HostSaving
        ? (int)Math.Max(0, Math.Ceiling(Math.Round(deadlines[mode] - Clock.Real, digits: 3)))
        : 0;

    public bool HasRunOut => Current is { } mode && Clock.Real >= deadlines[mode];

    /// <summary>One that has begun already keeps its deadline.</summary>
    public void Begin(CountdownMode mode)
    {
        deadlines.TryAdd(mode, Clock.Real + mode switch
        {
            CountdownMode.HostExited => HostTerminatingDissolveSeconds,
            CountdownMode.HostSaving => double.PositiveInfinity,
            _ => GameNetworkManager.ReconnectWindowSeconds,
        });
        Refresh();
    }

    public void End(CountdownMode mode)
    {
        deadlines.Remove(mode);
        Refresh();
    }

    public void Clear()
    {
        deadlines.Clear();
        Refresh();
    }

    void Refresh()
    {
        CountdownMode? gravest = deadlines.Count == 0 ? null : GravestFirst.First(deadlines.ContainsKey);
        if (gravest == Current) return;
        Current = gravest;
        Changed?.Invoke();
    }
}
