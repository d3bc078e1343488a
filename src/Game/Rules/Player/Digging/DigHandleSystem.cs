using Thornveil.Network;

namespace ThornveilPlayerSystem;

public enum DigMode : byte { None, Tile, Wall }

/// <summary>Where the local player digs and how far he has got: for the marks, and for the others in a room.</summary>
/// <param name="IsRefused">The cell holds something up, or is part of the world itself.</param>
public readonly record struct DigHandleNetDigSnapshot(DigMode Mode, Cell Cell, float Progress01, bool IsRefused = false);

/// <summary>Turns the tile stick into digging: it finds a cell, counts the time spent on it, and has it dug.</summary>
[In<PlayerActionGroup>, After<BuildHandleSystem>]
public sealed partial class DigHandleSystem : EntitySystem
{
    public const float DefaultWallDigTime = 0.5f;
    public const float MinDigSpeedMultiplier = 0.01f, MaxDigSpeedMultiplier = 100;

    /// <summary>The longest that a guest waits for the host, who digs for him, before he begins anew.</summary>
    const float LongestAnswer = 1;

    [Gate] readonly Query players = LocalPlayer.Living();

    /// <summary>It outlasts a moment in which the aim finds nothing, and so does the time spent on it.</summary>
    Cell? curDigCell;

    /// <summary>Below 0 while a guest waits.</summary>
    float digTimer;

    bool overHalfProgress;

    /// <summary>The last blow has fallen on this tile, which is still there.</summary>
    public event Action<Cell>? TileBroken;

    public DigHandleNetDigSnapshot Snapshot { get; private set; }

    public float GetEquippedDigSpeedMultiplier()
    {
        float speed = World.GetSystem<PlayerDataSystem>().Weapon.DigSpeedMultiplier;
        return speed > 0 ? Math.Clamp(speed, MinDigSpeedMultiplier, MaxDigSpeedMultiplier) : 1;
    }

    /// <summary>The tile stick that digs at this point of the world; null when there is nothing to dig there.</summary>
    public Vector2? StickFor(Vector2 point, bool atTiles)
    {
        if (!players.TryFirst(out var player)) return null;
        var aim = DigAim.Of(Entities, player, atTiles);
        var way = point == aim.Arm ? Vector2.UnitX : Vector2.Normalize(point - aim.Arm);
        return (KeptCell(aim) ?? aim.At(point).Cell) is not null || !FindStatue(aim, way, point).IsNone ? way : null;
    }

    /// <summary>The host has reported this cell. Whoever waited for that may at once dig what has fallen into it since.</summary>
    internal void OnCellReported(Cell cell)
    {
        if (cell == curDigCell) digTimer = MathF.Max(0, digTimer);
    }

    protected override void OnUpdate()
    {
        Snapshot = default;
        if (InputManager.Instance is not { } hub || hub.TileVector == Vector2.Zero || !players.TryFirst(out var player))
        {
            Forget();
            return;
        }

        var aim = DigAim.Of(Entities, player, hub.DigTileMode);
        if (FindStatue(aim, hub.TileVector, hub.PointedAt) is { IsNone: false } statue)
        {
            BreakPetrifiedStatue(statue);
            Forget();
            return;
        }

        var (target, end) = Follow(aim, hub);
        ref var figure = ref Entities.Get<PlayerSpineComponent>(player);
        figure.touchWorldPos = end;
        figure.curArmAction = ArmAction.dig;
        if (target is { } cell) Snapshot = Work(cell, hub.DigTileMode ? DigMode.Tile : DigMode.Wall, player);
    }

    protected override void OnStopRunning()
    {
        Snapshot = default;
        Forget();
    }

    (Cell? Target, Vector2 End) Follow(DigAim aim, InputManager hub)
    {
        if (KeptCell(aim) is { } kept) return (kept, kept.Center);
        return hub.PointedAt is { } point ? aim.At(point) : aim.Along(hub.TileVector);
    }

    /// <summary>A dig that is half done keeps its cell, though the aim wanders.</summary>
    Cell? KeptCell(DigAim aim) =>
        overHalfProgress && curDigCell is { } cell && aim.StillReaches(cell) && CanDig(cell, aim.AtTiles) ? cell : null;

    DigHandleNetDigSnapshot Work(Cell cell, DigMode mode, Entity player)
    {
        bool isTile = mode == DigMode.Tile;
        if (cell != curDigCell || IsGoingAlready(cell, isTile)) return StartOver(cell, mode);
        if (!CanDig(cell, isTile)) return StartOver(cell, mode) with { IsRefused = true };

        float need = (isTile ? cell.Data.DigTime : DefaultWallDigTime) / GetEquippedDigSpeedMultiplier();
        digTimer += Time.Delta;
        if (digTimer >= need)
        {
            if (isTile) CompleteTile(cell, player);
            else PlayerTileEdits.DigWall(cell, isMining: true);
            var over = StartOver(cell, mode);
            if (!NetGameManager.HasAuthority) digTimer = -LongestAnswer;
            return over;
        }

        if (digTimer >= need / 2 && !overHalfProgress)
        {
            overHalfProgress = true;
            if (isTile && cell.Data.GenFruits) TileManager.Instance.TryHarvestTileFruit(cell.I, cell.J);
        }
        return new(mode, cell, MathF.Max(0, digTimer / need));
    }

    void CompleteTile(Cell cell, Entity player)
    {
        TileBroken?.Invoke(cell);
        PlayerTileEdits.DigTile(cell, isMining: true);
        if (cell.Type == TileTypeConst.BeehiveBlock) BeehiveAngerUtil.AgitateNearbyBees(Entities, player, cell.Center);
    }

    DigHandleNetDigSnapshot StartOver(Cell cell, DigMode mode)
    {
        curDigCell = cell;
        digTimer = 0;
        overHalfProgress = false;
        return new(mode, cell, 0);
    }

    void Forget()
    {
        curDigCell = null;
        overHalfProgress = false;
    }

    static bool CanDig(Cell cell, bool isTile) =>
        isTile ? TileManager.Instance.CanDigTile(cell.I, cell.J) : TileManager.Instance.CanDigWall(cell.I, cell.J);

    /// <summary>What was dug stays in its cell for two more frames, and must not count a second time.</summary>
    static bool IsGoingAlready(Cell cell, bool isTile) => isTile
        ? cell.Has<TileDigComponent>() || cell.Has<TileTypeChangeComponent>()
        : cell.Has<WallDigComponent>() || cell.Has<WallTypeChangeComponent>();
}
