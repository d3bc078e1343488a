using Thornveil.Network;

namespace ThornveilTileSystem;

/// <summary>
/// Steps the cells in which water or lava may have to move. A cell that has not changed sleeps and
/// costs nothing.
/// </summary>
[In<TileGroup>, After<TilePlaceSystem>]
public sealed class LiquidWaterUpdateSystem : TileSystem
{
    readonly Query awake = new Query().All<LiquidActiveComponent>();
    readonly Query wet = new Query().Any<LiquidWaterComponent, LiquidLavaComponent>();
    readonly List<Cell> cells = [];

    LiquidStep? step;
    bool runsLeftward;

    /// <summary>Liquid has fallen into a pool of the same liquid: where on the surface, and how high the wave is.</summary>
    public event Action<Vector2, float>? Splashed;

    protected override void Update(TileGrid grid)
    {
        if (!NetGameManager.HasAuthority)
        {
            // A guest is told every level: his own steps would not end where the host's do.
            foreach (var entity in awake.Snapshot())
            {
                ShowAsFallingOrStill(grid[entity], LiquidKind.Water);
                ShowAsFallingOrStill(grid[entity], LiquidKind.Lava);
                Entities.Remove<LiquidActiveComponent>(entity);
            }
            return;
        }
        if (step?.Grid != grid) Enter(grid);
        if (awake.IsEmpty) return;

        cells.Clear();
        foreach (var entity in awake) cells.Add(grid[entity]);

        // Of two cells that pour into the same, the first is served first; taking turns favours neither side.
        runsLeftward = !runsLeftward;
        if (runsLeftward) ReverseEachRow();
        step!.Run(cells, Splashed);
    }

    /// <summary>A level does not say whether it falls. With space below it does, and is drawn as a stream.</summary>
    void ShowAsFallingOrStill(Cell cell, LiquidKind liquid)
    {
        var below = cell.Below;
        bool falls = below is { Exists: true, IsFullBlock: false } && below.EffectiveVolume(liquid) < byte.MaxValue;
        int level = cell.EffectiveVolume(liquid);
        byte still = (byte)(falls ? 0 : level);
        cell.WriteLiquids(liquid == LiquidKind.Water ? still : cell.Water, liquid == LiquidKind.Lava ? still : cell.Lava);
        cell.Pour(liquid, level - still - cell.Poured(liquid));
        if (falls && level > 0 && below.Held(liquid) > 0) LiquidStep.Splash(Splashed, below, level);
    }

    /// <summary>The pools of a new or loaded world take part in the first step, or they would hang in the air.</summary>
    void Enter(TileGrid grid)
    {
        step = new(grid);
        foreach (var cell in wet) Entities.Add<LiquidActiveComponent>(cell);
    }

    void ReverseEachRow()
    {
        for (int first = 0, end = 0; first < cells.Count; first = end)
        {
            while (end < cells.Count && cells[end].I == cells[first].I) end++;
            cells.Reverse(first, end - first);
        }
    }
}
