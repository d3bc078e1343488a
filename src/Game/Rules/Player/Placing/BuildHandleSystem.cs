using Engine.Graphics;

namespace ThornveilPlayerSystem;

/// <summary>
/// Build mode: a press anywhere on the screen places the selected tile or wall there, and can be taken back. All its work is
/// done in the hub's events and the calls of the interface.
/// </summary>
[In<PlayerActionGroup>, After<PlayerControllerSystem>]
public sealed class BuildHandleSystem : EntitySystem
{
    readonly record struct BuildAction(int I, int J, int ItemId);

    /// <summary>It listens to the hub only while the player lives.</summary>
    [Gate] readonly Query players = LocalPlayer.Living();

    readonly Stack<BuildAction> buildActionList = [];
    readonly Subscriptions listeners = new();

    /// <summary>Who has placed what is in the list. In the next world he is another entity.</summary>
    Entity builder;

    bool longPress, isEnterControlCancelArea;

    /// <summary>Where this press has clicked last: resting on a filled cell, it must not rattle in every frame.</summary>
    Cell? clickedAt;

    public event Action<bool>? onContinueModeChange;

    public Ghost Preview { get; } = new();

    /// <summary>The mode is on, and the player lives to use it.</summary>
    public bool IsBuilding => InputManager.Instance is { BuildMode: true } && !players.IsEmpty;

    /// <summary>A long press places all along its way, and a short one nothing.</summary>
    public bool ContinueMode { get; private set; }

    public void SwitchContinueMode()
    {
        ContinueMode = !ContinueMode;
        onContinueModeChange?.Invoke(ContinueMode);
    }

    public void OnControlCancelAreaPointEnter() => isEnterControlCancelArea = true;

    public void OnControlCancelAreaPointExit() => isEnterControlCancelArea = false;

    /// <summary>The press was taken away before its end: the ghost goes, and nothing is placed.</summary>
    public void CancelPress()
    {
        EndPress();
        isEnterControlCancelArea = false;
    }

    /// <summary>
    /// Digs the last placement out again; it drops like anything that is dug. What stands there instead by now stays.
    /// </summary>
    public void Revoke()
    {
        if (!buildActionList.TryPop(out var last)) return;
        var cell = TileManager.Instance.Grid[last.I, last.J];
        if (!CameFrom(last.ItemId, cell)) return;
        if (!ConfigManager.IsWall(last.ItemId)) PlayerTileEdits.DigTile(cell, isMining: false);
        else if (TileManager.Instance.CanDigWall(cell.I, cell.J)) PlayerTileEdits.DigWall(cell, isMining: false);
    }

    protected override void OnStartRunning()
    {
        if (InputManager.Instance is not { } hub || !players.TryFirst(out var player)) return;
        if (player != builder || !hub.BuildMode) buildActionList.Clear();
        builder = player;
        listeners.Listen(hub, nameof(hub.onBuildModeChange), OnBuildModeChange);
        listeners.Listen(hub, nameof(hub.onLongPressInBuildMode), OnLongPressInBuildMode);
        listeners.Listen(hub, nameof(hub.onKeepPressInBuildMode), OnKeepPressInBuildMode);
        listeners.Listen(hub, nameof(hub.onEndPressInBuildMode), OnEndPressInBuildMode);
    }

    /// <summary>After a pause he can still take back what he has placed.</summary>
    protected override void OnStopRunning()
    {
        EndPress();
        listeners.Dispose();
    }

    void OnBuildModeChange(bool isOn)
    {
        buildActionList.Clear();
        EndPress();
    }

    void OnLongPressInBuildMode(Vector2 screenPoint) => longPress = true;

    void OnKeepPressInBuildMode(Vector2 screenPoint)
    {
        var cell = CellAt(screenPoint);

        // A red ghost over what this very press has just placed would look like a refusal.
        if (Selected() is not { } item || (cell == clickedAt && !PlayerTileEdits.CanPlace(cell, item.ItemId)))
        {
            Preview.Hide();
            return;
        }
        Preview.ShowItem(item.ItemId, cell.Corner, PlayerTileEdits.CanPlace(cell, item.ItemId));
        if (ContinueMode && longPress) Place(item, cell);
    }

    void OnEndPressInBuildMode(Vector2 screenPoint)
    {
        if (!ContinueMode && Selected() is { } item) Place(item, CellAt(screenPoint));
        EndPress();
        if (!ContinueMode) isEnterControlCancelArea = false;
    }

    void EndPress()
    {
        longPress = false;
        clickedAt = null;
        Preview.Hide();
    }

    void Place(ItemModel item, Cell cell)
    {
        int itemId = item.ItemId;
        if (PlayerTileEdits.TryPlace(cell, item)) buildActionList.Push(new(cell.I, cell.J, itemId));
        if (cell != clickedAt) ItemHandleSystem.Click();
        clickedAt = cell;
    }

    /// <summary>
    /// Earth grows grass and a platform becomes a stair, which are states without an item. One that has an item was placed.
    /// </summary>
    static bool CameFrom(int itemId, Cell cell)
    {
        if (ConfigManager.IsWall(itemId)) return cell.WallType == ConfigManager.GetWallTypeById(itemId);
        bool isOfItsType = cell.Type == ConfigManager.GetTileTypeById(itemId);
        return cell.TileId == itemId || (isOfItsType && !ConfigManager.Instance.ItemDataMap.ContainsKey(cell.TileId));
    }

    /// <summary>What a press would place now.</summary>
    ItemModel? Selected() =>
        !isEnterControlCancelArea && ItemProxy.Instance.ItemSelectItem is { IsEmpty: false } item
        && ConfigManager.IsPlaceItem(item.ItemId) ? item : null;

    static Cell CellAt(Vector2 screenPoint) => TileManager.Instance.Grid.At(Camera.Main!.ScreenToWorld(screenPoint));
}
