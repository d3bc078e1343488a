namespace Thornveil;

/// <summary>What a quest counts.</summary>
public enum TaskType
{
    GetItem = 1,

    /// <summary>Never reported: the bag is counted whenever the item is picked up.</summary>
    HaveItem = 2,
    UseItem = 21,
    Sleep = 22,
    Open_HeCheng = 41,
    Kill_Npc = 51,
    UseMagic = 100,
    FindARuneStone = 101,
}

/// <summary>A quest. The one with the next id follows it.</summary>
public sealed record QuestTaskInfo : ITableRecord<QuestTaskInfo>
{
    public int Id { get; init; }
    public TaskType Type { get; init; }
    public string Title { get; init; } = "";

    /// <summary>The items or creatures that count; with none, any does.</summary>
    public IReadOnlyList<int> Values { get; init; } = [];

    public int CompleteCount { get; init; }
    public IReadOnlyList<ItemAmount> Rewards { get; init; } = [];
    public string IconAtlas { get; init; } = "";
    public string Icon { get; init; } = "";

    /// <summary>A row without one is described by its type.</summary>
    public string Desc { get => field == "" ? GetDesc(Values.FirstOrDefault(), CompleteCount) : field; init; } = "";

    public static QuestTaskInfo Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        Type = (TaskType)row["type"].Int(),
        Title = row["title"].Text,
        Values = row.Optional("value").Ints(':'),
        CompleteCount = row["completeCount"].Int(),
        Rewards = row["reward"].List(ItemAmount.Parse),
        IconAtlas = row.Columns.Contains("iconAtlas") ? row["iconAtlas"].Text : AtlasName.Item,
        Icon = row["icon"].Text,
        Desc = row["desc"].Text,
    };

    public bool MatchValue(int value) => Values.Count == 0 || Values.Contains(value);

    static string NameOf(int itemId) => ConfigSafe.TryGetValidItem(itemId, out var item) ? item.NameKey : "道具";

    string GetDesc(int value, int count) => Type switch
    {
        TaskType.GetItem => $"获得{NameOf(value)}×{count}",
        TaskType.UseItem => $"使用{NameOf(value)}×{count}",
        TaskType.Sleep => count > 1 ? $"在床上睡{count}觉" : "在床上睡一觉",
        TaskType.Open_HeCheng => count > 1 ? $"打开合成菜单{count}次" : "打开合成菜单",
        TaskType.Kill_Npc => $"杀死{count}个{ConfigSafe.GetCreatureDisplayName(value)}",
        TaskType.UseMagic => "使用一次魔法",
        _ => $"不支持的默认任务描述 taskType={Type} taskValue={value} taskCompleteCount={count}",
    };
}

public sealed class QuestTaskInfoProvider() : TableProvider<QuestTaskInfo>("QuestTaskData")
{
    public const int FirstId = 1;

    public static QuestTaskInfoProvider Instance => XmlFacade.Instance.Get<QuestTaskInfoProvider>();

    public QuestTaskInfo GetFirst() => Get(FirstId);

    public QuestTaskInfo GetNext(int id) => Get(GetNextId(id));

    public static int GetNextId(int taskId) => taskId + 1;

    /// <summary>In the order in which they are given.</summary>
    public override QuestTaskInfo[] GetWholeList() => [.. base.GetWholeList().OrderBy(quest => quest.Id)];
}
