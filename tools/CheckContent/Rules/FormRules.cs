using Thornveil.WorldGeneration;

namespace CheckContent;

/// <summary>Every row can be read, no key occurs twice, and nothing relies on a reader's leniency.</summary>
sealed class FormRules : IRules
{
    /// <summary>Tables that are checked by their columns rather than as records.</summary>
    static readonly string[] KeyedById =
    [
        "CraftingData", "CraftingTagData", "AlchemyData", "AlchemyTagData", "FurnaceData", "FuelData", "MineAreaChestData",
        "QuestTaskData", "AchievementData", "AchievementConditionData", "CollectionData", "CollectionRewardData",
    ];

    public void Check(Inspection content)
    {
        Records<PlayerData>();
        Records<CreatureData>();
        Records<CreatureSkillData>();
        Records<NatureCreateData>();
        Records<BulletData>();
        Records<EffectData>();
        Records<AudioData>();
        Records<BiomeData>();
        Records<BuffData>();
        Records<BuffLevelData>();
        Records<TagData>();
        Records<ConsumableData>();
        Records<MagicData>();
        Records<CoordinateData>();
        Records<EquipmentData>();
        Records<ItemData>();
        Records<WallData>(key: "type");
        Records<TileData>(key: "state");
        Records<MiniMapData>(key: "state");
        Records<ItemSourceInfo>("ItemSourceData");
        Records<ShopData>("LvShopData");
        Records<ShopData>("MatShopData");
        Records<RuneStoneActivateInfo>("RuneStoneActivateData");
        foreach (string table in KeyedById) CheckTable(content, table, "id", row => row["id"].Int());
        CheckTable(content, "CraftingSubTagData", "subId", row => (row["tagId"].Int(), row["subId"].Int()));
        CheckTable(content, "FilterData", "name", row => row["name"].Text);
        CheckTable(content, "UnitBodyData", "prefabUrl", row => row["prefabUrl"].Text);

        CheckTable(content, "CreatureDeathFxCatalog", "id", row => row["id"].Int());
        CheckTable(content, "StructureSignData", "j", row => StructureSignData.Parse(row) with { Text = "" });

        void Records<T>(string? table = null, string key = "id") where T : ITableRecord<T> =>
            CheckTable(content, table ?? typeof(T).Name, key, row => T.Parse(row).Id);
    }

    static void CheckTable<TKey>(Inspection content, string table, string keyColumn, Func<TableRow, TKey> keyOf)
    {
        var seen = new HashSet<TKey>();
        content.ForEachRow(table, row =>
        {
            var key = keyOf(row);
            content.Require(seen.Add(key), row[keyColumn], $"{key} is the key of an earlier row too");
            foreach (var cell in row.Columns.Select(column => row[column]))
                content.Require(!IsMisspeltTrue(cell), cell, $"\"{cell.Text}\" reads as false; write \"true\"");
        });
    }

    static bool IsMisspeltTrue(TableCell cell) =>
        !cell.Flag() && cell.Text.Trim().Equals("true", StringComparison.OrdinalIgnoreCase);
}
