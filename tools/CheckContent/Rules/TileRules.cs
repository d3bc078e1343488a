using static Thornveil.WallTypeConst;

namespace CheckContent;

sealed class TileRules : IRules
{
    /// <summary>What the generator puts behind the ground.</summary>
    static readonly int[] NaturalWalls = [NatureMud, NatureStone, NatureSnowStone, NatureMossStone];

    /// <summary>Baobab, the rune stones, bed, dresser, table, bench and stable are placed with their footprints.</summary>
    static readonly int[] LargeTiles = [30048, 240001, 240003, 240005, 240007, 170000, 190001, 190004, 200001, 200012];

    public void Check(Inspection content)
    {
        var tiles = Keys.OfTiles(content);
        var items = Keys.Of(content, "ItemData");
        var creatures = Keys.Of(content, "CreatureData");
        var onMinimap = Keys.OfTiles(content, "MiniMapData");

        tiles.MustHold(content, "the air", 0);
        content.ForEach<TileData>((tile, row) =>
        {
            int plain = ConfigManager.GetTileIdByTypeAndState(tile.Type, 0);
            content.Require(tiles.Ids.Contains(plain), row["type"], "has no row for state 0, on which unknown states fall back");
            if (tile.Id == 0) CheckAir(content, tile, row);
            else onMinimap.Resolve(content, row["state"], tile.Id);
            CheckFootprint(content, tile, row);

            var update = tile.UpdateInfo;
            var cell = row.Optional("updateInfo");
            if (update.Type == TileUpdateType.Grow) tiles.Resolve(content, cell, update.First);
            if (update.Type == TileUpdateType.Nest) creatures.Resolve(content, cell, update.First);
            if (update.Type == TileUpdateType.Fruit) items.Resolve(content, cell, update.Second);
            content.Require(Enum.IsDefined(update.Type), cell, $"there is no kind {update.Type}");
            DropRules.Check(content, row, tile.DropItems, tile.DropRandomItems);
        });

        content.ForEach<MiniMapData>((colour, row) =>
        {
            tiles.Resolve(content, row["state"], colour.Id);
            content.Require(colour.Color != default, row["colorR"], "black stands for a tile without a colour");
        });
        content.ForEach<WallData>((wall, row) => content.Require(
            !(wall.Transparent && NaturalWalls.Contains(wall.Type)), row["transparent"], "the sky would shine into every cave"));
        content.ForEachRow("RuneStoneActivateData", row => tiles.Resolve(content, row["state"], Keys.TileIdOf(row)));
    }

    static void CheckAir(Inspection content, TileData air, TableRow row)
    {
        content.Require(!air.IsFullBlock, row["isFullBlock"], "nothing could fall through the air");
        content.Require(air.Transparent, row["transparent"], "no wall would show behind the air");
        content.Require(air.Intransparency > 0, row["intransparency"], "light would run to the edge of the world");
        content.Require(air.ColliderSize == Vector2.Zero, row["colliderSize"], "the air must not collide");
    }

    static void CheckFootprint(Inspection content, TileData tile, TableRow row)
    {
        content.Require(tile.IsCrossTile || !LargeTiles.Contains(tile.Id), row["crossTile"],
            "this tile must cover several cells");
        if (!tile.IsCrossTile) return;
        var offsets = tile.OccupationData?.Offsets ?? [];
        content.Require(offsets is [(0, 0), ..], row.Optional("occupation"), "must begin with the root, 0:0");
        content.Require(offsets.Distinct().Count() == offsets.Length, row.Optional("occupation"), "names a cell twice");
    }
}

static class DropRules
{
    public static void Check(Inspection content, TableRow row, IEnumerable<ItemDrop> sure, IEnumerable<RandomItemDrop> byChance)
    {
        content.Require(sure.All(drop => drop.Min >= 0 && drop.Min <= drop.Max), row["dropItem"], "is item:least:most");
        content.Require(byChance.All(drop => drop is { Count: > 0, Threshold: >= 0 and < 1 }), row["dropRandomItem"],
            "is item:count:chance of getting nothing, which must be below 1");
    }
}
