using static Thornveil.BiomeManager;
using static Thornveil.ConfigManager;
using static Thornveil.TileStateConst;

namespace Thornveil.WorldGeneration;

/// <summary>Visits every cell once, bottom row first, and gives it the turf, plant, vine or rune stone of its biome.</summary>
sealed class Decoration(WorldDraft world)
{
    const int RuneStoneWidth = 3;
    const int PlotWidth = SAVANNA_VEGETATION_DENSITY, PlotPlaces = SAVANNA_VEGETATION_RANDOM_RANGE;
    const int MaxWaterweed = 2;

    public void DecorateCell(int index)
    {
        var (i, j) = Math.DivRem(index, world.Width);
        if (world.TypeAt(i, j) != TileTypeConst.Empty)
        {
            if (i + 1 < world.Height && !world.IsFullBlock(i + 1, j)) Overgrow(i, j, GetBiomeType(i, j));
        }
        else if (i > 0)
        {
            var biome = GetBiomeType(i, j);
            if (biome == BiomeType.UnderGround) Vines.HangInCave(world, i, j);
            if (world.TypeAt(i - 1, j) != TileTypeConst.Empty) Settle(i, j, biome, floor: world.TileAt(i - 1, j));
        }
    }

    /// <summary>For ground that lies open.</summary>
    void Overgrow(int i, int j, BiomeType biome)
    {
        short type = world.TypeAt(i, j);
        bool isFlooded = world.HasLiquid(i + 1, j);
        bool getsTurf = biome switch
        {
            BiomeType.Coast or BiomeType.SnowMountain => world.IsMudOrStone(i, j),
            BiomeType.Savanna => world.IsMudOrStone(i, j) && !isFlooded,
            BiomeType.Jungle => world.IsMudOrStone(i, j) || type == TileTypeConst.LivingWood,
            BiomeType.UnderGround => type == TileTypeConst.Mud && !isFlooded,
            _ => false,
        };
        if (getsTurf) world.SetTile(i, j, new(type, TurfGrowthRules.StateTurf));
        else if (biome == BiomeType.UnderGround && type == TileTypeConst.Mud) GrowWaterweed(i, j);
    }

    void GrowWaterweed(int bedI, int j)
    {
        int top = bedI + (int)((MaxWaterweed + 1) * world.R(bedI, j));
        for (int i = bedI + 1; i <= top && world.HasLiquid(i, j); i++) world.TryPlace(i, j, Blocks.Small(Waterweed));
    }

    /// <summary>For an empty cell with something under it.</summary>
    void Settle(int i, int j, BiomeType biome, Block floor)
    {
        bool onMud = floor.Type == TileTypeConst.Mud;
        bool isCaveBed = world.IsMudOrStone(i - 1, j) && j % UNDERGROUND_VEGETATION_DENSITY == 0;
        bool isLucky = world.R(i, j) < UNDERGROUND_VEGETATION_PROBABILITY;
        bool getsPlant = biome switch
        {
            BiomeType.Coast => onMud ? IsTreeColumn(j) : floor == Blocks.Sand && IsTreeColumn(j, drawOffset: 1),
            BiomeType.Savanna or BiomeType.Jungle => onMud && IsTreeColumn(j),
            BiomeType.SnowMountain => (onMud || floor == Blocks.Snow) && IsTreeColumn(j),
            BiomeType.UnderGround => isCaveBed && isLucky && !world.HasLiquid(i, j),
            BiomeType.InSideSnowMountain or BiomeType.Hell => isCaveBed && isLucky,
            _ => isCaveBed,
        };

        if (getsPlant)
        {
            byte[] flora = Flora.Of(biome, distance: Math.Abs(j - world.BirthPointJ), depth: world.G(j) - i);

            // Below ground only a low draw gets a plant at all. Unless it is stretched, it always picks the list's first kind.
            bool isInCave = biome is BiomeType.UnderGround or BiomeType.InSideSnowMountain or BiomeType.Hell;
            float draw = world.R(i, j) / (isInCave ? UNDERGROUND_VEGETATION_PROBABILITY : 1);
            int kind = Math.Min((int)(draw * flora.Length), flora.Length - 1);
            world.TryPlace(i, j, Blocks.Plant(flora[kind]));
        }
        else if (biome == BiomeType.Savanna && floor == Blocks.Sand && world.R(i, j) > 0.5f)
            world.TryPlace(i, j, Blocks.Plant(REED_LV1));

        if (j % RuneStoneWidth == 0 && RuneStoneFor(i, j, biome) is { } state) world.TryPlace(i, j, Blocks.RuneStone(state));
    }

    /// <summary>On the surface every ten columns hold one tree, somewhere in their first five.</summary>
    bool IsTreeColumn(int j, int drawOffset = 0) =>
        j % PlotWidth == (int)(PlotPlaces * world.GroundR(j - j % PlotWidth + drawOffset));

    byte? RuneStoneFor(int i, int j, BiomeType biome)
    {
        Block left = world.TileAt(i - 1, j), middle = world.TileAt(i - 1, j + 1), right = world.TileAt(i - 1, j + 2);
        bool wantsWater = j is >= SNOW_MOUNTAIN_HALF_LEFT and <= SNOW_MOUNTAIN_HALF_RIGHT
            && world.R(i + 1, j) < RUNE_STONE_WATER_PROBABILITY && IsIcy(middle) && IsIcy(right);
        return biome switch
        {
            BiomeType.Coast when world.R(i, j) < RUNE_STONE_EARTH_PROBABILITY && All(IsSoft) => Rune_Stone_Earth_Active,
            BiomeType.Jungle when world.R(i, j) < RUNE_STONE_WIND_PROBABILITY && All(IsTreeLedge) => Rune_Stone_Wind_Active,
            BiomeType.Hell when world.R(i + 1, j) < RUNE_STONE_FIRE_PROBABILITY && All(IsStone) => Rune_Stone_Fire_Active,
            BiomeType.SnowMountain when wantsWater && (left.Type == TileTypeConst.Mud || left == Blocks.Snow) =>
                Rune_Stone_Water_Active,
            BiomeType.InSideSnowMountain when wantsWater && IsIcy(left) => Rune_Stone_Water_Active,
            _ => null,
        };

        bool All(Func<Block, bool> suits) => suits(left) && suits(middle) && suits(right);
    }

    public static bool IsSoft(Block floor) => floor.Type == TileTypeConst.Mud || floor == Blocks.Sand;

    static bool IsStone(Block floor) => floor.Type == TileTypeConst.Stone;

    static bool IsIcy(Block floor) => IsStone(floor) || floor == Blocks.Snow;

    static bool IsTreeLedge(Block floor) => floor == Blocks.Platform(LIVING_WOODEN_PLATFORM_CENTER);
}
