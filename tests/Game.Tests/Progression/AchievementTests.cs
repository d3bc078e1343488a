using System.Xml.Linq;
using static Thornveil.AchievementConditionType;
using static Thornveil.AchievementRewardResult;

namespace Thornveil.Tests;

public sealed class AchievementTests : PlayerInWorld
{
    readonly CountingFile file = new();
    readonly List<int> changed = [];

    static AchievementService Service => AchievementService.Instance;

    [Fact]
    public void AReportFeedsItsTargetsAndTheAggregatesAndUnlocksOnceWhenEveryConditionIsMet()
    {
        List<int> unlocked = [];
        Service.Unlocked += achievement => unlocked.Add(achievement.Id);
        Use(Condition(1, KillCreature, 4, 3, "5|6，7"), Condition(1, DigTile, 0, 2), Condition(2, KillCreature, 0, 100));

        Service.Report(KillCreature, 7, 2);
        Service.Report(KillCreature, 8);
        Service.Report(KillCreature, 4, -5);
        Assert.Equal([[2], [3]], [Values(1), Values(2)]);

        Service.Report(KillCreature, 5, int.MaxValue);
        Assert.Equal([2], unlocked);
        Service.Report(DigTile, Stone, 2);
        Service.Report(DigTile, Stone, 2);
        Assert.Equal([2, 1], unlocked);
        Assert.Equal([3, 2], Values(1));
    }

    [Fact]
    public void APollThatPassesValuesThroughAnAggregateAnnouncesAndWritesOnlyANetChange()
    {
        Use(Condition(1, OwnItem, Apple, 50), Condition(1, OwnItem, Stone, 50), Condition(2, OwnItem, 0, 40));
        Bag.PickItem(Apple, 7);
        Assert.Equal(7, Values(1)[0]);
        Bag.PickItem(Stone, 3);
        Seconds(5);
        changed.Clear();
        int writes = file.Writes;

        Seconds(10);
        Assert.Empty(changed);
        Assert.Equal(writes, file.Writes);

        Bag.CostItem(Apple, 2);
        Assert.Equal([5, 3], Values(1));
    }

    [Fact]
    public void ARunOfChangesIsWrittenOnceAMomentAfterTheFirst()
    {
        Use(Condition(1, DigTile, 0, 100));
        for (int dig = 0; dig < 14; dig++)
        {
            Service.Report(DigTile, Stone);
            Seconds(0.1f);
        }
        Assert.Equal(0, file.Writes);
        Seconds(0.2f);
        Assert.Equal(1, file.Writes);
    }

    [Fact]
    public void ARewardWaitsForRoomInTheBagAndIsPaidWholeAndOnce()
    {
        Use(Condition(1, DigTile, 0, 1));
        Assert.Equal([NotFound, NotUnlocked], [Service.ClaimReward(9), Service.ClaimReward(1)]);
        Service.Report(DigTile, Stone);
        FillBag();
        Assert.Equal(InventoryFull, Service.ClaimReward(1));
        Assert.True(Service.HasClaimableReward);

        Bag.RemoveItem(0);
        Assert.Equal([Success, AlreadyClaimed], [Service.ClaimReward(1), Service.ClaimReward(1)]);
        Assert.Equal((120, 1), (Bag.GetItemCount(Sword), file.Writes));
    }

    /// <summary>Torches have an achievement of their own, and the other three grew or were spun.</summary>
    [Fact]
    public void AllThatTheBagCallsFurnitureCountsAsSuchAndAllThatOneCanSitOnAsASeat()
    {
        const int Seats = 1014, Furniture = 1015;
        int[] others = [180001, 190008, TileIds.Vine, 190013];
        var furniture = ConfigManager.Instance.ItemDataMap.Values
            .Where(item => item.Tag == ItemData.ItemTagType.Placement && ConfigManager.IsTile(item.Id))
            .Select(item => item.Id).Except(others).Order().ToList();

        Assert.Equal(furniture, TargetsOf(Furniture));
        Assert.Equal(furniture.Where(CanBeSatOn), TargetsOf(Seats));

        static IEnumerable<int> TargetsOf(int achievement) => Service.Table.ConditionsOf(achievement).Single().TargetIds.Order();

        static bool CanBeSatOn(int tileId)
        {
            Grid[20, 20].Write(ConfigManager.GetTileTypeById(tileId), ConfigManager.GetTileStateById(tileId));
            return TileChairInteractiveEvent.SeatOn(Grid[20, 20]) is not null;
        }
    }

    static List<int> Values(int achievementId) => Service.GetProgress(achievementId)!.Values;

    static XElement Condition(int achievementId, AchievementConditionType type, int target, int required, string others = "") =>
        new("Condition", new XElement("achievementId", achievementId), new XElement("type", (int)type),
            new XElement("targetId", target), new XElement("requiredCount", required), new XElement("targetIds", others));

    void Use(params XElement[] conditions)
    {
        foreach (var (index, condition) in conditions.Index()) condition.Add(new XElement("id", index + 1));
        var achievements = conditions.Select(condition => (int)condition.Element("achievementId")!).Distinct().Select(id =>
            XElement.Parse($"<Achievement><id>{id}</id><sort>{10 + id}</sort><reward>{Sword},1</reward></Achievement>"));
        Service.Table = new(new(new XElement("table", achievements, conditions)));
        Service.Open(file);
        Service.Changed += changed.Add;
    }

    sealed class CountingFile : IAccountFile<AchievementSaveData>
    {
        public int Writes { get; private set; }

        public AchievementSaveData? Read() => null;

        public void Write(AchievementSaveData data) => Writes++;

        public void WaitForDisk() { }
    }
}
