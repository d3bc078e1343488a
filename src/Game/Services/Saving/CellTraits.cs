using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Thornveil;

/// <summary>What decides how a loaded cell is handed to the running game.</summary>
[Flags]
enum CellTrait : byte
{
    /// <summary>It gets its tile's tag, and no more.</summary>
    Plain = 1,

    /// <summary>Its tile needs more than a tag: it is handled on its own.</summary>
    Special = 2,

    /// <summary>The table has no such tile.</summary>
    Unknown = 4,

    /// <summary>Mud or stone without turf.</summary>
    BareGround = 8,

    /// <summary>It is no full block, so turf can grow below it.</summary>
    Open = 16,
}

/// <summary>
/// The traits of all loaded cells, a byte each. Underground every tenth cell differs from the one before, and a processor that
/// guesses wrong so often is slow. So the bytes are looked up without a branch, and searched 64 at a time.
/// </summary>
sealed class CellTraits
{
    const int Stride = 64, States = byte.MaxValue + 1;

    readonly TileGrid grid;

    /// <summary>By type × <see cref="States"/> + state.</summary>
    readonly CellTrait[] ofTiles;

    /// <summary>A few more than there are cells, so that the last can be read with 63 others.</summary>
    readonly byte[] ofCells;

    public CellTraits(TileGrid grid)
    {
        this.grid = grid;
        ofCells = new byte[grid.Count + Stride];
        var tiles = ConfigManager.Instance.TileDataMap.Values;
        ofTiles = new CellTrait[(tiles.Max(tile => tile.Type) + 1) * States];
        ofTiles.AsSpan().Fill(CellTrait.Unknown);
        foreach (var tile in tiles) ofTiles[tile.Type * States + tile.State] = Of(tile);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Note(int cell, short type, byte state)
    {
        int tile = type * States + state;
        ofCells[cell] = (byte)((uint)tile < (uint)ofTiles.Length ? ofTiles[tile] : CellTrait.Unknown);
    }

    public void TagPlainCells()
    {
        for (int cell = 0; cell < grid.Count; cell += Stride)
            grid.Entities.AddToSome<HaveEcsObject>(grid.Range[cell], Bits(CellTrait.Plain, cell));
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public List<int> Find(CellTrait trait)
    {
        var found = new List<int>();
        for (int cell = 0; cell < grid.Count; cell += Stride) AddTo(found, cell, Bits(trait, cell));
        return found;
    }

    /// <summary>The cells with this trait whose neighbour above has the other.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public List<int> Find(CellTrait trait, CellTrait under)
    {
        var found = new List<int>();
        for (int cell = 0; cell < grid.Count - grid.Width; cell += Stride)
            AddTo(found, cell, Bits(trait, cell) & Bits(under, cell + grid.Width));
        return found;
    }

    static void AddTo(List<int> found, int first, ulong bits)
    {
        for (; bits != 0; bits &= bits - 1) found.Add(first + BitOperations.TrailingZeroCount(bits));
    }

    /// <summary>One for each of 64 cells.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    ulong Bits(CellTrait trait, int first)
    {
        var bytes = Vector512.LoadUnsafe(ref ofCells[first]);
        return (~Vector512.Equals(bytes & Vector512.Create((byte)trait), Vector512<byte>.Zero)).ExtractMostSignificantBits();
    }

    static CellTrait Of(TileData tile)
    {
        CellTrait traits = default;
        if (tile.Type is TileTypeConst.Mud or TileTypeConst.Stone && tile.State == TurfGrowthRules.StateNormal)
            traits |= CellTrait.BareGround;
        if (!tile.IsFullBlock) traits |= CellTrait.Open;
        if (!Cell.IsPlain(tile)) traits |= CellTrait.Special;
        else if (tile.HaveEcsObject) traits |= CellTrait.Plain;
        return traits;
    }
}
