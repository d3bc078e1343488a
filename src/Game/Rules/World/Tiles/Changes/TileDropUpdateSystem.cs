using Thornveil.Network;

namespace ThornveilTileSystem;

/// <summary>Makes loose tiles fall, a cell every second frame, through all that can be dug and is not a full block.</summary>
[In<TileGroup>, After<TilePlaceSystem>]
public sealed class TileDropUpdateSystem : TileSystem
{
    readonly Query unsettled = new Query().All<TileDropActiveComponent>();
    bool isResting;

    protected override void Update(TileGrid grid)
    {
        isResting = !isResting;
        if (isResting) return;

        foreach (var entity in unsettled.Snapshot())
            if (TrySettle(grid[entity])) Entities.Remove<TileDropActiveComponent>(entity);
    }

    /// <summary>False when the tile must be looked at again, because the way down is being cleared or taken.</summary>
    static bool TrySettle(Cell cell)
    {
        var below = cell.Below;
        if (!NetGameManager.HasAuthority || !cell.Data.CanDrop || !below.Exists) return true;
        if (cell.IsChanging || below.IsChanging) return false;
        if (cell.Grid.FindRecord(below.Type, below.State) is not { IsFullBlock: false, IsIndestructible: false }) return true;
        if (below.IsSpokenFor) return false;

        if (below.MustBeDug)
        {
            below.Root.Add(new TileDigComponent(dropItem: true));
            return false;
        }

        below.RequestChange(cell.Type, cell.State);
        below.Mark<TileMadeByPlayerComponent>(cell.Has<TileMadeByPlayerComponent>());
        cell.RequestChange(TileTypeConst.Empty, TileStateConst.Empty);
        BreakWhatItHeld(Footprint.Of(cell));
        return true;
    }

    /// <summary>What stood on the tile or clung to it is dug, and so is what that held in turn.</summary>
    static void BreakWhatItHeld(Footprint leaving)
    {
        Cell[] emptied = [.. leaving.Cells];
        foreach (var neighbour in leaving.Above.Concat(leaving.Left).Concat(leaving.Right))
        {
            if (neighbour.IsEmpty || neighbour.Data.IsIndestructible || neighbour.Root.Has<TileDigComponent>()) continue;
            var held = Footprint.Of(neighbour);
            if (TileSupport.CheckTileFitWithOutTileArray(held, emptied)) continue;
            held.Root.Add(new TileDigComponent(dropItem: true));
            BreakWhatItHeld(held);
        }
    }
}
