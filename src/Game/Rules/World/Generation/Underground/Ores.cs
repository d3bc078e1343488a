using static Thornveil.ConfigManager;
using static Thornveil.TileStateConst;

namespace Thornveil.WorldGeneration;

/// <summary>Veins of ore in the rock, the precious ones deep down. Veins spread sideways, so columns go in order.</summary>
sealed class Ores(WorldDraft world)
{
    readonly record struct Vein(byte[] States, int HighestRow, float Rate, int Size);

    /// <summary>A cell that is too high for the ore it drew gets the next one that may lie there.</summary>
    static readonly Vein[] Veins =
    [
        new([ORE_RUBY_BLOCK, ORE_EMERALD_BLOCK, ORE_SAPPHIRE_BLOCK, ORE_TOPAZ_BLOCK], GEM_IMAX, GEM_RATE, GEM_GROUP),
        new([ORE_GOLD_BLOCK], GOLD_IMAX, GOLD_RATE, GOLD_GROUP),
        new([ORE_SLIVER_BLOCK], SLIVER_IMAX, SLIVER_RATE, SLIVER_GROUP),
        new([ORE_IRON_BLOCK], int.MaxValue, IRON_RATE, IRON_GROUP),
        new([ORE_COAL_BLOCK], int.MaxValue, COAL_RATE, COAL_GROUP),
    ];

    static readonly CellOffset[] Directions = [new(0, 1), new(0, -1), new(1, 0), new(-1, 0)];

    readonly Queue<(int I, int J)> front = [];

    public void SeedColumn(int j)
    {
        for (int i = world.G(j); i >= 0; i--)
            if (IsStone(i, j) && VeinAt(i, j) is { } vein)
                Spread(i, j, Blocks.Ore(world.Pick(vein.States, i + 1, j)), vein.Size);
    }

    Vein? VeinAt(int i, int j)
    {
        float r = world.R(i, j);
        foreach (var vein in Veins)
        {
            if (i <= vein.HighestRow && r < vein.Rate) return vein;
            r -= vein.Rate;
        }
        return null;
    }

    /// <summary>The larger the vein has grown, the fewer neighbours join it.</summary>
    void Spread(int i, int j, Block ore, int size)
    {
        front.Enqueue((i, j));
        for (int filled = 1; front.TryDequeue(out var cell); filled++)
        {
            world.SetTile(cell.I, cell.J, ore);
            foreach (var (up, right) in Directions)
            {
                var (nextI, nextJ) = (cell.I + up, cell.J + right);
                float r = world.R(nextI, nextJ);
                if (IsStone(nextI, nextJ) && (float)filled / size < r * r) front.Enqueue((nextI, nextJ));
            }
        }
    }

    bool IsStone(int i, int j) => world.TypeAt(i, j) == TileTypeConst.Stone;
}
