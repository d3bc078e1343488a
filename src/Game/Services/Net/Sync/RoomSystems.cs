using ThornveilUnitSystem;

namespace Thornveil.Network;

/// <summary>The place in the frame at which what the room has sent reaches the world.</summary>
[In<NetSyncGroup>]
public sealed class NetGameSyncSystem : EntitySystem
{
    protected override void OnUpdate() => NetGameBootstrap.Room?.Drain();
}

/// <summary>What has waited for a unit is done before its first picture.</summary>
[In<UnitLifeGroup>, After<UnitDestroySystem>]
public sealed class NetNewbornSystem : EntitySystem
{
    protected override void OnUpdate() => NetGameBootstrap.Room?.ServeNewborns();
}

/// <summary>Tells the room of the frame that has ended. Unlike the simulation, it never stands still.</summary>
[In<PresentationGroup>(Place.Last)]
public sealed class NetGameTickSystem : EntitySystem
{
    protected override void OnUpdate()
    {
        if (NetGameBootstrap.Room is not { } room || !WorldCtrl.Instance.IsWorldReady) return;

        // Nobody who is joining should wait a frame longer than he must.
        bool isUrgent = !room.Manager.HasWorld || room.Manager.PendingJoiners > 0;

        // A host pauses the room for his last save, and while he has no line. What he heard then would be missing from that save,
        // or never be confirmed; unheard, it remains his guests'.
        bool isDeaf = NetGameManager.HasAuthority && NetGameBootstrap.IsRoomSimulationPaused;
        if (!isDeaf && (isUrgent || !World.GetSystem<SimulationGroup>().Enabled)) room.Drain();

        // A message may have ended the room.
        NetGameBootstrap.Room?.EndFrame();
    }
}
