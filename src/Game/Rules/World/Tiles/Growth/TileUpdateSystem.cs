using Thornveil.Network;

namespace ThornveilTileSystem;

/// <summary>
/// The slow clock of tiles: once a minute saplings may grow, plants bear fruit, and nests open for new
/// creatures.
/// </summary>
[In<TileGroup>, After<TileExtraDataChangeSystem>]
public sealed class TileUpdateSystem : TileSystem
{
    public const float INTERVAL_TIME = 60;

    /// <summary>A new world's saplings all come of age in the same minute, and one frame cannot grow thousands.</summary>
    const int MaxActsAFrame = 8;

    readonly Query living = new Query().All<UpdateInterval, TileInitedComponent>()
        .None<TilePartComponent, TileTypeChangeComponent, TileStateChangeComponent>()
        .None<TileDigComponent, TilePlaceComponent>();

    readonly Queue<Entity> round = new();
    float timer;

    /// <summary>
    /// No save holds the countdowns. After a load each tile acts in the minutes of the world's clock that its place gives
    /// it, so that leaving and coming back neither delays nor hurries it.
    /// </summary>
    public void ResumeAt(float playedSeconds)
    {
        int minute = (int)(playedSeconds / INTERVAL_TIME);
        timer = INTERVAL_TIME - playedSeconds % INTERVAL_TIME;
        round.Clear();
        foreach (var entity in living)
        {
            var cell = Tiles.Grid[entity];
            int period = Math.Max(1, (int)MathF.Ceiling(cell.Data.UpdateInterval / INTERVAL_TIME));
            Entities.Get<UpdateInterval>(entity).interval = (period - (minute + cell.I + cell.J) % period) * INTERVAL_TIME;
        }
    }

    protected override void Update(TileGrid grid)
    {
        if (!NetGameManager.HasAuthority) return;
        timer -= Time.Delta;
        if (timer < 0)
        {
            timer += INTERVAL_TIME;
            foreach (var entity in living) round.Enqueue(entity);
        }

        for (int acts = 0; acts < MaxActsAFrame && round.TryDequeue(out var entity);)
            if (living.Matches(entity) && CountDown(grid[entity])) acts++;
    }

    /// <summary>True when its time had come.</summary>
    bool CountDown(Cell cell)
    {
        float remaining = Entities.Get<UpdateInterval>(cell.Entity).interval - INTERVAL_TIME;
        if (remaining > 0) cell.Add(new UpdateInterval(remaining));
        else if (TryAct(cell, cell.Data.UpdateInfo)) cell.Add(new UpdateInterval(cell.Data.UpdateInterval + remaining));
        return remaining <= 0;
    }

    /// <summary>False when the tile must try again at the next round.</summary>
    static bool TryAct(Cell cell, TileUpdateInfo info)
    {
        switch (info.Type)
        {
            case TileUpdateType.Grow: return TryGrow(cell, grownTileId: info.First);
            case TileUpdateType.Fruit: BearFruit(cell, count: info.First, itemId: info.Second); break;
            case TileUpdateType.Nest: TendNest(cell, creatureId: info.First, maxAlive: info.Second, atATime: info.Third); break;
        }
        return true;
    }

    static void BearFruit(Cell plant, int count, int itemId)
    {
        if (new TileFruitData(plant.ExtraData).fruitItemId != 0) return;
        var fruit = new TileFruitData { fruitItemId = (uint)itemId, fruitItemCount = (uint)count };
        plant.Add(new TileExtraDataChangeComponent(fruit.InCode()));
    }

    static void TendNest(Cell nest, int creatureId, int maxAlive, int atATime)
    {
        if (nest.ExtraData.Length == 0)
        {
            var counters = new TileNestMemberData { creatureId = creatureId, createNum = atATime, createMaxNum = maxAlive };
            nest.Add(new TileExtraDataComponent(counters.InCode()));
        }
        nest.Mark(new TileNestMemberData(nest.ExtraData).openCreate, new TileNestMemberComponent(openCreate: true));
    }

    static bool TryGrow(Cell plant, int grownTileId)
    {
        bool hasSpace = Footprint.For(plant, grownTileId).Cells
            .All(cell => cell.Root == plant || cell is { Exists: true, IsEmpty: true, IsSpokenFor: false });
        if (hasSpace) plant.RequestPlacement(new(grownTileId, force: true));
        return hasSpace;
    }
}
