namespace CheckContent;

sealed class RecipeRules : IRules
{
    const int MaxInputs = 8, CraftingGroups = 5, GroupsWithSubTags = 3, Hottest = 3;

    public void Check(Inspection content)
    {
        var items = content.Table<ItemData>();
        foreach (string table in new[] { "CraftingData", "AlchemyData", "FurnaceData" })
            content.ForEachRow(table, row => CheckRecipe(content, row, items));
        CheckGroups(content, items);
        CheckFurnace(content);

        content.ForEachRow("MineAreaChestData", row =>
        {
            var loot = ItemDrop.Parse(row["itemInfo"]);
            content.Require(loot.Min > 0 && loot.Min < loot.Max, row["itemInfo"], "is item:least:one more than the most");
            content.Require(row["probability"].Float() is > 0 and <= 1, row["probability"], "must be above 0 and at most 1");
        });
    }

    static void CheckRecipe(Inspection content, TableRow row, Table<ItemData> items)
    {
        var inputs = row["input"].List(ItemAmount.Parse);
        var output = ItemAmount.Parse(row["output"]);
        content.Require(inputs.Length is > 0 and <= MaxInputs, row["input"], $"takes 1 to {MaxInputs} entries");
        content.Require(inputs.All(input => input.Count > 0), row["input"], "counts must be above 0");
        content.Require(!inputs.Any(input => items[input.ItemId] is { IsEquipment: true, StackMax: > 1 }), row["input"],
            "would count durability as pieces");

        var made = items[output.ItemId];
        content.Require(made.IsEquipment || made.IsMagic ? output.Count == made.StackMax : output.Count > 0, row["output"],
            "the count must be above 0, and for gear and spells their stackMax");
    }

    /// <summary>A recipe that falls into no group is shown nowhere.</summary>
    static void CheckGroups(Inspection content, Table<ItemData> items)
    {
        var groups = content.Read("CraftingTagData", row => (Id: row["id"].Int(), Tags: row["tag"].Ints()));
        var subGroups = content.Read("CraftingSubTagData", row => (row["tagId"].Int(), row["subId"].Int()));
        content.Require(groups.Select(group => group.Id).Order().SequenceEqual(Enumerable.Range(1, CraftingGroups)),
            "CraftingTagData", $"must have the ids 1 to {CraftingGroups}");
        content.ForEachRow("CraftingData", row =>
        {
            int[] homes = [.. groups.Where(group => group.Tags.Contains(TagOfOutput(row))).Select(group => group.Id)];
            content.Require(homes.Length == 1, row["output"], "its tag must be in exactly one row of CraftingTagData");
            if (homes is [<= GroupsWithSubTags and var home])
                content.Require(subGroups.Contains((home, row["subTag"].Int())), row["subTag"], "is not in CraftingSubTagData");
        });

        int[] brewable = content.Read("AlchemyTagData", row => row["tag"].Ints()).FirstOrDefault([]);
        content.ForEachRow("AlchemyData", row =>
            content.Require(brewable.Contains(TagOfOutput(row)), row["output"],
                "its tag is not in the first row of AlchemyTagData"));

        int TagOfOutput(TableRow row) => (int)items[row["output"][0].Int()].Tag;
    }

    static void CheckFurnace(Inspection content)
    {
        var takenAtAnyHeat = new HashSet<int>();
        content.ForEachRow("FurnaceData", row =>
        {
            var input = row["input"][0].Int();
            var heat = row["temperature"].Int();
            content.Require(heat is >= 0 and <= Hottest, row["temperature"], $"is 0 to {Hottest}");
            content.Require(!takenAtAnyHeat.Contains(input), row["input"], "an earlier row takes it at any heat");
            if (heat == 0) takenAtAnyHeat.Add(input);
        });

        float longestSmelt = content.Read("FurnaceData", row => row["time"].Float()).Append(0).Max();
        content.ForEachRow("FuelData", row =>
        {
            content.Require(row["temperature"].Int() is >= 1 and <= Hottest, row["temperature"], $"is 1 to {Hottest}");
            content.Require(row["burnTime"].Float() >= longestSmelt, row["burnTime"], "is shorter than the longest smelt");
        });
    }
}
