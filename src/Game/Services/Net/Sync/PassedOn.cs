namespace Thornveil.Network;

/// <summary>Messages that this game neither sends nor heeds. A host passes them on for the versions that do.</summary>
public sealed class PassedOn : RoomSubject
{
    protected internal override void Begin()
    {
        FromGuest<C2H_DigEvent>((_, told) => Room.SendToRoom(new H2R_DigEvent(told)));
        FromGuest<C2H_StopSoundEffect>((_, told) => Room.SendToRoom(new H2R_StopSoundEffect(told)));
        FromGuest<C2H_FXSpawn>((_, told) => Room.SendToRoom(new H2R_FXSpawn(told)));
        FromGuest<C2H_FXUpdate>((_, told) => Room.SendToRoom(new H2R_FXUpdate(told)));
        FromGuest<C2H_FXRemove>((_, told) => Room.SendToRoom(new H2R_FXRemove(told)));
        FromGuest<C2H_EntityMessage>((_, told) =>
        {
            // Only to a player: a message from a pile would be taken for the host's grant.
            if (Room.OwnerOf(told.TargetUnitId) is not { } target || target.UnitId != told.TargetUnitId) return;

            // One who has a reliable channel would not heed it, and a flood of them would push his grants out.
            if (!Room.Subject<Dealings>().With(target).IsShared) Room.SendTo(target, new H2P_EntityMessage([told]));
        });
    }
}
