using System.Runtime.CompilerServices;

namespace ThornveilCreatureSystem;

/// <summary>
/// One bit for each cell: is it in the way of those who move in this manner? The bits are read from the grid 64 at a time,
/// when first asked for, and forgotten after each pass; so nobody who changes a tile has to tell it.
/// </summary>
public sealed class ObstacleMap(ObstacleMap.Manner manner)
{
    public enum Manner { Walking, Flying, Swimming }

    const int WordBits = 64;

    TileGrid grid = TileGrid.Empty;
    (ulong Bits, int Pass)[] words = [];
    int height, width, wordsARow, pass;

    public int Width => width;

    /// <summary>All beyond the edge of the world is in the way.</summary>
    public bool this[int i, int j]
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get
        {
            if ((uint)i >= (uint)height || (uint)j >= (uint)width) return true;
            ref var word = ref words[i * wordsARow + (j >> 6)];
            if (word.Pass != pass) word = (Read(i, j & -WordBits), pass);
            return (word.Bits >> j & 1) != 0;
        }
    }

    /// <summary>From here on it answers for the grid as it is now.</summary>
    public void Refresh(TileGrid current)
    {
        grid = current;
        height = grid.Height;
        width = grid.Width;
        wordsARow = (width + WordBits - 1) / WordBits;
        if (words.Length != height * wordsARow) words = new (ulong, int)[height * wordsARow];
        pass++;
    }

    /// <summary>Between two rows and two columns, given in any order and included.</summary>
    public bool IsClear(int i1, int i2, int j1, int j2)
    {
        for (int i = Math.Min(i1, i2); i <= Math.Max(i1, i2); i++)
            for (int j = Math.Min(j1, j2); j <= Math.Max(j1, j2); j++)
                if (this[i, j]) return false;
        return true;
    }

    ulong Read(int i, int firstJ)
    {
        ulong bits = 0;
        int first = i * width + firstJ;
        for (int bit = 0; bit < Math.Min(WordBits, width - firstJ); bit++)
            if (IsInTheWay(first + bit)) bits |= 1ul << bit;
        return bits;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    bool IsInTheWay(int index) => manner switch
    {
        Manner.Swimming when grid.Water[index].volume == 0 && grid.Lava[index].volume == 0 => true,
        Manner.Walking when grid.Types[index].type == TileTypeConst.Door => IsShut(grid[index].Root),
        _ => grid.IsFullBlock(index),
    };

    static bool IsShut(Cell door) => door.State != TileStateConst.Wooden_Trapdoor && !TileDoorShapeData.IsOpen(door.Shape);
}
