namespace Thornveil;

/// <summary>
/// Holds gameplay back while a world is being entered: input, thinking, spawning, and at first even unit creation.
/// </summary>
[ResetWithGame(nameof(End))]
public static class WorldEntryWarmupGate
{
    /// <summary>Whatever is being held down at this moment should be let go.</summary>
    [ResetWithGame] public static event Action? Begun;

    public static bool Active { get; private set; }
    public static bool UnitCreationAllowed { get; private set; } = true;

    public static void Begin()
    {
        Active = true;
        UnitCreationAllowed = false;
        Begun?.Invoke();
    }

    public static void AllowUnitCreation() => UnitCreationAllowed = true;

    public static void End()
    {
        Active = false;
        UnitCreationAllowed = true;
    }
}
