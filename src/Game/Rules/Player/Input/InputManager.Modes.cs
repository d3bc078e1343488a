namespace Thornveil;

// The two modes, presses on the world itself, and the actions that only the interface can carry out.
public sealed partial class InputManager
{
    public event Action<bool>? onDigTileModeChange, onBuildModeChange;

    /// <summary>With the place on the screen.</summary>
    public event Action<Vector2>? onLongPressInBuildMode, onBeginPressInBuildMode, onKeepPressInBuildMode, onEndPressInBuildMode;

    /// <summary>A control of the action was pressed. It comes while the game is paused, too.</summary>
    public event Action<GameAction>? ActionPressed;

    /// <summary>True while the tile stick digs tiles, false while it digs walls.</summary>
    public bool DigTileMode
    {
        get;
        set
        {
            if (field == value) return;
            field = value;

            // The lesson ends where it began: a new player who is left digging walls fells no tree.
            if (value) GuideStep.Complete(GuideStep.MAIN_GUIDE_DIG_MODE);
            onDigTileModeChange?.Invoke(value);
        }
    } = true;

    public bool BuildMode
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            onBuildModeChange?.Invoke(value);
        }
    }

    /// <summary>Where in the world a pointer last went down or up.</summary>
    public Vector2 WorldTouchPos { get; set; }

    /// <summary>A pointer was released on the world since the item handler last looked.</summary>
    public bool HasWorldClickThisFrame { get; set; }

    /// <summary>He wants to mount or dismount. Whoever acts on it clears it.</summary>
    public bool TryMountThisFrame { get; set; }

    public void OnBeginPressInBuildMode(Vector2 screenPoint) => RaiseInBuildMode(onBeginPressInBuildMode, screenPoint);

    public void OnLongPressInBuildMode(Vector2 screenPoint) => RaiseInBuildMode(onLongPressInBuildMode, screenPoint);

    public void OnKeepPressInBuildMode(Vector2 screenPoint) => RaiseInBuildMode(onKeepPressInBuildMode, screenPoint);

    public void OnEndPressInBuildMode(Vector2 screenPoint) => RaiseInBuildMode(onEndPressInBuildMode, screenPoint);

    public void Press(GameAction action) => ActionPressed?.Invoke(action);

    void RaiseInBuildMode(Action<Vector2>? press, Vector2 screenPoint)
    {
        if (BuildMode && !IsGameplayInputLocked) press?.Invoke(screenPoint);
    }
}
