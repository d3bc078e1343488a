using System.Runtime.CompilerServices;

namespace Thornveil.WorldGeneration;

/// <summary>Vines hang from the ceilings of shallow caves and from everything in the jungle.</summary>
static class Vines
{
    const int ShallowestCave = 6, DeepestCave = 160;
    const int HighestCanopy = 145, UpperCanopyFrom = 37, CanopyGap = 7;

    /// <summary>They are thickest near the birth point, where a new player needs them to climb out.</summary>
    public static void HangInCave(WorldDraft world, int i, int j)
    {
        if (i < 2 || world.G(j) - i is < ShallowestCave or > DeepestCave) return;
        int distance = Math.Abs(j - world.BirthPointJ);
        TryHang(world, i, j, chance: (world.TypeAt(i + 1, j), distance) switch
        {
            (TileTypeConst.Stone, < 321) => 0.176f,
            (TileTypeConst.Stone, < 769) => 0.132f,
            (TileTypeConst.Stone, _) => 0.099f,
            (TileTypeConst.Mud, < 321) => 0.32f,
            (TileTypeConst.Mud, < 769) => 0.24f,
            (TileTypeConst.Mud, _) => 0.18f,
            _ => 0,
        });
    }

    /// <summary>Optimised from the start, or the runtime would stop the frame in mid-loop to do so.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static void GenerateJungleCanopyVines(WorldDraft world)
    {
        for (int j = 0; j < world.Width; j++)
        {
            if (BiomeManager.BandOf(j) != BiomeType.Jungle) continue;
            for (int height = 2; height <= HighestCanopy; height++)
            {
                int i = world.G(j) + height;
                if (TryHang(world, i, j, JungleChance(world.TileAt(i + 1, j), height))) height += CanopyGap - 1;
            }
        }
    }

    /// <summary>From a cell downwards, until something is in the way.</summary>
    public static void Hang(WorldDraft world, int topI, int j, int length)
    {
        for (int i = topI; i > topI - length && world.IsOpen(i, j); i--) world.SetTile(i, j, Blocks.Vine);
    }

    static float JungleChance(Block above, int height)
    {
        if (above == Blocks.Canopy) return height < UpperCanopyFrom ? 0.24f : 0.28f;
        return above.Type switch
        {
            TileTypeConst.LivingWood => 0.2f,
            TileTypeConst.Tree when height >= 3 => 0.18f,
            _ => 0,
        };
    }

    static bool TryHang(WorldDraft world, int i, int j, float chance)
    {
        if (chance == 0 || world.R(i, j) >= chance) return false;
        if (!world.IsOpen(i, j) || !world.IsOpen(i - 1, j)) return false;
        Hang(world, i, j, length: 2 + (int)(4 * world.R(i + 1, j)));
        return true;
    }
}
