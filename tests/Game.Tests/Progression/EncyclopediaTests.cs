using Engine.Interface;
using static Thornveil.CollectionRewardResult;

namespace Thornveil.Tests;

public sealed class EncyclopediaTests : GameFixture
{
    static CollectionService Service => CollectionService.Instance;

    [Theory]
    [InlineData(11, false, true), InlineData(13, false, false), InlineData(1, true, false)]
    public void AGuestsDigCountsWhenTheHostConfirmsItInTime(int seconds, bool confirmsWall, bool counts)
    {
        Service.RegisterPendingMine(3, 4, Mud, wall: false);
        Seconds(seconds);
        CollectionService.ConfirmPendingMineIfCreated(3, 4, confirmsWall);
        Assert.Equal(counts, Service.IsUnlocked(Mud));
    }

    [Theory]
    [InlineData(Fireball, "魔法"), InlineData(Mud, "方块"), InlineData(70000047, "炼金物")]
    public void ABannerCallsAFindWhatItIs(int itemId, string kind)
    {
        new EncyclopediaToastArgs(Service.Table.Entries.First(entry => entry.MainItemId == itemId)).Show();
        FramesUntil(() => Views.GetActiveView<PanelEncyclopediaToast>()?.state == VState.appeared);
        var title = Views.GetActiveView<PanelEncyclopediaToast>()!.skin.Find("Toast/Text (1)")!;
        Assert.Equal("发现新的" + kind, title.Get<Label>()!.Text);
    }

    [Fact]
    public void ARewardOfTwoItemsIsPaidWholeOrNotAtAllAndNeverTwice()
    {
        var entries = Service.GetCategoryItems(CollectionCategory.Tile).ToList();
        foreach (var entry in entries.Take(19)) Service.ReportItemMined(entry.MainItemId);
        Assert.Equal(NotReached, Service.ClaimReward(1));
        Service.ReportItemMined(entries[19].MainItemId);

        for (int slot = 1; slot < ItemProxy.CAPACITY; slot++) Bag.SetItem(slot, ItemProxy.CreateItem(Stone, 1));
        Assert.Equal((InventoryFull, 0), (Service.ClaimReward(1), Bag.GetItemCount(Torch)));

        // The reward's own items are finds, and a listener claims again in the middle of the payment.
        List<CollectionRewardResult> again = [];
        Service.Changed += () => again.Add(Service.ClaimReward(1));
        Bag.RemoveItem(1);
        Assert.Equal(Success, Service.ClaimReward(1));
        Assert.Equal([Busy, Busy, AlreadyClaimed], again);
        Assert.Equal((20, 8), (Bag.GetItemCount(Torch), Bag.GetItemCount(Apple)));
    }
}
