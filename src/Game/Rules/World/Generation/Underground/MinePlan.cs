using static Thornveil.ConfigManager;

namespace Thornveil.WorldGeneration;

public enum MineAreaType : byte
{
    None = 0,

    /// <summary>Only the ceiling of the room below.</summary>
    Top1 = 1,

    Room1 = 10,
    StairNoExit = 20,
    StairTwoExit = 21,
    StairLeftExit = 22,
    StairRightExit = 23,
}

/// <summary>
/// Where the abandoned mines lie, on a coarse grid of blocks of 9 x 5 cells: galleries that are long and frequent deep
/// down and short and rare near the surface, and shafts from the end of a gallery to the next one below.
/// </summary>
sealed class MinePlan(WorldDraft world)
{
    public const int BlockWidth = MINE_AREA_CHUNK_WIDTH, BlockHeight = MINE_AREA_CHUNK_HEIGHT;

    const int Levels = (MINE_AREA_DEPTH_MAX - MINE_AREA_DEPTH_MIN) / BlockHeight;
    const int ShortestGallery = MINE_AREA_DEPTH_MIN_CHUNK_COUNT, LongestGallery = MINE_AREA_DEPTH_MAX_CHUNK_COUNT;
    const float DeepestShare = 0.3f;

    readonly MineAreaType[] blocks = new MineAreaType[world.Width / BlockWidth * Levels];

    public int BlockCount => blocks.Length;

    int Columns => blocks.Length / Levels;

    public MineAreaType this[int block] => blocks[block];

    /// <summary>The bottom-left cell of a block.</summary>
    public (int I, int J) OriginOf(int block) =>
        (MINE_AREA_DEPTH_MIN + block / Columns * BlockHeight, block % Columns * BlockWidth);

    /// <summary>Whether a square of cells meets a mine, judged by one sample in each block's worth of cells.</summary>
    public bool Touches(int firstI, int firstJ, int size)
    {
        for (int i = firstI; i < firstI + size; i += BlockHeight)
            for (int j = firstJ; j < firstJ + size; j += BlockWidth)
                if (i >= MINE_AREA_DEPTH_MIN && At((i - MINE_AREA_DEPTH_MIN) / BlockHeight, j / BlockWidth) != MineAreaType.None)
                    return true;
        return false;
    }

    /// <summary>One draw decides for all blocks of a gallery. The top level is kept for ceilings.</summary>
    public void MarkRoom(int block)
    {
        var (level, column) = Math.DivRem(block, Columns);
        int length = ShortestGallery + (LongestGallery - ShortestGallery) * (Levels - level) / Levels;
        var (i, j) = Math.DivRem(block - column % length, world.Width);
        if (level < Levels - 1 && world.R(i, j) >= DeepestShare / Levels * level + (1 - DeepestShare))
            blocks[block] = MineAreaType.Room1;
    }

    /// <summary>Blocks go in ascending order: a shaft changes what the blocks after it see.</summary>
    public void ConnectRoom(int block)
    {
        var (level, column) = Math.DivRem(block, Columns);
        if (!IsRoom(level, column)) return;
        if (At(level, column - 1) == MineAreaType.None || At(level, column + 1) == MineAreaType.None) SinkShaft(level, column);
        if (At(level + 1, column) == MineAreaType.None) blocks[block + Columns] = MineAreaType.Top1;
    }

    void SinkShaft(int top, int column)
    {
        int bottom = top - 1;
        while (bottom >= 0 && !IsRoom(bottom, column)) bottom--;
        if (bottom < 0) return;

        for (int level = bottom; level <= top; level++)
            blocks[level * Columns + column] = (IsRoom(level, column - 1), IsRoom(level, column + 1)) switch
            {
                (true, true) => MineAreaType.StairTwoExit,
                (true, false) => MineAreaType.StairLeftExit,
                (false, true) => MineAreaType.StairRightExit,
                (false, false) => MineAreaType.StairNoExit,
            };
    }

    bool IsRoom(int level, int column) => At(level, column) == MineAreaType.Room1;

    MineAreaType At(int level, int column) =>
        level < Levels && (uint)column < Columns ? blocks[level * Columns + column] : default;
}
