using static Thornveil.TileTypeConst;

namespace Thornveil;

/// <summary>
/// Hands the bytes of "extra.sav" back to their cells when the file that says whose they are is lost. They lie in the
/// order of the cells, and each kind of tile has its own layout, so it searches for a reading that uses up all of them.
/// Where a chest was empty it may get what the next one held; nothing is lost by that.
/// </summary>
static class LostExtraIndex
{
    const int ChestRecordSize = 10;

    /// <summary>Changes nothing when there is no such reading.</summary>
    public static void Rebuild(TileGrid grid, byte[] file)
    {
        var holders = grid.Box(0, 0, grid.Height, grid.Width).Where(cell => CanHold(cell) && cell.Root == cell).ToList();
        int[] latest = LatestHolders(holders, file);
        if (latest[0] < 0) return;

        int start = 0;
        foreach (var (number, cell) in holders.Index())
        {
            int length = LengthsAt(cell, file, start).FirstOrDefault(length => latest[start + length] > number);
            cell.Mark(length > 0, new TileExtraDataComponent(file[start..(start + length)]));
            start += length;
        }
    }

    /// <summary>For each place in the file, the last holder from which the rest can still be handed out; or -1.</summary>
    static int[] LatestHolders(List<Cell> holders, byte[] file)
    {
        var kinds = holders.Index().GroupBy(holder => holder.Item.TileId, holder => holder.Index)
            .Select(numbers => numbers.ToList()).ToList();
        var latest = new int[file.Length + 1];
        latest[^1] = holders.Count;
        for (int start = file.Length - 1; start >= 0; start--)
        {
            latest[start] = -1;
            foreach (var numbers in kinds)
                foreach (int length in LengthsAt(holders[numbers[0]], file, start))
                    latest[start] = Math.Max(latest[start], LastBelow(numbers, latest[start + length]));
        }
        return latest;
    }

    static int LastBelow(List<int> ascending, int limit)
    {
        int found = ascending.BinarySearch(limit), below = found < 0 ? ~found : found;
        return below > 0 ? ascending[below - 1] : -1;
    }

    static bool CanHold(Cell cell) =>
        cell.Type is Chest or MultipleContainer or SingleContainer or Furnace or EnchantmentTable or Sign
        || TileLightData.IsFor(cell) || cell.Data.UpdateInfo.Type is TileUpdateType.Fruit or TileUpdateType.Nest;

    /// <summary>How long its record could be, if it began here; the likeliest first.</summary>
    static IEnumerable<int> LengthsAt(Cell cell, byte[] file, int start)
    {
        if (start == file.Length) return [];
        var bytes = new BytePackage(file) { PointerIndex = start };
        if (cell.Type is Chest or MultipleContainer) return ChestLengths(bytes);
        if (TileLightData.IsFor(cell)) return file[start] <= 1 ? [1] : [];

        int first = bytes.ReadInt(), second = bytes.ReadInt();
        var growth = cell.Data.UpdateInfo;
        byte[]? record = cell.Type switch
        {
            Sign when first is >= 0 and <= 4 * TileSignExtraData.MaxMessageLength =>
                new TileSignExtraData(file[start..Math.Min(file.Length, start + sizeof(int) + first)]).InCode(),
            SingleContainer or Furnace or EnchantmentTable when IsStack(first, second) || (first, second) == (0, 0) =>
                TileExtraDataBase.CreateTileExtraData(cell.Type, [])?.InCode(),
            _ when growth.Type == TileUpdateType.Fruit && (first == growth.Second || (first, second) == (0, 0)) =>
                new TileFruitData().InCode(),
            _ when growth.Type == TileUpdateType.Nest && first == growth.First => new TileNestMemberData().InCode(),
            _ => null,
        };
        return record?.Length is { } length && start + length <= file.Length ? [length] : [];
    }

    /// <summary>A chest's slots mostly run one way, up or down; one that comes a second time is the next chest's.</summary>
    static IEnumerable<int> ChestLengths(BytePackage bytes)
    {
        var slots = new List<short>();
        while (true)
        {
            short slot = bytes.ReadShort();
            if (slots.Contains(slot) || !IsStack(bytes.ReadInt(), bytes.ReadInt())) break;
            slots.Add(slot);
        }

        int run = Math.Min(2, slots.Count);
        while (run < slots.Count && slots[run] > slots[run - 1] == slots[1] > slots[0]) run++;
        return Enumerable.Range(1, slots.Count).OrderBy(count => Math.Abs(count - run)).Select(count => count * ChestRecordSize);
    }

    static bool IsStack(int itemId, int count) => count > 0 && ConfigManager.Instance.ItemDataMap.ContainsKey(itemId);
}
