namespace Thornveil.Tests;

public sealed class QuestTests : GameFixture
{
    const int Slime = 200001;

    static QuestTaskProxy Quests => QuestTaskProxy.Instance;

    [Fact]
    public void AQuestCountsTheBagAndItsRewardWaitsForRoom()
    {
        Quests.Read(null);
        Bag.PickItem(Wood, 5);
        Bag.CostItem(Wood, 4);
        Bag.PickItem(Stone, 20);
        Bag.PickItem(Wood, 8);
        Assert.Equal((9, false), (Quests.lastModel!.count, Quests.TryClaim(1)));

        Bag.PickItem(Wood, 4);
        for (int slot = 0; slot < ItemProxy.CAPACITY; slot++) Bag.SetItem(slot, ItemProxy.CreateItem(Stone, 1));
        Assert.False(Quests.TryClaim(1));

        Bag.RemoveItem(0);
        Assert.Equal([true, false], [Quests.TryClaim(1), Quests.TryClaim(1)]);
        Assert.Equal(5, Bag.GetItemCount(Apple));
        Assert.Equal([0, 0, 0, 1, 0, 0, 0, 13, 1, 0, 0, 0, 2, 0, 0, 0, 0, 0], Quests.Write());
    }

    [Fact]
    public void AQuestThatTheTableLacksIsWrittenBackAndHalfARecordIsLeftOut()
    {
        byte[] whole = [0, 0, 3, 231, 0, 0, 0, 7, 0];
        Quests.Read([.. whole, 0, 0, 0]);
        Assert.Single(Complaints, complaint => complaint.Contains("task.sav"));
        Assert.False(Quests.TryClaim(999));
        Assert.Equal(whole, Quests.Write());
        Assert.Equal("获得道具×3", new QuestTaskInfo { Type = TaskType.GetItem, CompleteCount = 3 }.Desc);
    }

    [Fact]
    public void AKillCountsOnceForTheQuestTheAchievementsAndTheEncyclopedia()
    {
        EnterEmptyWorld();
        Quests.Read([0, 0, 0, 6, 0, 0, 0, 0, 0]);
        Entities.Create(new TaskKillCreatureCpt(Slime));
        Frames(3);
        Assert.Equal(1, Quests.lastModel!.count);
        Assert.Equal([1], AchievementService.Instance.GetProgress(1005)!.Values);
        Assert.Equal(1, CollectionService.Instance.GetCategoryUnlockedCount(CollectionCategory.Creature));
    }
}
