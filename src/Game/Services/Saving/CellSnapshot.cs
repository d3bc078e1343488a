using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Thornveil;

/// <summary>One of the few cells that are the root of a large tile or hold bytes of their own.</summary>
readonly record struct SpecialCell(int Index, bool IsRoot, byte[]? ExtraData);

/// <summary>
/// A copy of the cells, taken a batch a frame, that a worker can write while the game goes on. What changed behind the
/// cursor is found by comparing at the end, which takes a millisecond and misses nothing, whichever rule made the change.
/// One serves all saves: new arrays of this size would wake the garbage collector. Its loops are optimised from the start,
/// or the runtime would stop a frame for ten milliseconds to do so in the middle of some later save.
/// </summary>
sealed class CellSnapshot
{
    readonly Column<TileTypeComponent> types = new(grid => grid.Types);
    readonly Column<TileStateComponent> states = new(grid => grid.States);
    readonly Column<WallTypeComponent> wallTypes = new(grid => grid.WallTypes);
    readonly Column<WallStateComponent> wallStates = new(grid => grid.WallStates);
    readonly Column<LiquidWaterComponent> water = new(grid => grid.Water);
    readonly Column<LiquidLavaComponent> lava = new(grid => grid.Lava);
    readonly Column<TileShapeComponent> shapes = new(grid => grid.Shapes);
    readonly Column<MiniMapSystem.Color> explored = new(_ => MiniMapSystem.oldWorldColorArray);

    interface IColumn
    {
        void Reserve(int cells);

        void Take(TileGrid grid, int first, int count);

        void AddDifferences(TileGrid grid, SortedSet<int> changed);
    }

    /// <summary>Empty except while cells are being taken, so that no world is kept alive from here.</summary>
    public TileGrid Grid { get; private set; } = TileGrid.Empty;

    /// <summary>How many cells are taken.</summary>
    public int Count { get; private set; }

    public int Remaining => Grid.Count - Count;

    /// <summary>As they were at the beginning, by ascending index.</summary>
    public List<SpecialCell> SpecialCells { get; private set; } = [];

    public ReadOnlySpan<TileShapeComponent> Shapes => shapes.Values;
    public ReadOnlySpan<MiniMapSystem.Color> Explored => explored.Values;

    /// <summary>The map is left out: having seen a cell does not change it.</summary>
    IColumn[] Contents => [types, states, wallTypes, wallStates, water, lava, shapes];

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public BlockRecord BlockAt(int cell) => new(
        types.Values[cell].type, states.Values[cell].state, wallTypes.Values[cell].type, wallStates.Values[cell].state,
        water.Values[cell].volume, lava.Values[cell].volume);

    /// <summary>For a worker: memory is handed out page by page as it is first written, which would slow frames.</summary>
    public static CellSnapshot Reserved(int cells)
    {
        var snapshot = new CellSnapshot();
        foreach (var column in snapshot.Contents.Append(snapshot.explored)) column.Reserve(cells);
        return snapshot;
    }

    public void Begin(TileGrid grid)
    {
        Grid = grid;
        Count = 0;
        SpecialCells = FindSpecialCells();
    }

    /// <summary>The next cells, or as many as are left.</summary>
    public void Take(int count)
    {
        count = Math.Min(count, Remaining);
        foreach (var column in Contents.Append(explored)) column.Take(Grid, Count, count);
        Count += count;
    }

    /// <summary>Returns the cells that are no longer as they were taken, by ascending index.</summary>
    public List<Cell> End()
    {
        var changed = new SortedSet<int>();
        AddDifferences(FindSpecialCells(), changed);
        foreach (var column in Contents) column.AddDifferences(Grid, changed);

        List<Cell> cells = [.. changed.Select(index => Grid[index])];
        Grid = TileGrid.Empty;
        return cells;
    }

    /// <summary>Extra data is replaced, never edited, so the same array means the same bytes.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    List<SpecialCell> FindSpecialCells()
    {
        var found = new List<SpecialCell>(SpecialCells.Count);
        var special = Grid.Entities.Query().Any<TileRootComponent, TileExtraDataComponent, TileExtraDataChangeComponent>();
        foreach (var entity in special)
            if (Grid[entity] is { Exists: true } cell)
                found.Add(new(cell.Index, cell.Has<TileRootComponent>(), cell.OwnExtraData));
        return found;
    }

    /// <summary>Both lists go by ascending index, so one walk along them finds what is new, gone or different.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void AddDifferences(List<SpecialCell> now, SortedSet<int> changed)
    {
        int then = 0;
        foreach (var cell in now)
        {
            for (; then < SpecialCells.Count && SpecialCells[then].Index < cell.Index; then++)
                changed.Add(SpecialCells[then].Index);
            if (then < SpecialCells.Count && SpecialCells[then] == cell) then++;
            else changed.Add(cell.Index);
        }
        for (; then < SpecialCells.Count; then++) changed.Add(SpecialCells[then].Index);
    }

    sealed class Column<T>(Func<TileGrid, ReadOnlySpan<T>> source) : IColumn where T : unmanaged
    {
        public T[] Values { get; private set; } = [];

        public void Reserve(int cells)
        {
            Values = GC.AllocateUninitializedArray<T>(cells);
            Values.AsSpan().Clear();
        }

        public void Take(TileGrid grid, int first, int count)
        {
            if (Values.Length != grid.Count) Values = GC.AllocateUninitializedArray<T>(grid.Count);
            source(grid).Slice(first, count).CopyTo(Values.AsSpan(first));
        }

        [MethodImpl(MethodImplOptions.AggressiveOptimization)]
        public void AddDifferences(TileGrid grid, SortedSet<int> changed)
        {
            ReadOnlySpan<byte> then = MemoryMarshal.AsBytes(Values.AsSpan()), now = MemoryMarshal.AsBytes(source(grid));
            for (int at = 0; at < now.Length; at++)
            {
                at += then[at..].CommonPrefixLength(now[at..]);
                if (at < now.Length) changed.Add(at / Unsafe.SizeOf<T>());
            }
        }
    }
}
