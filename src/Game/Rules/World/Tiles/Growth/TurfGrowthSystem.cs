using Thornveil.MapEditor;
using Thornveil.Network;
using static Thornveil.TurfGrowthRules;

namespace ThornveilTileSystem;

/// <summary>Ten times a second looks at a handful of candidates: each spreads its turf, grows its own, or loses it.</summary>
[In<TileGroup>, After<TilePlaceSystem>]
public sealed class TurfGrowthSystem : TileSystem
{
    const float TickInterval = 0.1f;
    const int ProcessCountOnce = 16;

    /// <summary>Turf climbs one cell, but creeps up to three down a cliff.</summary>
    static readonly CellOffset[] SpreadOffsets =
    [
        new(1, -1), new(1, 1), new(0, -1), new(0, 1), new(-1, -1), new(-1, 1),
        new(-2, -1), new(-2, 1), new(-3, -1), new(-3, 1), new(-2, 0), new(-3, 0),
    ];

    readonly Query lazy = new Query().All<TurfLazyComponent, TileInitedComponent>()
        .None<TilePartComponent, TileTypeChangeComponent, TileStateChangeComponent>()
        .None<TileDigComponent, TilePlaceComponent>();

    readonly List<Entity> candidates = [];
    readonly List<CellOffset> untried = [];
    float timer;
    int lazyIndex = -1;
    uint tick;

    /// <summary>Guests are told of the host's turf, and a map in the editor stays as it is drawn.</summary>
    internal static bool GrowsIn(World world) => NetGameManager.HasAuthority && !WorldTileContextResolver.IsEditorWorld(world);

    protected override void Update(TileGrid grid)
    {
        if (!GrowsIn(World)) return;
        timer += Time.Delta;
        if (timer < TickInterval) return;
        timer %= TickInterval;

        lazy.CopyTo(candidates);
        if (candidates.Count == 0) lazyIndex = -1;
        else tick++;

        for (int k = 0; k < Math.Min(candidates.Count, ProcessCountOnce); k++)
        {
            if (lazyIndex < 0 || lazyIndex >= candidates.Count) lazyIndex = candidates.Count - 1;
            Examine(grid[candidates[lazyIndex]], k);
            lazyIndex--;
        }
    }

    void Examine(Cell cell, int placeInBatch)
    {
        if (!IsGrowthState(cell.Type, cell.State)) cell.Remove<TurfLazyComponent>();
        else if (cell.GetOrDefault<TurfLazyComponent>().primed == 0) cell.Add(new TurfLazyComponent(primed: 1));
        else if (!SuitTurfCondition(cell, cell.Type)) Wither(cell);
        else if (!TrySpread(cell, placeInBatch) && cell.State < MaxGrowthState(cell.Type))
            TrySchedule(cell, (byte)(cell.State + 1));
    }

    static void Wither(Cell cell)
    {
        if (cell.State == StateNormal) cell.Remove<TurfLazyComponent>();
        else TrySchedule(cell, StateNormal);
    }

    bool TrySpread(Cell cell, int placeInBatch)
    {
        var random = XorShift32.FromIndex((uint)(cell.J * 19349663 ^ (placeInBatch + 1) ^ cell.I * 73856093) ^ tick);
        untried.Clear();
        untried.AddRange(SpreadOffsets);
        while (untried.Count > 0)
        {
            int pick = random.NextInt(untried.Count);
            var target = cell.Offset(untried[pick].I, untried[pick].J);
            untried.RemoveAt(pick);
            if (SuitTurfCondition(target, cell.Type) && target.State == StateNormal && TrySchedule(target, StateTurf))
                return true;
        }
        return false;
    }
}
