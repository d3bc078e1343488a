namespace Thornveil.Network;

public abstract record GuardianReport(uint BossUnitId) : RoomReport
{
    /// <summary>From a guest. The host answers with <c>RequestActivation</c>.</summary>
    public sealed record WakeWanted(uint BossUnitId) : GuardianReport(BossUnitId);

    /// <summary>From the host: a fight has begun or ended. A guest answers with <c>ApplyNetworkEncounter</c>.</summary>
    public sealed record Encounter(uint BossUnitId, bool Active) : GuardianReport(BossUnitId);
}
