namespace Thornveil;

/// <summary>What a condition of an achievement counts.</summary>
public enum AchievementConditionType
{
    CraftItem = 1, SmeltItem, OwnItem, ObtainItem, EquipItem, PlaceItem, KillCreature, CompleteQuest,
    LearnMagicCount, OwnMagicLevel, ChargeMagic, TriggerBuff, RideCreature, ValidRoom, DigTile,
}

/// <summary>Where the game reports the deeds that achievements count.</summary>
public sealed class AchievementService : MonoSingle<AchievementService>
{
    /// <summary>The kind of deed, what it concerns (or 0), and the number.</summary>
    public event Action<AchievementConditionType, int, int>? Reported;

    /// <summary>Something was built in this row and column, which may have made a room.</summary>
    public event Action<int, int>? RoomRecheckRequested;

    public void Report(AchievementConditionType type, int targetId, int count = 1)
    {
        if (count > 0) Reported?.Invoke(type, targetId, count);
    }

    public void ReportPlacedItem(int itemId, int tileI, int tileJ)
    {
        if (itemId <= 0) return;
        Report(AchievementConditionType.PlaceItem, itemId);
        RoomRecheckRequested?.Invoke(tileI, tileJ);
        QuestTaskProxy.Report(TaskType.UseItem, itemId);
    }

    public void RefreshMagicState(MagicProxy magics)
    {
        var learned = magics.itemMagicModelList;
        Report(AchievementConditionType.LearnMagicCount, 0, learned.Count);
        Report(AchievementConditionType.OwnMagicLevel, 0, learned.Select(magic => magic.MagicData.Lv).Append(0).Max());
    }
}
