using Engine.Time;
using static Thornveil.EnchantmentConst;
using static Thornveil.InventoryReceive;

namespace Thornveil.Tests;

public sealed class InventoryTests : PlayerInWorld
{
    const int Statue = ItemCreatureStatueModel.PETRIFICATION_STATUE_ITEM_ID, Pyroblast = 60000003;

    static int[] Counts(int slots) => [.. Bag.Items.Take(slots).Select(item => item.ItemCount)];

    static List<(int Code, int Slot, int ItemId)> Listen()
    {
        var heard = new List<(int, int, int)>();
        Bag.onItemChanged += (code, slot, itemId) => heard.Add((code, slot, itemId));
        return heard;
    }

    [Fact]
    public void APickTopsUpThenFillsThenThrowsTheRest()
    {
        FillBag(fromSlot: 2);
        Bag.SetItem(1, ItemProxy.CreateItem(Mud, 60));
        var heard = Listen();
        var shown = ("", 0);
        var overflows = 0;
        Bag.ItemPicked += (name, count) => shown = (name, count);
        Bag.Overflowed += () => overflows++;

        Bag.PickItem(Mud, 500);

        Assert.Equal([250, 250], Counts(2));
        Assert.Equal([new(Mud, 60)], Thrown);
        Assert.Equal((("泥土", 440), 1), (shown, overflows));
        Assert.Equal([(4, 1, Mud), (2, 0, 0), (1, 0, 0), (1, 0, Mud), (4, 0, Mud)], heard);
    }

    [Fact]
    public void SealedMagicMergesOnlyWithItsLike()
    {
        int full = GetBoundChargeMax(FireBall, EmptyScrollItemId);
        Bag.PickItem(ItemProxy.CreateBoundMagicItem(EmptyScrollItemId, full - 2, FireBall));
        Bag.PickItem(ItemProxy.CreateBoundMagicItem(EmptyScrollItemId, 1, Pyroblast));
        Bag.PickItem(EmptyScrollItemId, 1);
        Bag.PickItem(ItemProxy.CreateBoundMagicItem(EmptyScrollItemId, 5, FireBall));

        Assert.Equal([full, 1, 1, 3], Counts(4));
        Assert.Equal("Scroll of Fire", Bag.Items[0].GetUIIconName());
        Assert.EndsWith("：火球术", Bag.Items[0].GetDisplayName());
    }

    [Fact]
    public void AScrollIsAnnouncedAsOneHoweverManyChargesItHas()
    {
        var shown = ("", 0);
        Bag.ItemPicked += (name, count) => shown = (name, count);
        Bag.PickItem(ItemProxy.CreateBoundMagicItem(EmptyScrollItemId, 40, FireBall));
        Assert.Equal((Bag.Items[0].GetDisplayName(), 1), shown);
    }

    [Fact]
    public void WhatIsGrantedIsNeverThrownOutAndWhatIsRefusedChangesNothing()
    {
        ItemSpec[] kinds = [new(Mud, 400), new(Apple, 70), new(Sword, 120), new(FireBall, 9), new(EmptyBookItemId, 60, FireBall)];
        var random = new XorShift32(7);
        ItemSpec Some(ItemSpec kind) => kind with { Count = random.NextInt(1, kind.Count) };
        ItemSpec Any() => Some(kinds[random.NextInt(kinds.Length)]);
        int granted = 0;

        for (int round = 0; round < 2000; round++)
        {
            // Spent magics keep their slots.
            if (Bag.GetItem(random.NextInt(ItemProxy.CAPACITY)) is ItemMagicModel magic) magic.ItemCount = 0;
            Bag.RemoveItem(random.NextInt(ItemProxy.CAPACITY));
            var price = new ItemSpec(Mud, random.NextInt(Bag.GetItemCount(Mud) / 4 + 2));
            var goods = new[] { Any(), Any() };
            var before = InventoryFile.Encode(Bag);
            var apples = Bag.GetItemCount(Apple);

            if (TryReceiveAfterConsume([price], goods, showTip: false))
            {
                granted++;
                Assert.Equal(apples + goods.Where(spec => spec.ItemId == Apple).Sum(spec => spec.Count), Bag.GetItemCount(Apple));
            }
            else Assert.Equal(before, InventoryFile.Encode(Bag));
        }
        Assert.Empty(Thrown);
        Assert.InRange(granted, 200, 1800);
    }

    [Fact]
    public void TheRoomThatAPriceFreesCounts()
    {
        FillBag();
        Bag.SetItem(7, ItemProxy.CreateItem(Mud, 10));
        Assert.False(TryReceiveAfterConsume([new(Mud, 9)], [ItemSpec.ForReward(Sword, 1)], showTip: false));
        Assert.True(TryReceiveAfterConsume([new(Mud, 10)], [ItemSpec.ForReward(Sword, 1)]));
        Assert.Equal((Sword, 120), (Bag.Items[7].ItemId, Bag.Items[7].ItemCount));
    }

    [Fact]
    public void RefusalsInQuickSuccessionAreToldOnceAlsoInAPause()
    {
        FillBag();
        Engine.Time.Clock.Scale = 0;
        List<double> told = [];
        for (int refusal = 0; refusal < 3; refusal++)
        {
            Assert.False(InventoryReceive.TryReceive(Mud, 1));
            told.Add(Bag.LastFullTipTime);
            Frames(45);
        }
        Assert.Equal([0, 0, 1.5], told.Select(time => Math.Round(time - told[0], 1)));
    }

    [Fact]
    public void TheStartingKitIsWholeAndNoDeedForAQuest()
    {
        QuestTaskProxy.Instance.Read(null);
        StartingKit.Give();
        Assert.Equal(0, QuestTaskProxy.Instance.lastModel!.count);
        Assert.Equal(8, Bag.Items.Count(item => !item.ItemData.IsEmpty));
        Assert.Equal(120, Bag.GetItemCount(Sword));
    }

    [Fact]
    public void CostsRunOverStacksAndASpentStackIsNoLongerSelected()
    {
        Bag.SetItem(0, ItemProxy.CreateItem(Mud, 3));
        Bag.SetItem(2, ItemProxy.CreateItem(Mud, 4));
        Bag.SelectInventoryItem(0);
        var heard = Listen();

        Assert.True(Bag.CostItem(Mud, 5));
        Assert.Equal([(4, 0, 0), (2, 0, 0), (1, 0, 0), (4, 2, Mud)], heard);
        Assert.Equal((2, null), (Bag.GetItemCount(Mud), Bag.ItemSelectItem));
        Assert.False(Bag.CostItem(2, Mud, 3));
    }

    [Fact]
    public void SelectionsFollowTheirItemsThroughSwappingAndSorting()
    {
        Bag.SetItem(4, ItemProxy.CreateItem(Stone, 1));
        Bag.SetItem(9, ItemProxy.CreateItem(Mud, 2));
        Bag.SetItem(20, ItemProxy.CreateItem(Mud, 3));
        Bag.ItemSelectItemIndex = 4;
        Bag.TileSelectItemIndex = 9;

        Bag.ChangItemPos(4, 9);
        Assert.Equal((9, 4), (Bag.ItemSelectItemIndex, Bag.TileSelectItemIndex));
        Bag.SortItemList();
        Assert.Equal([2, 3, 1, 0], Counts(4));
        Assert.Equal((2, 0), (Bag.ItemSelectItemIndex, Bag.TileSelectItemIndex));
    }

    [Fact]
    public void ACooldownRunsOnGameTimeAndEndsWithZero()
    {
        var told = new List<float>();
        Bag.onItemCDTiemrUpdate += (_, left) => told.Add(left);
        Bag.SetCurCD(Sword);
        Clock.Scale = 0;
        Frames(10);
        Assert.Equal(ConfigManager.Instance.GetItemDataByItemId(Sword).CD, Bag.GetCurCD(Sword));

        Clock.Scale = 1;
        Seconds(2);
        Assert.Equal(told.Count - 1, told.IndexOf(0));
    }

    [Fact]
    public void TheFirstMagicOfAKindIsLearnedAndRisesWithItsRecharges()
    {
        var magics = MagicProxy.Instance;
        var news = new List<string>();
        foreach (string name in new[] { MagicProxy.NOTI_GET_MAGIC, MagicProxy.NOTI_UPGRADE_MAGIC })
            Facade.Instance.AddObserver(name, args => news.Add($"{name} {args[1]}"));
        Bag.PickItem(Pyroblast, 1);
        Bag.PickItem(FireBall, 1);
        Bag.PickItem(FireBall, 1);

        var fireBall = magics.itemMagicModelList[0];
        Assert.Equal([fireBall.ItemData.StackMax, 1], Counts(3)[1..]);
        Assert.NotSame(fireBall, Bag.Items[1]);
        fireBall.ItemCount = -3;
        Assert.Equal((FireBall, 0), (fireBall.ItemId, fireBall.ItemCount));

        for (int time = 0; time < 3; time++) magics.RechargeMagic(fireBall.Kind);
        magics.AddItemMagicModel(MagicProxy.CreateItemMagicModel(FireBall, 5));
        Assert.Equal((FireBall + 1, fireBall.ItemData.StackMax, 3u),
            (fireBall.ItemId, fireBall.ItemCount, fireBall.RechargeTime));
        Assert.Equal([$"NOTI_GET_MAGIC {Pyroblast}", $"NOTI_GET_MAGIC {FireBall}", $"NOTI_UPGRADE_MAGIC {FireBall + 1}"], news);
    }

    [Fact]
    public void ASavedBagKeepsSealedMagicStatuesAndTheSelection()
    {
        Bag.PickItem(ItemProxy.CreateBoundMagicItem(EmptyBookItemId, 4, FireBall));
        Bag.PickItem(ItemProxy.CreateItem(Statue, 1, statueCreatureKind: 6, statueLoopAnima: 2, statueFaceLeft: true));
        Bag.PickItem(Mud, 7);
        Bag.SelectInventoryItem(2);
        var before = Bag.Items.Select(ItemProxy.ToPile).ToList();
        var bytes = InventoryFile.Encode(Bag);
        Assert.Equal(428, bytes.Length);
        Assert.Equal("00000002" + "02625A5D" + "00000004" + "03938700", Convert.ToHexString(bytes[..16]));
        Assert.Equal("0002FFFF", Convert.ToHexString(bytes[^4..]));

        FillBag();
        Assert.True(InventoryFile.TryDecode(bytes, Bag, out int lost));
        Assert.Equal(0, lost);
        Assert.Equal(before, Bag.Items.Select(ItemProxy.ToPile));
        Assert.Equal(("野猪雕像", 2), (Bag.Items[1].GetDisplayName(), Bag.ItemSelectItemIndex));
    }

    [Fact]
    public void AnOldFileLoadsWithItsDishesRenumberedAndUnknownItemsGone()
    {
        byte[] old =
            [.. Convert.FromHexString("0002CAF9" + "00000003" + "0000007B" + "00000001"), .. new byte[264], 255, 255, 255, 255];
        Assert.True(InventoryFile.TryDecode(old, Bag, out int lost));
        Assert.Equal((3, true, 1), (Bag.GetItemCount(ItemIDConst.ITEM_ID_Banana), Bag.Items[1].IsEmpty, lost));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(284)]
    [InlineData(427)]
    public void AFileThatIsCutShortLeavesTheBagAlone(int length)
    {
        byte[] cut = InventoryFile.Encode(Bag)[..length];
        Bag.PickItem(Mud, 7);

        Assert.False(InventoryFile.TryDecode(cut, Bag, out _));
        Assert.Equal(7, Bag.GetItemCount(Mud));
    }

    [Fact]
    public void OfLuggageThatIsCutShortTheWholePilesAreRead()
    {
        Bag.Luggage.AddRange([new(Mud, 7), new(Mud, 8)]);
        byte[] cut = InventoryFile.Encode(Bag)[..^1];

        Assert.True(InventoryFile.TryDecode(cut, Bag, out int lost));
        Assert.Equal((new(Mud, 7), 1), (Assert.Single(Bag.Luggage), lost));
    }
}
