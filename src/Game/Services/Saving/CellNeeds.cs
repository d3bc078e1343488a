using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Thornveil;

/// <summary>What a loaded cell needs beyond its numbers, or can give.</summary>
[Flags]
enum CellNeed : byte
{
    /// <summary>Its tile's tag, and no more.</summary>
    Picture = 1,

    /// <summary>To be looked at by itself.</summary>
    Care = 2,

    /// <summary>There is no such tile.</summary>
    Record = 4,

    /// <summary>It is bare ground.</summary>
    Turf = 8,

    /// <summary>It lets light through to the cell below.</summary>
    Light = 16,
}

/// <summary>
/// The needs of all loaded cells, a byte each. Underground every tenth cell differs from the one before, and a processor that
/// guesses wrong so often is slow. So the bytes are looked up without a question, and searched 64 at a time.
/// </summary>
sealed class CellNeeds
{
    const int Stride = 64, States = byte.MaxValue + 1;

    /// <summary>By type × <see cref="States"/> + state.</summary>
    readonly CellNeed[] ofTiles;

    /// <summary>Some more than there are cells, so that the last can be read with 63 others.</summary>
    readonly byte[] ofCells;

    readonly int count, width;

    public CellNeeds(TileGrid grid)
    {
        count = grid.Count;
        width = grid.Width;
        ofCells = new byte[count + Stride];
        var tiles = ConfigManager.Instance.TileDataMap.Values;
        ofTiles = new CellNeed[(tiles.Max(tile => tile.Type) + 1) * States];
        ofTiles.AsSpan().Fill(CellNeed.Record | CellNeed.Care);
        foreach (var tile in tiles) ofTiles[tile.Type * States + tile.State] = Of(tile);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Note(int cell, short type, byte state)
    {
        int tile = type * States + state;
        ofCells[cell] = (byte)((uint)tile < (uint)ofTiles.Length ? ofTiles[tile] : CellNeed.Record | CellNeed.Care);
    }

    public void GivePictures(TileGrid grid)
    {
        for (int cell = 0; cell < count; cell += Stride)
            grid.Entities.AddToSome<HaveEcsObject>(grid.Range[cell], Bits(CellNeed.Picture, cell));
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public List<int> Find(CellNeed need)
    {
        var found = new List<int>();
        for (int cell = 0; cell < count; cell += Stride) AddTo(found, cell, Bits(need, cell));
        return found;
    }

    /// <summary>The cells with this need whose neighbour above has the other.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public List<int> Find(CellNeed need, CellNeed under)
    {
        var found = new List<int>();
        for (int cell = 0; cell < count - width; cell += Stride)
            AddTo(found, cell, Bits(need, cell) & Bits(under, cell + width));
        return found;
    }

    static void AddTo(List<int> found, int first, ulong bits)
    {
        for (; bits != 0; bits &= bits - 1) found.Add(first + BitOperations.TrailingZeroCount(bits));
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    ulong Bits(CellNeed need, int first)
    {
        var bytes = Vector512.LoadUnsafe(ref ofCells[first]);
        return (~Vector512.Equals(bytes & Vector512.Create((byte)need), Vector512<byte>.Zero)).ExtractMostSignificantBits();
    }

    static CellNeed Of(TileData tile)
    {
        CellNeed need = default;
        if (tile.Type is (TileTypeConst.Mud or TileTypeConst.Stone) && tile.State == TurfGrowthRules.StateNormal)
            need |= CellNeed.Turf;
        if (!tile.IsFullBlock) need |= CellNeed.Light;
        if (!Cell.IsPlain(tile)) need |= CellNeed.Care;
        else if (tile.HaveEcsObject) need |= CellNeed.Picture;
        return need;
    }
}
