using ThornveilFortressGuardianSystem;
using static Thornveil.Network.C2H_GameEvent;

namespace Thornveil.Network;

/// <summary>The fight with the guardian, which anybody may begin but only the host declares.</summary>
public sealed class GuardianSync : RoomSubject
{
    static FortressGuardianSystem Guardian => World.GetSystem<FortressGuardianSystem>();

    protected internal override void Begin()
    {
        OnReport<GuardianReport.WakeWanted>(wish => Room.SendToHost(new SpecialEvent_ActivateGuard(wish.BossUnitId)));
        FromGuest<SpecialEvent_ActivateGuard>((guest, wish) => Guardian.RequestActivation(guest.UnitId, wish.BossUnitId));

        OnReport<GuardianReport.Encounter>(fight => Room.SendToRoom(Describe(fight.BossUnitId, fight.Active)));
        FromHost<H2R_GameEvent>(told =>
        {
            if (told.EventType == GameEvent_FortressGuardian)
                Guardian.ApplyNetworkEncounter((uint)MathF.Round(told.EventTime), active: told.EventState != 0);
        });
        FromGuest<C2H_GameEvent>(PassOn);
    }

    protected internal override void OnGuestReady(Guest guest)
    {
        if (Guardian.TryGetEncounterSnapshot(out uint bossUnitId, out bool active))
            Room.SendTo(guest, Describe(bossUnitId, active));
    }

    static H2R_GameEvent Describe(uint bossUnitId, bool active) =>
        new(GameEvent_FortressGuardian, Convert.ToByte(active), bossUnitId);

    /// <summary>Events of other kinds travel by the same message.</summary>
    void PassOn(Guest guest, C2H_GameEvent told)
    {
        if (told.EventType == GameEvent_WeatherReserved)
            Log.WarningOnce($"[NetGameManager] 拒绝客户端天气伪造 eventType={told.EventType} uid={guest.Uid}");
        else if (told.EventType == GameEvent_FortressGuardian)
            Log.WarningOnce($"[NetGameManager] 拒绝客户端要塞遭遇伪造 eventType={told.EventType} uid={guest.Uid}");
        else if (told.EventType is not (GameEvent_InvincibleDebug or GameEvent_HostStays))
            Room.SendToRoom(new H2R_GameEvent(told.EventType, told.EventState, told.EventTime));
    }
}
