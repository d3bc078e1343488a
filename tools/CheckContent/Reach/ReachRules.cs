using static Thornveil.AchievementConditionType;

namespace CheckContent;

/// <summary>
/// Every world by itself lets a character have every item, and finish the quests, each with no more help than the rewards
/// before it. The worlds together let an account unlock every achievement and every counted entry of the encyclopedia.
/// </summary>
sealed class ReachRules(Inspection content, IReadOnlyList<WorldStock> worlds)
{
    public void Check()
    {
        foreach (var world in worlds)
        {
            string where = $"in the world of seed {world.Seed}";
            var reached = new Reach(content, world);
            content.ForEachRow("ItemData", row =>
                content.Require(reached.Items.Contains(row["id"].Int()), row["id"], $"cannot be had {where}"));
            CheckQuests(reached, where);
        }

        var reach = new Reach(content, worlds);
        int finishedQuests = CheckQuests(reach, "in any world");
        content.ForEachRow("AchievementConditionData", row =>
            content.Require(CanMeet(row, reach, finishedQuests), row["targetId"], "cannot be reached in any world"));
        content.ForEachRow("CollectionData", row =>
            content.Require(!row["countProgress"].Flag() || CanFind(row, reach), row["itemIds"], "cannot be found in any world"));
    }

    static bool CanFinish(QuestTaskInfo quest, Reach reach) => quest.Type switch
    {
        TaskType.GetItem or TaskType.HaveItem or TaskType.UseItem => reach.Items.Any(quest.MatchValue),
        TaskType.Kill_Npc => reach.Creatures.Any(quest.MatchValue),
        TaskType.Sleep => reach.HasTileOf(TileTypeConst.Bed),
        TaskType.UseMagic => reach.Spells.Any(),
        TaskType.FindARuneStone => reach.HasRuneStone(),
        TaskType.Open_HeCheng => true,
        _ => false,
    };

    static bool CanMeet(TableRow condition, Reach reach, int finishedQuests)
    {
        int[] targets = [condition["targetId"].Int(), .. condition["targetIds"].Ints()];
        int required = condition["requiredCount"].Int();
        return (AchievementConditionType)condition["type"].Int() switch
        {
            CraftItem => AnyOf(reach.Crafted),
            SmeltItem => AnyOf(reach.Smelted),
            OwnItem or ObtainItem or EquipItem or PlaceItem => AnyOf(reach.Items),
            KillCreature => AnyOf(reach.Creatures),
            RideCreature => AnyOf(reach.Creatures) || AnyOf(reach.Items.Where(id => !ConfigManager.IsTile(id))),
            CompleteQuest => targets is [0] ? finishedQuests >= required : targets.Min() <= finishedQuests,
            LearnMagicCount => reach.Spells.DistinctBy(spell => spell.Kind).Count() >= required,
            OwnMagicLevel => reach.Spells.Any(spell => spell.Lv >= (targets is [0] ? required : targets.Min())),
            ChargeMagic => AnyOf(reach.Spells.Where(reach.CanRecharge).Select(spell => spell.Id)),
            TriggerBuff => AnyOf(reach.Buffs),
            DigTile => AnyOf(reach.Cells),
            ValidRoom => reach.HasTileOf(TileTypeConst.Door) && reach.Items.Any(ConfigManager.IsWall)
                && AchievementRoomValidator.Furnishings.All(piece =>
                    reach.Items.Contains(ConfigManager.GetTileIdByTypeAndState(piece.Type, piece.State))),
            _ => false,
        };

        bool AnyOf(IEnumerable<int> reached) => reached.Any(id => targets is [0] || targets.Contains(id));
    }

    static bool CanFind(TableRow entry, Reach reach) => entry["itemIds"].Ints().Any(id =>
        entry["category"].Int() == (int)CollectionCategory.Creature
            ? reach.Creatures.Contains(id)
            : reach.Items.Contains(id) || reach.Cells.Contains(id));

    /// <summary>Returns how far the chain can be followed.</summary>
    int CheckQuests(Reach reach, string where)
    {
        int finished = 0;
        foreach (var row in content.Rows("QuestTaskData"))
        {
            var quest = QuestTaskInfo.Parse(row);
            bool canFinish = CanFinish(quest, reach);
            content.Require(canFinish, row["value"], $"cannot be reached {where}");
            if (!canFinish) break;
            reach.Give(quest.Rewards);
            finished++;
        }
        return finished;
    }
}
