namespace Thornveil.WorldGeneration;

/// <summary>Something a mine's chest may hold. The count stays below its maximum, unless that equals the minimum.</summary>
public sealed record MineAreaChestData : ITableRecord<MineAreaChestData>
{
    public int Id { get; init; }
    public int ItemId { get; init; }
    public int ItemCountMin { get; init; }
    public int ItemCountMax { get; init; }
    public float Probability { get; init; }

    public static MineAreaChestData Parse(TableRow row)
    {
        var item = ItemDrop.Parse(row["itemInfo"]);
        return new()
        {
            Id = row["id"].Int(),
            ItemId = item.ItemId,
            ItemCountMin = item.Min,
            ItemCountMax = Math.Max(item.Min, item.Max),
            Probability = row["probability"].Float(),
        };
    }
}

/// <summary>Fills the chests of the mines, one after the other, from a stream of its own.</summary>
sealed class MineLoot(Table<MineAreaChestData> table, XorShift32 random)
{
    /// <summary>Each slot gets one try, and no item comes twice, so the finds lie scattered over the chest.</summary>
    public byte[] FillChest()
    {
        var chest = new TileChestData();
        var candidates = table.Values.ToList();
        for (int slot = 0; slot < ConfigManager.Mine_AREA_CHEST_RANDOM_COUNT && candidates.Count > 0; slot++)
        {
            var find = candidates[(int)(random.NextFloat() * candidates.Count)];
            if (random.NextFloat() >= find.Probability) continue;
            chest.AddItem(find.ItemId, random.NextInt(find.ItemCountMin, find.ItemCountMax), slot);
            candidates.Remove(find);
        }
        return chest.InCode();
    }
}
