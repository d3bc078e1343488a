using Thornveil.Network;
using ThornveilWorldSystem;

namespace ThornveilWeather;

/// <summary>Makes the weather where this device decides, and tells the room.</summary>
[In<WeatherGroup>]
public sealed class WeatherSimulationSystem : EntitySystem
{
    /// <summary>Seconds after which the room is told again although nothing has changed.</summary>
    public const float StormHeartbeat = 5, ClearHeartbeat = 30;

    const float LongestStep = 0.25f;

    readonly List<WeatherPendingThunder> newThunder = new(capacity: 8);

    protected override void OnUpdate()
    {
        if (!WeatherApi.IsAuthority() || !(Time.Delta > 0)) return;
        var weather = WeatherApi.Weather;
        var profile = WeatherProfileProvider.GetThunderstorm();
        float step = Math.Min(Time.Delta, LongestStep);
        float now = World.GetSystem<WorldTimeSystem>().PlayWorldTime;

        newThunder.Clear();
        WeatherSimulationCore.TickNatural(ref weather.State, step, profile);
        WeatherSimulationCore.TickActive(ref weather.State, step, profile, now, newThunder);
        foreach (var thunder in newThunder)
        {
            // The sky flickers once before the bolt.
            float flash = thunder.kind == ThunderKind.Near ? profile.nearLightningDuration : 0;
            weather.Thunder.Add(thunder with { flashRemaining = flash });
            NetGameManager.Instance?.Report(new WeatherReport.Thunder(thunder));
        }

        weather.Sync.dirtyImmediate |= newThunder.Count > 0 || weather.Sync.lastBroadcastRevision != weather.State.revision;
        TickNetworkHeartbeat(ref weather.Sync, weather.State, now, step);
    }

    static void TickNetworkHeartbeat(ref WeatherNetSyncState sync, in WeatherWorldState state, float now, float step)
    {
        if (NetGameManager.Instance is not { } room) return;
        sync.stateHeartbeatRemaining -= step;
        bool isDue = sync.stateHeartbeatRemaining <= 0;
        if (!isDue && !sync.dirtyImmediate) return;

        room.Report(new WeatherReport.State(state, now));
        sync.lastBroadcastRevision = state.revision;
        sync.dirtyImmediate = false;
        if (isDue) sync.stateHeartbeatRemaining = state.IsActive ? StormHeartbeat : ClearHeartbeat;
    }
}
