namespace Thornveil;

/// <summary>What the player wants of his figure, whichever device he says it with.</summary>
public sealed partial class InputManager
{
    /// <summary>Null before the start and while a world is being left.</summary>
    public static InputManager? Instance => MainManager.Instance?.InputManager;

    public static bool IsGameplayInputLocked => WorldEntryWarmupGate.Active;

    /// <summary>The move stick, each axis from -1 to 1.</summary>
    public Vector2 MoveVector { get => IsGameplayInputLocked ? Vector2.Zero : field; set; }
}
