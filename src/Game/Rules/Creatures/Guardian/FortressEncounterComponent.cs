namespace ThornveilCreatureComponent;

/// <summary>On one entity of its own: the fight with the guardian, as every peer knows it.</summary>
public struct FortressEncounterComponent : IComponent
{
    public uint bossUnitId;

    /// <summary>From the guardian's waking until it falls or goes home.</summary>
    public bool active;

    public uint revision;
    public Rect arenaRect;
    public float weatherSeconds;
    public bool rewardIssued;
}
