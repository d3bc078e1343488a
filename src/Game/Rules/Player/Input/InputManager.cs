namespace Thornveil;

/// <summary>
/// What the player wants of his figure, whichever device he says it with. Sticks, keys and mouse write here; the player's
/// systems read. This file: the four sticks and the jump.
/// </summary>
public sealed partial class InputManager : IManager
{
    /// <summary>Null before the start and while a world is being left.</summary>
    [ResetWithGame]
    public static InputManager? Instance { get; internal set; }

    public static bool IsGameplayInputLocked => WorldEntryWarmupGate.Active || IsPaused;

    /// <summary>A menu has stopped the game.</summary>
    [ResetWithGame]
    public static bool IsPaused { get; internal set; }

    public Vector2 MoveVector { get => UnlessLocked(field); private set => field = UnlessLocked(value); }
    public Vector2 AttackVector { get => UnlessLocked(field); private set => field = UnlessLocked(value); }
    public Vector2 ItemVector { get => UnlessLocked(field); private set => field = UnlessLocked(value); }
    public Vector2 TileVector { get => UnlessLocked(field); private set => field = UnlessLocked(value); }

    public bool AttackPointerDown { get; set; }
    public bool ItemPointerDown { get; set; }

    /// <summary>Asked for, and not yet seen by the movement.</summary>
    public bool Jump { get; set; }

    /// <summary>
    /// The exact point of the world that a stick aims at, when a mouse works it. A thumb gives only a direction.
    /// </summary>
    public Vector2? PointedAt { get; set; }

    public void Init()
    {
        Debug.Log("Init InputManager");
        WorldEntryWarmupGate.Begun += CancelActiveGameplayInput;
    }

    public void Dispose()
    {
        Debug.Log("Dispose InputManager");
        WorldEntryWarmupGate.Begun -= CancelActiveGameplayInput;
    }

    public void MoveJoyStickVector(Vector2 vector)
    {
        MoveVector = vector;
        if (MoveVector != Vector2.Zero) GuideStep.Complete(GuideStep.MAIN_GUIDE_MOVE_JOY);
    }

    public void AttackJoyStickVector(Vector2 vector) => AttackVector = vector;

    public void OnAttackJoyStickDown()
    {
        if (IsGameplayInputLocked) return;
        AttackPointerDown = true;
        GuideStep.Complete(GuideStep.MAIN_GUIDE_ATTACK_JOY);
    }

    public void OnAttackJoyStickUp() => AttackPointerDown = false;

    public void ItemJoyStickVector(Vector2 vector)
    {
        ItemVector = vector;
        if (ItemVector != Vector2.Zero) GuideStep.Complete(GuideStep.MAIN_GUIDE_ITEM_JOY);
    }

    public void OnItemJoyStickDown() => ItemPointerDown |= !IsGameplayInputLocked;

    public void OnItemJoyStickUp() => ItemPointerDown = false;

    public void TileJoyStickVector(Vector2 vector)
    {
        TileVector = vector;
        if (TileVector != Vector2.Zero) GuideStep.Complete(GuideStep.MAIN_GUIDE_TILE_JOY);
    }

    public void TouchJumpBtn()
    {
        if (IsGameplayInputLocked) return;
        Jump = true;
        GuideStep.Complete(GuideStep.MAIN_GUIDE_JUMP);
    }

    public void ResetJumpBtn() => Jump = false;

    /// <summary>Lets go of everything, so that nothing that is held lasts into a pause. The modes stay.</summary>
    public void CancelActiveGameplayInput()
    {
        MoveVector = AttackVector = ItemVector = TileVector = Vector2.Zero;
        AttackPointerDown = ItemPointerDown = Jump = HasWorldClickThisFrame = false;
        PointedAt = null;
    }

    static Vector2 UnlessLocked(Vector2 vector) => IsGameplayInputLocked ? Vector2.Zero : vector;
}
