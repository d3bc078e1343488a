using Engine.Time;
using ThornveilWorldSystem;

namespace Thornveil.Network;

/// <summary>Every game runs its own clock, and the host sets the others now and then.</summary>
public sealed class WorldClockSync : RoomSubject
{
    public const float WorldTimeSyncInterval = 5;

    Interval reminder = new(WorldTimeSyncInterval);

    static WorldTimeSystem WorldClock => World.GetSystem<WorldTimeSystem>();

    protected internal override void Begin() =>
        FromHost<H2R_WorldTime>(now => WorldClock.SetWorldTime(Math.Max(0, now.WorldTime)));

    protected internal override void OnFrame()
    {
        if (IsHost && reminder.Tick(Clock.Delta)) Room.SendToRoom(new H2R_WorldTime(WorldClock.WorldTime, WorldClock.WorldDay));
    }
}
