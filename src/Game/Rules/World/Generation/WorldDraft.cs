using System.Runtime.CompilerServices;
using static Thornveil.BiomeManager;
using static Thornveil.ConfigManager;

namespace Thornveil.WorldGeneration;

/// <summary>
/// A world in the making: the grid that the passes write into, and the tables that they share. Everything that a seed
/// decides is drawn here at the start, one value for each cell, so no pass depends on how much another has drawn.
/// The measures are those of the default world; a smaller grid shows its left part, with the ground lowered to fit.
/// </summary>
public sealed partial class WorldDraft
{
    const int DefaultHeight = 512;

    readonly ushort[] ground = TileManager.groundHeightArray;

    /// <summary>Column after column, as they are drawn.</summary>
    readonly float[] randomValues;

    public WorldDraft(TileGrid grid, uint seed)
    {
        Grid = grid;
        Seed = seed;
        Width = grid.Width;
        Height = grid.Height;
        randomValues = new float[grid.Count];
        shapes = new byte[grid.Count];
        liquids = new GeneratedLiquid[grid.Count];

        var random = new XorShift32(seed);
        WorldGroundI = random.NextInt(GROUND_RANDOM_MIN_HEIGHT, GROUND_RANDOM_MAX_HEIGHT);
        int savanna = random.NextFloat() < 0.5f ? SAVANNA_LEFT_MIN : SAVANNA_RIGHT_MIN;
        int offset = random.NextInt(SAVANNA_LEFT_MAX - SAVANNA_LEFT_MIN);
        BirthPointJ = savanna + offset < Width ? savanna + offset : Math.Min(SAVANNA_LEFT_MIN + offset, Width / 2);

        var line = new GroundLine(WorldGroundI);
        for (int j = 0; j < Width; j++)
        {
            ground[j] = (ushort)(line.Step(j, ref random) * Math.Min(Height, DefaultHeight) / DefaultHeight);
            Draw(randomValues.AsSpan(j * Height, Height), ref random);
        }
        MountainTopLeftJ = line.MountainTopLeftJ;
        BirthPointI = G(BirthPointJ) + 1;
        HugeTrees = [.. Enumerable.Range(0, 2 * HugeTree.PerJungle).Select(number => new HugeTree(this, number))];
    }

    public TileGrid Grid { get; }
    public uint Seed { get; }
    public int Width { get; }
    public int Height { get; }

    /// <summary>The row about which the lowlands wander.</summary>
    public int WorldGroundI { get; }

    public int BirthPointI { get; }
    public int BirthPointJ { get; }
    public int MountainTopLeftJ { get; }

    internal HugeTree[] HugeTrees { get; }

    /// <summary>The ground row of a column, or of the nearest one.</summary>
    public int G(int j) => ground[Math.Clamp(j, 0, Width - 1)];

    /// <summary>The random value of a cell, or of the nearest one, in [0, 1).</summary>
    public float R(int i, int j) => randomValues[Math.Clamp(j, 0, Width - 1) * Height + Math.Clamp(i, 0, Height - 1)];

    /// <summary>The random value of a column's ground cell.</summary>
    public float GroundR(int j) => R(G(j), j);

    /// <summary>The choice that a cell's random value makes.</summary>
    public T Pick<T>(T[] choices, int i, int j) => choices[(int)(R(i, j) * choices.Length)];

    /// <summary>A stream for a pass that cannot tell beforehand how many draws it needs.</summary>
    public XorShift32 StreamOf(LoadingStepType step) => XorShift32.FromIndex(XorShift32.WangHash(Seed) + (uint)step);

    /// <summary>The tree in whose clearing a column of the jungle lies.</summary>
    internal HugeTree? HugeTreeAt(int j)
    {
        var (firstJ, firstTree) = j < JUNGLE_RIGHT_MIN ? (JUNGLE_LEFT_MIN, 0) : (JUNGLE_RIGHT_MIN, HugeTree.PerJungle);
        int clearing = (j - firstJ) / HugeTree.ClearingWidth;
        return clearing < HugeTree.PerJungle ? HugeTrees[firstTree + clearing] : null;
    }

    /// <summary>All draws fall into one frame, too short a time for the runtime to notice that this loop is hot.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    static void Draw(Span<float> values, ref XorShift32 random)
    {
        foreach (ref float value in values) value = random.NextFloat();
    }
}
