namespace Thornveil;

/// <summary>The character's chain of quests. Only the last one gains progress; claiming its reward unlocks the next.</summary>
public sealed class QuestTaskProxy : ProxyBase
{
    /// <summary>With the quest and null when it reaches its target; with it and the next when its claim unlocks one.</summary>
    public const string Evt_TaskComplete = "QuestTaskProxy.TaskComplete";

    /// <summary>With the quest that has made progress, or after a claim with <see cref="displayModel"/>.</summary>
    public const string Evt_TaskUpdate = "QuestTaskProxy.TaskUpdate";

    public const int RecordSize = 9;

    readonly List<QuestTaskModel> modelList = [];

    public static QuestTaskProxy Instance => GetProxy<QuestTaskProxy>();

    /// <summary>The current quest; null until a character has been read.</summary>
    public QuestTaskModel? lastModel => modelList.LastOrDefault();

    /// <summary>The first whose reward waits, or else the current one.</summary>
    public QuestTaskModel? displayModel => modelList.Find(quest => quest.IsClaimable) ?? lastModel;

    static AchievementService Achievements => AchievementService.Instance;

    /// <summary>The one way to report a deed. Kills and finds are passed on to the achievements and the encyclopedia.</summary>
    /// <param name="value">The item or creature that it concerns, or 0.</param>
    public static void Report(TaskType type, int value = 0, int count = 1)
    {
        if (type == TaskType.Kill_Npc)
        {
            Achievements.Report(AchievementConditionType.KillCreature, value, count);
            if (count > 0) CollectionService.Instance.ReportCreatureKilled(value);
        }
        else if (type == TaskType.GetItem)
        {
            Achievements.Report(AchievementConditionType.ObtainItem, value, count);
            CollectionService.Instance.ReportItemObtained(value, count);
        }

        if (ItemProxy.IfPresent is not { } bag) return;
        Instance.Advance(type, value, count);
        if (type == TaskType.GetItem) Instance.Advance(TaskType.HaveItem, value, bag.GetItemCount(value));
    }

    /// <summary>Null while it is locked.</summary>
    public QuestTaskModel? GetModel(int taskId) => modelList.Find(quest => quest.id == taskId);

    /// <summary>Pays first, so the reward never counts for the next quest. A full bag leaves it to be claimed later.</summary>
    public bool TryClaim(int taskId)
    {
        if (GetModel(taskId) is not { IsClaimable: true } quest) return false;
        foreach (var (itemId, _) in quest.info.Rewards)
        {
            if (ConfigSafe.TryGetValidItem(itemId, out _)) continue;
            Debug.LogError($"任务奖励引用无效道具，taskId = {taskId}, itemId = {itemId}");
            return false;
        }
        if (!InventoryReceive.TryReceiveRewards(quest.info.Rewards)) return false;
        SignRewardGeted(taskId);
        return true;
    }

    public void SignRewardGeted(int taskId)
    {
        if (GetModel(taskId) is not { } quest)
        {
            Debug.LogError("逻辑错误：任务未解锁情况下，不能领取奖励。");
            return;
        }

        quest.rewardGeted = true;
        int nextId = QuestTaskInfoProvider.Instance.GetNext(taskId).Id;
        bool unlocksNext = quest == lastModel && nextId != 0;
        if (unlocksNext) modelList.Add(new(nextId));
        PostNotification(Evt_TaskUpdate, displayModel);
        if (unlocksNext) PostNotification(Evt_TaskComplete, quest, lastModel);
    }

    /// <summary>The bytes of "task.sav".</summary>
    public byte[] Write()
    {
        using var file = ByteBuffer.Allocate(modelList.Count * RecordSize);
        foreach (var quest in modelList) file.WriteInt(quest.id).WriteInt(quest.count).WriteBool(quest.rewardGeted);
        return file.GetWriteBytes();
    }

    /// <summary>Null for a character who has begun no quest.</summary>
    public void Read(byte[]? bytes)
    {
        modelList.Clear();
        using var file = ByteBuffer.Allocate(bytes ?? []);
        while (file.ReadableBytes() >= RecordSize)
            modelList.Add(new(file.ReadInt()) { count = file.ReadInt(), rewardGeted = file.ReadBool() });
        if (file.ReadableBytes() > 0) Debug.LogWarning($"task.sav 末尾有 {file.ReadableBytes()} 个字节不成记录，已忽略。");
        if (modelList.Count == 0) modelList.Add(new(QuestTaskInfoProvider.FirstId));

        var completed = modelList.FindAll(quest => quest.completed);
        Achievements.Batch(() =>
        {
            foreach (var quest in completed) Achievements.SetCurrent(AchievementConditionType.CompleteQuest, quest.id, 1);
            Achievements.SetCurrent(AchievementConditionType.CompleteQuest, 0, completed.Count);
        });
    }

    protected override void OnCreate() => cache = true;

    void Advance(TaskType type, int value, int count)
    {
        if (lastModel is not { completed: false } quest || quest.info.Type != type) return;
        if (type != TaskType.UseMagic && !quest.info.MatchValue(value)) return;

        quest.count = type == TaskType.HaveItem ? count : quest.count + count;
        if (quest.completed)
        {
            Achievements.Report(AchievementConditionType.CompleteQuest, quest.id);
            PostNotification(Evt_TaskComplete, quest, null);
        }
        PostNotification(Evt_TaskUpdate, quest);
    }
}
