using System.Xml.Linq;

namespace Thornveil;

/// <summary>The entries and rewards of the encyclopedia.</summary>
public sealed class CollectionTable
{
    readonly Dictionary<int, CollectionDefinition> definitions = [], itemIndex = [], creatureIndex = [];
    readonly ILookup<CollectionCategory, CollectionDefinition> categoryIndex;

    public CollectionTable(XDocument? entries, XDocument? rewards)
    {
        foreach (var row in LooseRow.In(entries)) Add(CollectionDefinition.Parse(row));
        categoryIndex = Entries.Where(entry => entry.Enable && entry.ShowInList)
            .OrderBy(entry => entry.Sort).ThenBy(entry => entry.Id).ToLookup(entry => entry.Category);
        Rewards = [.. LooseRow.In(rewards).Select(CollectionRewardDefinition.Parse)
            .Where(reward => reward is { Id: > 0, RequiredCount: > 0, Enable: true }).DistinctBy(reward => reward.Id)
            .OrderBy(reward => reward.Sort).ThenBy(reward => reward.Id)];
    }

    /// <summary>Disabled ones too.</summary>
    public IEnumerable<CollectionDefinition> Entries => definitions.Values;

    public IReadOnlyList<CollectionRewardDefinition> Rewards { get; }

    public int Version => Entries.Select(entry => entry.Version).Concat(Rewards.Select(reward => reward.Version)).Append(1).Max();

    public static CollectionTable Load() =>
        new(Load("CollectionData", "图鉴系统将保持空配置。"), Load("CollectionRewardData", "图鉴奖励将保持空配置。"));

    public CollectionDefinition? OfItem(int itemId) => itemIndex.GetValueOrDefault(itemId);

    public CollectionDefinition? OfCreature(int creatureId) => creatureIndex.GetValueOrDefault(creatureId);

    public IEnumerable<CollectionDefinition> Listed(CollectionCategory category) => categoryIndex[category];

    static XDocument? Load(string table, string consequence)
    {
        var document = LooseRow.Load(table);
        if (document is null) Debug.LogWarning($"未找到 {table}.xml，{consequence}");
        return document;
    }

    void Add(CollectionDefinition entry)
    {
        if (entry.Id < 1 || entry.ItemIds.Length == 0 || !definitions.TryAdd(entry.Id, entry))
        {
            Debug.LogWarning($"图鉴配置无效或 ID 重复：{entry.Id}");
            return;
        }
        if (!entry.Enable) return;

        var (index, kind) = entry.IsCreature ? (creatureIndex, "生物") : (itemIndex, "物品");
        foreach (int id in entry.ItemIds)
            if (!index.TryAdd(id, entry)) Debug.LogWarning($"{kind} {id} 重复映射图鉴，保留首条配置。");
    }
}
