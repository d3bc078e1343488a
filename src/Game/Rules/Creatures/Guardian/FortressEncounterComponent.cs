namespace ThornveilCreatureComponent;

/// <summary>On one entity of its own: the fight with the guardian, as every peer knows it.</summary>
public struct FortressEncounterComponent : IComponent
{
    public uint bossUnitId;

    /// <summary>From the guardian's waking until it falls or goes home.</summary>
    public bool active;

    /// <summary>How many fights have begun.</summary>
    public uint revision;

    public Rect arenaRect;
}
