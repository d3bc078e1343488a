namespace Thornveil;

/// <summary>The slots of a chest or tombstone as a player sees them: position k of the list is slot k, empty or not.</summary>
public sealed partial class TileChestExtraData : TileExtraDataBase
{
    public readonly record struct ChestData(int index, int itemId = 0, int itemCount = 0)
    {
        public bool isEmpty => itemId == 0 || itemCount == 0;

        /// <summary>The same stack in another slot; −1 keeps the slot.</summary>
        public ChestData Copy(int toIndex) => toIndex == -1 ? this : this with { index = toIndex };

        public ChestData Empty() => new(index);

        public ChestData ChangeCount(int delta) => this with { itemCount = itemCount + delta };

        public override string ToString() => $"[{index},{itemId},{itemCount}]";
    }

    public List<ChestData> chestDataList { get; } = [];

    public bool chestDataListChanged;

    public TileChestExtraData(byte[]? bytes = null)
    {
        foreach (var stored in new TileChestData(bytes).chestDataList.Where(stored => stored.index >= 0))
        {
            Expansion(stored.index + 1);
            if (!stored.isEmpty) chestDataList[stored.index] = stored;
        }
        chestDataListChanged = false;
    }

    /// <summary>Appends empty slots until there are <paramref name="count"/>.</summary>
    public void Expansion(int count)
    {
        chestDataListChanged |= chestDataList.Count < count;
        while (chestDataList.Count < count) chestDataList.Add(new(chestDataList.Count));
    }

    public void SetChestData(int index, int itemId, int itemCount) => SetChestData(index, new(index, itemId, itemCount));

    public void SetChestData(int index, ChestData data)
    {
        chestDataList[index] = data.Copy(index);
        chestDataListChanged = true;
    }

    /// <summary>A new list of the slots that hold something, last slot first.</summary>
    public List<ChestData> RemoveEmptys() => [.. chestDataList.Where(slot => !slot.isEmpty).Reverse()];

    public override (int itemId, int itemCount)[] GetItemIdAndItemCountArray() =>
        [.. RemoveEmptys().Select(slot => (slot.itemId, slot.itemCount))];

    public override string ToString() =>
        "{chestDataList:{" + string.Join(',', chestDataList.Select((slot, position) => $"{position}:{slot}")) + "}}";

    protected override void Write(BytePackage package) => TileChestData.Write(package, RemoveEmptys());
}
