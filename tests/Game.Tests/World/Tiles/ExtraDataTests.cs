namespace Thornveil.Tests;

public sealed class ExtraDataTests
{
    [Theory]
    [InlineData(TileTypeConst.Sign, "00000003 E6A091", "")]
    [InlineData(TileTypeConst.Chest, "0007 00000014 00000005  0000 0000000A 00000003", "20x5 10x3")]
    [InlineData(TileTypeConst.SingleContainer, "00000009 00000002", "9x2")]
    [InlineData(TileTypeConst.Furnace,
        "00000001 00000002 00000003 00000004 00000005 00000000 00000006 00000007 00000000 00000008 00000000", "1x2 3x4 6x7")]
    [InlineData(TileTypeConst.EnchantmentTable,
        "00000007 00000001 00000005  00000009 00000002 00000000  00000000 00000000 00000000  00000000", "7x1 9x2")]
    public void StoredBytesReadAsTheirItemsAndWriteBackUnchanged(short tileType, string hex, string items)
    {
        byte[] bytes = Convert.FromHexString(hex.Replace(" ", ""));
        var record = TileExtraDataBase.CreateTileExtraData(tileType, bytes)!;
        Assert.Equal(items,
            string.Join(' ', record.GetItemIdAndItemCountArray().Select(stack => $"{stack.itemId}x{stack.itemCount}")));
        Assert.Equal(bytes, record.InCode());

        for (int length = 0; length < bytes.Length; length++) TileExtraDataBase.CreateTileExtraData(tileType, bytes[..length]);
    }

    [Fact]
    public void AChestFillsTheGapsBetweenItsSlotsAndIgnoresImpossibleOnes()
    {
        var stored = new TileChestData();
        stored.AddItem(20, 5, index: 2);
        stored.AddItem(30, 1, index: -4);
        Assert.Equal("{chestDataList:{0:[0,0,0],1:[1,0,0],2:[2,20,5]}}", new TileChestExtraData(stored.InCode()).ToString());
    }

    [Fact]
    public void SortingTopsUpStacksButNeverMergesGear()
    {
        MainManager.Init();
        var sword = ConfigManager.Instance.ItemDataMap.Values.First(item => item.Tag == ItemData.ItemTagType.Weapon).Id;
        int full = ConfigManager.Instance.GetItemDataByItemId(Brick).StackMax;
        var chest = new TileChestExtraData();
        chest.Expansion(7);
        (int, int)[] stacks = [(sword, 2), (Brick, 10), (0, 0), (Mud, 5), (Brick, full - 4),
            (sword, 2), (Mud, 1)];
        foreach (var (slot, (itemId, count)) in stacks.Index()) chest.SetChestData(slot, itemId, count);

        chest.SortItems();
        MainManager.Instance!.Dispose();
        Assert.Equal([new(0, Mud, 6), new(1, Brick, full), new(2, Brick, 6), new(3, sword, 2),
            new(4, sword, 2), new(5), new(6)],
            chest.chestDataList);
    }

    [Fact]
    public void ASignIsTrimmedAndCutBetweenCharacters()
    {
        Assert.Equal("a\nb\nc", TileSignExtraData.Normalize("  a\r\nb\rc "));
        Assert.Equal(new string('字', 50), TileSignExtraData.Normalize(new('字', 60)));
        Assert.Equal(new string('a', 49), TileSignExtraData.Normalize(new string('a', 49) + "🌲"));
    }
}
