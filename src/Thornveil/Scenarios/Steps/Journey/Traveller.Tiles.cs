using Engine.Entities;
using Engine.Graphics;
using Engine.Input;
using ThornveilUnitComponent;

namespace Thornveil.Scenarios;

// Digging, picking up, building and using furniture.
sealed partial class Traveller
{
    const int Reach = 2, MaxFramesToDig = 15 * 60, MaxFramesToFall = 60, FramesToTakeEffect = 6;
    const int SpareAttempts = 40, FarthestPile = 14, FarthestSite = 30;

    static readonly int[] Pickaxes = [50000009, 50000007, 50000005, 50000003, 50000001];

    /// <summary>Cells that he has had a go at, so that one that defies him is not tried for ever.</summary>
    readonly HashSet<Cell> tried = [];

    public void Gather(int itemId, int count, int[] tileIds) => Persist(() => Count(itemId) >= count, count + SpareAttempts, () =>
    {
        MakeRoom();
        WieldBestOf(Pickaxes);
        Dig(Approach(cell => tileIds.Contains(cell.TileId) && TileManager.Instance.CanDigTile(cell.I, cell.J)));
        PickUp(itemId);
    }, () => $"he has only {Count(itemId)}");

    public void BreakThrough(Cell[] wall) => Persist(() => wall.All(cell => cell.IsEmpty), wall.Length + SpareAttempts, () =>
    {
        WieldBestOf(Pickaxes);
        tried.Clear();
        Dig(Approach(cell => !cell.IsEmpty && wall.Contains(cell)));
    }, () => "it still stands");

    /// <summary>Fills buckets or bottles.</summary>
    public void Scoop(int emptyId, LiquidKind liquid, int count)
    {
        int left = Count(emptyId) - count;
        Persist(() => Count(emptyId) <= left, count + SpareAttempts, () =>
        {
            MakeRoom();
            Take(emptyId);
            RightClick(Approach(cell => cell.Held(liquid) == byte.MaxValue && cell.IsEmpty));
        }, () => "they stay empty");
    }

    /// <summary>Sets it up on the nearest free ground.</summary>
    public void Build(int itemId)
    {
        int before = Count(itemId);
        if (before == 0) throw new StepFailure($"there is no {itemId} in the bag");
        Persist(() => Count(itemId) < before, SpareAttempts, () =>
        {
            Take(itemId);
            RightClick(Approach(cell => cell is { IsEmpty: true, Water: 0, Below.IsFullBlock: true }
                && TileManager.Instance.CanPlaceTile(cell.I, cell.J, itemId), FarthestSite));
        }, () => "it is still in the bag");
    }

    public void UseNearest(int[] tileIds)
    {
        Recover();
        tried.Clear();
        RightClick(Approach(cell => tileIds.Contains(cell.TileId)));
    }

    /// <summary>Goes to the nearest such cell that has ground beside it.</summary>
    Cell Approach(Func<Cell, bool> isWanted, int farthest = int.MaxValue)
    {
        foreach (var cell in Around(Footing, Math.Min(farthest, Grid.Width)))
        {
            if (!isWanted(cell) || tried.Contains(cell) || !IsLaidOpen(cell)) continue;
            if (PlaceBeside(cell, Reach) is not { } place) continue;
            tried.Add(cell);
            GoTo(place);
            return cell;
        }
        throw new StepFailure($"there is none that he can get at from {Footing}");
    }

    /// <summary>What falls from a block that is walled in cannot be picked up.</summary>
    static bool IsLaidOpen(Cell cell) =>
        cell is not { IsFullBlock: true, Above.IsFullBlock: true, Below.IsFullBlock: true }
        || cell is not { Left.IsFullBlock: true, Right.IsFullBlock: true };

    static void PointAt(Vector2 point) => InputFeed.MoveMouse(Camera.Main!.WorldToScreen(point));

    void Dig(Cell cell)
    {
        int tileId = cell.TileId;
        PointAt(cell.Center);
        player.HoldUntil(GameAction.Dig, IsOver, MaxFramesToDig);

        bool IsOver()
        {
            PointAt(cell.Center);
            return cell.TileId != tileId || IsDead || Vector2.Distance(cell.Center, Body.Center) > 2 * Reach;
        }
    }

    void RightClick(Cell cell) => RightClick(cell.Center);

    void RightClick(Vector2 point)
    {
        PointAt(point);
        player.Hold(GameAction.Use, frames: 1);
        player.Frames(FramesToTakeEffect);
    }

    /// <summary>Steps onto each pile of the item nearby, once it has come down.</summary>
    void PickUp(int itemId)
    {
        player.Frames(FramesToTakeEffect);
        var piles = Entities.Query().All<ItemUnitComponent>().ToList().FindAll(pile =>
            Entities.Get<ItemUnitComponent>(pile).itemId == itemId && DistanceTo(pile) < FarthestPile);
        player.FramesUntil(() => piles.All(HasLanded), MaxFramesToFall);
        foreach (var pile in piles)
        {
            if (IsTaken(pile) || IsDead) continue;
            var lying = Grid.At(Entities.UnitBox(pile).Center);
            if ((DiveTo(lying) ?? PlaceNear(lying, 1)) is not { } place) continue;
            var towards = Entities.UnitBox(pile).Center.X < place.Center.X ? GameAction.Left : GameAction.Right;
            GoTo(place);
            if (!player.FramesUntil(() => IsTaken(pile), FramesToTakeEffect))
                player.HoldUntil(towards, () => IsTaken(pile), 2 * FramesToTakeEffect);
        }
    }

    static bool HasLanded(Entity pile) => IsTaken(pile) || Entities.GetOrDefault<UnitColliderStatusComponent>(pile).Bottom;

    static bool IsTaken(Entity pile) => Entities.GetOrDefault<ItemUnitComponent>(pile).count == 0;

    static float DistanceTo(Entity unit) => Vector2.Distance(Entities.UnitBox(unit).Center, Body.Center);
}
