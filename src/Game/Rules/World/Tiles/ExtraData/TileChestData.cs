using static Thornveil.TileChestExtraData;

namespace Thornveil;

/// <summary>The stored form of a chest: one record of ten bytes for each slot that holds something, in any order.</summary>
public sealed class TileChestData : TileExtraDataBase
{
    public const int RecordSize = sizeof(short) + 2 * sizeof(int);

    public readonly List<ChestData> chestDataList = [];

    public TileChestData(byte[]? bytes = null)
    {
        for (var package = new BytePackage(bytes); package.Remaining >= RecordSize;)
            chestDataList.Add(new(package.ReadShort(), package.ReadInt(), package.ReadInt()));
    }

    public void AddItem(int itemId, int itemCount, int index) => chestDataList.Add(new((short)index, itemId, itemCount));

    public override (int itemId, int itemCount)[] GetItemIdAndItemCountArray() =>
        [.. chestDataList.Select(slot => (slot.itemId, slot.itemCount))];

    protected override void Write(BytePackage package) => Write(package, chestDataList);

    internal static void Write(BytePackage package, List<ChestData> slots)
    {
        foreach (var slot in slots.Where(slot => slot.itemId != 0))
        {
            package.WriteShort((short)slot.index);
            package.WriteInt(slot.itemId);
            package.WriteInt(slot.itemCount);
        }
    }
}
