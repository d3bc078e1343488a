namespace CheckContent;

/// <summary>Quests, achievements and the encyclopedia ask only for what exists, and the encyclopedia has all of it.</summary>
sealed class ProgressionRules : IRules
{
    const int CreatureCategory = 9;

    public void Check(Inspection content)
    {
        var items = Keys.Of(content, "ItemData");
        var creatures = Keys.Of(content, "CreatureData");
        CheckQuests(content, items, creatures);
        CheckAchievements(content, items, creatures);
        CheckEncyclopedia(content, items, creatures);
    }

    static void CheckEncyclopedia(Inspection content, Keys items, Keys creatures)
    {
        // Large furniture and creatures have the same ids; the category tells them apart.
        var listedItems = new Keys("CollectionData", []);
        var listedCreatures = new Keys("CollectionData", []);
        content.ForEachRow("CollectionData", row =>
        {
            bool isCreature = row["category"].Int() == CreatureCategory;
            var (known, listed) = isCreature ? (creatures, listedCreatures) : (items, listedItems);
            foreach (int id in row["itemIds"].Ints())
            {
                known.Resolve(content, row["itemIds"], id);
                content.Require(listed.Ids.Add(id), row["itemIds"], $"{id} is in an earlier row too");
            }
        });
        content.ForEachRow("ItemData", row => listedItems.Resolve(content, row["id"]));
        content.ForEachRow("CreatureData", row => listedCreatures.Resolve(content, row["id"]));
        content.ForEachRow("CollectionRewardData", row => content.Require(
            row["requiredCount"].Int() <= content.Rows("CollectionData").Count, row["requiredCount"], "can never be reached"));
    }

    static void CheckQuests(Inspection content, Keys items, Keys creatures)
    {
        content.ForEachRow("QuestTaskData", row =>
        {
            content.Require(row["id"].Int() == row.Number, row["id"], "the chain is numbered from 1 without gaps");
            content.Require(row["completeCount"].Int() > 0, row["completeCount"], "must be above 0");
            var type = (TaskType)row["type"].Int();
            content.Require(Enum.IsDefined(type), row["type"], "is unknown");
            var counted = type == TaskType.Kill_Npc ? creatures : items;
            foreach (int id in row["value"].Ints(':')) counted.Resolve(content, row["value"], id);
            foreach (var reward in row["reward"].List(ItemAmount.Parse)) items.Resolve(content, row["reward"], reward.ItemId);
        });
    }

    static void CheckAchievements(Inspection content, Keys items, Keys creatures)
    {
        var withCondition = Keys.Of(content, "AchievementConditionData", "achievementId");
        var places = new HashSet<int>();
        content.ForEachRow("AchievementData", row =>
        {
            withCondition.Resolve(content, row["id"]);
            content.Require(row["sort"].Int() > 0 && places.Add(row["sort"].Int()), row["sort"], "must be above 0 and unique");
            content.Require(row["reward"].List(ItemAmount.Parse).Length == 1, row["reward"], "must be exactly one item");
        });

        var quests = Keys.Of(content, "QuestTaskData");
        var buffs = Keys.Of(content, "BuffData");
        var tiles = Keys.OfTiles(content);
        content.ForEachRow("AchievementConditionData", row =>
        {
            var type = (AchievementConditionType)row["type"].Int();
            content.Require(Enum.IsDefined(type), row["type"], "is unknown");
            var targets = type switch
            {
                AchievementConditionType.KillCreature => creatures,
                AchievementConditionType.RideCreature => creatures.Or(items),
                AchievementConditionType.CompleteQuest => quests,
                AchievementConditionType.TriggerBuff => buffs,
                AchievementConditionType.DigTile => tiles,
                AchievementConditionType.OwnMagicLevel => Keys.Of(content, "MagicData", "lv"),
                _ => items,
            };
            targets.Resolve(content, row["targetId"]);
            foreach (int id in row["targetIds"].Ints()) targets.Resolve(content, row["targetIds"], id);
        });
    }
}
