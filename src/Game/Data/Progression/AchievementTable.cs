using System.Xml.Linq;

namespace Thornveil;

/// <summary>The achievements and their conditions. Mistakes are logged, but the faulty rows stay in use.</summary>
public sealed class AchievementTable
{
    readonly Dictionary<int, AchievementDefinition> definitions;
    readonly ILookup<int, AchievementConditionDefinition> conditionsByAchievement;
    readonly ILookup<(AchievementConditionType, int), AchievementConditionDefinition> eventIndex;

    /// <param name="conditions">Counts only if the first document holds no conditions of its own.</param>
    public AchievementTable(XDocument? achievements, XDocument? conditions = null)
    {
        definitions = RowsOf("Achievement", otherwise: achievements).Where(row => row.Flag("enable", true))
            .Select(AchievementDefinition.Parse).Where(found => found.Id > 0)
            .DistinctBy(found => found.Id).ToDictionary(found => found.Id);
        Ordered = [.. definitions.Values.OrderBy(found => found.Sort).ThenBy(found => found.Id)];
        Conditions = [.. RowsOf("Condition", otherwise: conditions).Select(AchievementConditionDefinition.Parse)
            .Where(condition => condition.Id > 0 && definitions.ContainsKey(condition.AchievementId))];
        conditionsByAchievement = Conditions.ToLookup(condition => condition.AchievementId);
        eventIndex = Conditions.SelectMany(condition => condition.TargetIds, (condition, target) => (condition, target))
            .ToLookup(pair => (pair.condition.Type, pair.target), pair => pair.condition);
        foreach (string mistake in Mistakes()) Debug.LogError(mistake);

        LooseRow[] RowsOf(string name, XDocument? otherwise) =>
            LooseRow.In(achievements, name) is [_, ..] named ? named : LooseRow.In(otherwise);
    }

    public IReadOnlyList<AchievementDefinition> Ordered { get; }
    public IReadOnlyList<AchievementConditionDefinition> Conditions { get; }

    public static AchievementTable Load()
    {
        var achievements = LooseRow.Load("AchievementData");
        if (achievements is null) Debug.LogWarning("未找到 AchievementData.xml，成就系统将保持空配置。");
        return new(achievements, LooseRow.Load("AchievementConditionData"));
    }

    public AchievementDefinition? Find(int achievementId) => definitions.GetValueOrDefault(achievementId);

    public IEnumerable<AchievementConditionDefinition> ConditionsOf(int achievementId) => conditionsByAchievement[achievementId];

    public IEnumerable<AchievementConditionDefinition> ListeningOn(AchievementConditionType type, int targetId) =>
        eventIndex[(type, targetId)];

    IEnumerable<string> Mistakes()
    {
        HashSet<int> seen = [];
        foreach (var (id, _, type, targetIds, _, _) in conditionsByAchievement.SelectMany(group => group))
        {
            if (!seen.Add(id)) yield return $"成就条件ID重复：{id}";
            if (!Enum.IsDefined(type)) yield return $"成就条件类型无效：conditionId={id} type={type}";
            if (targetIds.Length > 1 && targetIds.Contains(0)) yield return $"备选目标不能混用聚合目标0：conditionId={id}";
        }
        foreach (var achievement in Ordered)
            if (!conditionsByAchievement.Contains(achievement.Id)) yield return $"启用成就缺少条件：{achievement.Id} {achievement.Name}";
    }
}
