using static Thornveil.TurfGrowthRules;

namespace ThornveilTileSystem;

/// <summary>Makes the ground around a changed tile a candidate for growth, and flattens grass under a new block.</summary>
[In<TileGroup>, After<TileChangeSystem>, Before<TileChangeEventSystem>]
public sealed class TurfLinkUpdateSystem : TileSystem
{
    [Gate] readonly Query changed = new Query().All<TileChangeEventComponent>();

    protected override void Update(TileGrid grid)
    {
        if (!TurfGrowthSystem.GrowsIn(World)) return;
        foreach (var entity in changed)
        {
            var center = grid[entity];
            for (int up = -1; up <= 1; up++)
                for (int right = -1; right <= 1; right++)
                    Visit(center.Offset(up, right));
        }
    }

    static void Visit(Cell cell)
    {
        if (!IsGrowthState(cell.Type, cell.State) || cell.Has<TilePlaceComponent>()) return;
        if (cell.State == StateGrass && cell.Above.IsFullBlock) TrySchedule(cell, StateTurf);
        if (!cell.Has<TurfLazyComponent>()) cell.Add<TurfLazyComponent>();
    }
}
