namespace ThornveilTileSystem;

/// <summary>
/// Makes new bytes a tile's own, tells its view, and throws out the fruit that a plant has lost. Bytes that come
/// together with a new tile wait until it stands.
/// </summary>
[In<TileGroup>, After<TileChangeSystem>]
public sealed class TileExtraDataChangeSystem : TileSystem
{
    /// <summary>Fruit falls out of the crown, not out of the roots.</summary>
    const float CrownHeight = 2;

    [Gate]
    readonly Query waiting = new Query().All<TileExtraDataChangeComponent>()
        .None<TilePlaceComponent, TileTypeChangeComponent>();

    protected override void Update(TileGrid grid)
    {
        foreach (var entity in waiting.Snapshot())
        {
            var cell = grid[entity];
            if (cell.IsEmpty) cell.Remove<TileExtraDataChangeComponent>();
            else Apply(cell, cell.GetOrDefault<TileExtraDataComponent>().data, cell.OwnExtraData ?? []);
        }
    }

    void Apply(Cell cell, byte[]? oldBytes, byte[] newBytes)
    {
        cell.CommitExtraData();
        cell.Grid.Journal?.Records.Note(cell);
        if (cell.Data.GenFruits && !new TileFruitData(newBytes).HasFruit) DropFruit(cell, new(oldBytes));

        if (cell.Has<HaveEcsObject>()) Commands.Add<ReRenderTileSignComponent>(cell.Entity);
        else Tiles.ViewOf(cell)?.ChangeExtraData(newBytes);
    }

    void DropFruit(Cell plant, TileFruitData fruit)
    {
        if (!fruit.HasFruit) return;

        // The count may come from a file or another player: never more than such a plant can bear.
        long count = Math.Min(fruit.fruitItemCount, plant.Data.UpdateInfo.First);
        for (int n = 0; n < count; n++) Drops.Throw((int)fruit.fruitItemId, 1, plant.Center with { Y = plant.I + CrownHeight });
        Drops.PlayItemPop(plant.Center);
    }
}
