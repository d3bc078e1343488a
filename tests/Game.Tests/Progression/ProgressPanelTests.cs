using Engine.Interface;
using static Thornveil.AchievementConditionType;

namespace Thornveil.Tests;

public sealed class ProgressPanelTests : HudFixture
{
    static AchievementService Achievements => AchievementService.Instance;

    [Fact]
    public void BannersComeOneAfterTheOtherAndThoseThatWereNotSeenComeAfterANewStart()
    {
        Save();
        Achievements.Report(DigTile, Mud, 10_000);
        Achievements.Report(CraftItem, Pickaxe);
        Assert.Equal([1003, 1004], BannersWithin(8));

        Reenter();
        Assert.Equal([1001], BannersWithin(12));
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void AClaimedRewardOutlastsAGameThatEndsWithoutSaving(bool isDuringASave)
    {
        const int FirstPickaxe = 1001;
        World.GetSystem<ThornveilWorldSystem.GameAutomaticSaveSystem>().SetAutomaticTime(-1);
        Achievements.Report(CraftItem, Pickaxe);
        Achievements.Table.Find(FirstPickaxe)!.TryGetReward(out var reward);
        int before = Bag.GetItemCount(reward.ItemId);
        if (isDuringASave)
        {
            Saves.SaveGame();
            FramesUntil(() => Saves.Cursor == Grid.Count);
            Frames();
            Assert.True(Saves.IsSaving);
        }

        Assert.Equal(AchievementRewardResult.Success, Achievements.ClaimReward(FirstPickaxe));
        Seconds(1);
        Reenter();
        Assert.Equal(before + reward.Count, Bag.GetItemCount(reward.ItemId));
    }

    [Fact]
    public void ABannerWaitsUntilATipIsReadAndThePanelOpensAtTheFirstRewardThatWaits()
    {
        TipsManager.GetInstance().AddTips("从符文石碑中习得了风刃");
        Achievements.Report(DigTile, Mud, 10_000);
        Achievements.Report(CraftItem, Pickaxe);
        Seconds(1.5f);
        Assert.Null(Views.GetActiveView<PanelAchievementToast>());
        Assert.Equal(3, BannersWithin(16).Count);

        Achievements.ClaimReward(1001);
        Views.ShowView<PanelAchievement>();
        Seconds(1);
        Assert.Equal(Achievements.Table.Find(1003)!.Name, Says("Item/ItemDesc"));
    }

    [Fact]
    public void TheSelectionFollowsAnAchievementThatUnlocksAndAHiddenOneKeepsItsSecret()
    {
        var secret = Achievements.Definitions.First(achievement => achievement.Hidden);
        Views.ShowView<PanelAchievement>();
        Seconds(1);
        Click(Node<PanelAchievement>("item1003"));
        Achievements.Report(DigTile, Mud, 1000);
        Assert.Equal(Achievements.Table.Find(1003)!.Name, Says("Item/ItemDesc"));
        Assert.EndsWith("状态：已达成，奖励待领取", Says("Condition/Description"));

        var list = Node<PanelAchievement>("ScrollView1").Get<CraftingItemScrollView>()!;
        list.SelectIndex(Achievements.Definitions.ToList().IndexOf(secret));
        Frames();
        Assert.Equal("隐藏成就", Node<PanelAchievement>($"item{secret.Id}").GetInChildren<Label>()!.Text);
        Assert.NotEqual(secret.Name, Says("Item/ItemDesc"));
    }

    static string Says(string path) => Node<PanelAchievement>("Content").Find(path)!.Get<Label>()!.Text;

    static List<int> BannersWithin(int seconds)
    {
        List<int> seen = [];
        for (int second = 0; second < seconds; second++)
        {
            Seconds(1);
            if (Views.GetActiveView<PanelAchievementToast>()?.Args.Achievement.Id is { } id && !seen.Contains(id)) seen.Add(id);
        }
        return seen;
    }
}
