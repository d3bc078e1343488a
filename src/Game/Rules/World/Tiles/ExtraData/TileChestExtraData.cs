namespace Thornveil;

/// <summary>The slots of a chest or tombstone as a player sees them: position k of the list is slot k, empty or not.</summary>
public sealed class TileChestExtraData : TileExtraDataBase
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

    /// <summary>A damaged record may name any slot; no chest has this many.</summary>
    const int MaxSlots = byte.MaxValue;

    public List<ChestData> chestDataList { get; }

    public bool chestDataListChanged;

    public TileChestExtraData(byte[]? bytes = null)
    {
        chestDataList = new TileChestData(bytes).chestDataList;
        AddEmptys();
        chestDataListChanged = false;
    }

    /// <summary>Moves every stack to the position of its slot, and fills the gaps with empty slots.</summary>
    public void AddEmptys()
    {
        var stacks = chestDataList.FindAll(stack => stack.index is >= 0 and < MaxSlots);
        chestDataList.Clear();
        foreach (var stack in stacks)
        {
            Expansion(stack.index + 1);
            if (!stack.isEmpty) chestDataList[stack.index] = stack;
        }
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

    /// <summary>Orders the stacks by item and tops each up from the next of its kind; the empty slots come last.</summary>
    public void SortItems()
    {
        List<ChestData> sorted = [];
        foreach (var stack in chestDataList.Where(slot => !slot.isEmpty).OrderBy(slot => slot.itemId))
        {
            var item = ConfigManager.Instance.GetItemDataByItemId(stack.itemId);
            bool joinsLast = item.CanStack && sorted is [.., var last] && last.itemId == stack.itemId;
            int moved = joinsLast ? Math.Min(stack.itemCount, Math.Max(0, item.StackMax - sorted[^1].itemCount)) : 0;
            if (joinsLast) sorted[^1] = sorted[^1].ChangeCount(moved);
            if (moved != stack.itemCount) sorted.Add(stack.ChangeCount(-moved));
        }

        for (int index = 0; index < chestDataList.Count; index++) SetChestData(index, sorted.ElementAtOrDefault(index));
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
