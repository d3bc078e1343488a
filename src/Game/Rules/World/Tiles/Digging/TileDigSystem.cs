namespace ThornveilTileSystem;

/// <summary>
/// Empties the cells of a dug tile and scatters what it gives and what it held. Asked in frame N, gone
/// in N + 2.
/// </summary>
[In<TileGroup>, After<TileChangeSystem>]
public sealed class TileDigSystem : TileSystem
{
    const float GhoulChance = 0.75f;
    const short GhoulKind = CreatureIDConst.GHOUL - UnitType.CREATURE;

    [Gate] readonly Query requests = new Query().All<TileDigComponent>();

    protected override void Update(TileGrid grid)
    {
        foreach (var entity in requests.Snapshot())
            if (TryAnswer(grid[entity], Entities.Get<TileDigComponent>(entity))) Entities.Remove<TileDigComponent>(entity);
    }

    /// <summary>False when the request must wait for another change to come through.</summary>
    bool TryAnswer(Cell cell, TileDigComponent request)
    {
        bool isGoneAlready = cell.IsEmpty || cell.Effective.Type == TileTypeConst.Empty;
        if (isGoneAlready) return true;

        if (cell.Root != cell)
        {
            Commands.Add(cell.Root.Entity, request);
            return true;
        }

        Cell[] cells = cell.Data.IsCrossTile ? [.. CrossTileLinks.CellsOf(cell)] : [cell];
        if (cells.Any(covered => covered.IsChanging)) return false;

        // What a guest is taking out at this moment would be spilled as well.
        if (World.FindSystem<ContainerSyncSystem>()?.IsLentToGuest(cell) == true) return false;
        foreach (var covered in cells) covered.RequestChange(TileTypeConst.Empty, TileStateConst.Empty);

        // Bytes that wait beside a placement belong to the tile that is coming.
        bool isMakingSpace = cell.TryGet(out TilePlaceComponent placement);
        byte[]? contents = isMakingSpace ? cell.GetOrDefault<TileExtraDataComponent>().data : cell.OwnExtraData;

        // A plant that is felled at the very moment it grows must not stand up again.
        if (request.dropItem && placement is { force: true, digDropsWhenRemoving: false }) cell.EndPlacement();

        if (request.dropItem) Scatter(cell.Data, cells, contents, request.contentsLast);
        if (cell.TileId == TileIds.TombStone && contents is null && !cell.Has<TileMadeByPlayerComponent>()) DisturbGrave(cell);
        return true;
    }

    void Scatter(TileData tile, Cell[] cells, byte[]? contents, bool contentsLast)
    {
        var drops = Drops;
        bool hasThrown = false;
        drops.Play(tile.DestroyAudio, cells[0].Corner);

        foreach (var (itemId, least, most) in tile.DropItems)
            if (itemId != 0) ThrowSingly(itemId, drops.Random.NextInt(least, most + 1));

        foreach (var (itemId, count, threshold) in tile.DropRandomItems)
            if (threshold < drops.Random.NextFloat() && itemId != 0) ThrowSingly(itemId, count);

        if (tile.DropExtra && contents is not null)
            foreach (var pile in StacksIn(tile, contents)) Throw(pile, lasts: contentsLast || tile.Id == TileIds.TombStone);

        if (hasThrown) drops.PlayItemPop(cells[0].Corner);

        void ThrowSingly(int itemId, int count)
        {
            for (int n = 0; n < count; n++) Throw(new(itemId, 1));
        }

        // Whoever breaks a grave, its owner may still be on his way back.
        void Throw(ItemUnitComponent pile, bool lasts = false)
        {
            var from = cells[drops.Random.NextInt(cells.Length)].Center;
            if (pile.itemId == 0) return;
            if (lasts) drops.ThrowPersistent(pile, from);
            else drops.Throw(pile, from);
            hasThrown = true;
        }
    }

    /// <summary>A chest spills its records as they are stored, not as its panel would arrange them.</summary>
    static IEnumerable<ItemUnitComponent> StacksIn(TileData tile, byte[] contents) =>
        (tile.Type is TileTypeConst.Chest or TileTypeConst.MultipleContainer
            ? new TileChestData(contents)
            : TileExtraDataBase.CreateTileExtraData(tile.Type, contents))?.Piles() ?? [];

    /// <summary>Under a tombstone that is not a player's may lie a ghoul, if the ground is deep enough to rise from.</summary>
    void DisturbGrave(Cell grave)
    {
        if (Drops.Random.NextFloat() >= GhoulChance || !grave.Below.IsFullBlock || !grave.Below.Below.IsFullBlock) return;
        Commands.Create(new UnitCreateComponent
        {
            unitType = UnitType.CREATURE,
            unitKind = GhoulKind,
            unitPos = grave.Center with { Y = grave.I },
            info = UnitManager.GetSummonRiseCreatureInfo(),
            local = true,
        });
    }
}
