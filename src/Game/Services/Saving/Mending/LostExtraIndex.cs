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

    /// <summary>Bounds the search in a file that has no such reading.</summary>
    const int MostSteps = 3_000_000;

    /// <summary>Changes nothing when there is no such reading.</summary>
    public static void Rebuild(TileGrid grid, byte[] file)
    {
        var holders = grid.Box(0, 0, grid.Height, grid.Width).Where(cell => CanHold(cell) && cell.Root == cell).ToList();
        var starts = new int[holders.Count + 1];
        var tried = new HashSet<(int Holder, int Start)>();
        var open = new Stack<(int Holder, int Start)>([(0, 0)]);
        while (tried.Count < MostSteps && open.TryPop(out var step))
        {
            if (!tried.Add(step)) continue;
            starts[step.Holder] = step.Start;
            if (step.Start == file.Length)
            {
                for (int holder = 0; holder < step.Holder; holder++)
                    Give(holders[holder], file[starts[holder]..starts[holder + 1]]);
                return;
            }
            if (step.Holder == holders.Count) continue;

            // The longest is pushed last, and so tried first.
            foreach (int length in LengthsAt(holders[step.Holder], file, step.Start).Prepend(0))
                if (step.Start + length <= file.Length) open.Push((step.Holder + 1, step.Start + length));
        }
    }

    static void Give(Cell cell, byte[] bytes) => cell.Mark(bytes.Length > 0, new TileExtraDataComponent(bytes));

    static bool CanHold(Cell cell) =>
        cell.Type is Chest or MultipleContainer or SingleContainer or Furnace or EnchantmentTable or Sign
        || IsSwitched(cell) || cell.Data.UpdateInfo.Type is TileUpdateType.Fruit or TileUpdateType.Nest;

    static bool IsSwitched(Cell cell) => cell is { Type: Light } or { Type: LargeDecoration, State: TileStateConst.Fireplace };

    /// <summary>How long its record could be, if it began here; ascending.</summary>
    static IEnumerable<int> LengthsAt(Cell cell, byte[] file, int start)
    {
        var bytes = new BytePackage(file) { PointerIndex = start };
        if (cell.Type is Chest or MultipleContainer) return ChestLengths(bytes);
        if (IsSwitched(cell)) return file[start] <= 1 ? [1] : [];

        int first = bytes.ReadInt(), second = bytes.ReadInt();
        var growth = cell.Data.UpdateInfo;
        TileExtraDataBase? record = cell.Type switch
        {
            Sign when first is >= 0 and <= 4 * TileSignExtraData.MaxMessageLength => new TileSignExtraData(file[start..]),
            SingleContainer or Furnace or EnchantmentTable when IsStack(first, second) || (first, second) == (0, 0) =>
                TileExtraDataBase.CreateTileExtraData(cell.Type, []),
            _ when growth.Type == TileUpdateType.Fruit && (first == growth.Second || (first, second) == (0, 0)) =>
                new TileFruitData(),
            _ when growth.Type == TileUpdateType.Nest && first == growth.First => new TileNestMemberData(),
            _ => null,
        };
        return record is null ? [] : [record.InCode().Length];
    }

    /// <summary>A slot that comes a second time is the next chest's.</summary>
    static IEnumerable<int> ChestLengths(BytePackage bytes)
    {
        var slots = new HashSet<short>();
        while (slots.Add(bytes.ReadShort()) && IsStack(bytes.ReadInt(), bytes.ReadInt()))
            yield return slots.Count * ChestRecordSize;
    }

    static bool IsStack(int itemId, int count) => count > 0 && ConfigManager.Instance.ItemDataMap.ContainsKey(itemId);
}
