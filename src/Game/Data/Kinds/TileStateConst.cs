namespace Thornveil;

/// <summary>The states that code names. A state counts within its tile type, so the numbers recur.</summary>
public static class TileStateConst
{
    public const byte Empty = 0;

    // Tree: every plant, stage by stage
    public const byte APPLE_TREE_SAPLING = 0, APPLE_TREE_LV1 = 1, APPLE_TREE_LV2 = 2;
    public const byte HELL_ROSE_SAPLING = 3, HELL_ROSE_LV1 = 4, HELL_ROSE_LV2 = 5;
    public const byte FLY_AGARIC_LV1 = 6;
    public const byte JUNIPER_SAPLING = 7, JUNIPER_LV1 = 8;
    public const byte BERRY_BUSH_SAPLING = 9, BERRY_BUSH_LV1 = 10;
    public const byte ACACIA_SAPLING = 11, ACACIA_LV1 = 12, ACACIA_LV2 = 13;
    public const byte THORN = 14, THORN_LV1 = 15;
    public const byte GIANT_MUSHROOM_SAPLING = 16, GIANT_MUSHROOM_LV1 = 17, GIANT_MUSHROOM_LV2 = 18, GIANT_MUSHROOM_LV3 = 19;
    public const byte CINCHONA_SAPLING = 20, CINCHONA_LV1 = 21, CINCHONA_LV2 = 22;
    public const byte PIXIE_BLUE_LV1 = 23;
    public const byte REED_LV1 = 24;
    public const byte KAPOK_SAPLING = 25, KAPOK_LV1 = 26, KAPOK_LV2 = 27;
    public const byte PUMPKIN_SAPLING = 28, PUMPKIN_LV1 = 29, PUMPKIN_LV2 = 30, PUMPKIN_LV3 = 31;
    public const byte SPIRIT_LAIR_SAPLING = 32, SPIRIT_LAIR_LV1 = 33, SPIRIT_LAIR_LV2 = 34;
    public const byte WATERLEAF_SAPLING = 35, WATERLEAF_LV1 = 36;
    public const byte CACTUS_SAPLING = 37, CACTUS_LV1 = 38, CACTUS_LV2 = 39;
    public const byte SHIITAKE_LV1 = 40;
    public const byte SPRUCE_SAPLING = 41, SPRUCE_LV1 = 42, SPRUCE_LV2 = 43;
    public const byte FLY_AGARIC = 44;
    public const byte REED = 45;
    public const byte SHIITAKE = 46;
    public const byte PIXIE_BLUE = 47;
    public const byte BAOBAB = 48;
    public const byte SUNFLOWER_SAPLING = 49, SUNFLOWER_LV1 = 50;
    public const byte WHEAT_SAPLING = 51, WHEAT_LV1 = 52;
    public const byte FROST_FRUIT_TREE_SAPLING = 53, FROST_FRUIT_TREE_LV1 = 54;

    // DropBlock (sand) and NormalBlock
    public const byte SAND_BLOCK = 0;
    public const byte CANOPY_BLOCK = 3;
    public const byte SNOW_BLOCK = 9;
    public const byte WOOD_BLOCK = 10;
    public const byte OBSIDIAN_BLOCK = 15;

    // Platform
    public const byte WOODEN_PLATFORM_CENTER = 0, WOODEN_PLATFORM_LEFT = 1, WOODEN_PLATFORM_RIGHT = 2;
    public const byte LIVING_WOODEN_PLATFORM_CENTER = 3, LIVING_WOODEN_PLATFORM_LEFT = 4, LIVING_WOODEN_PLATFORM_RIGHT = 5;
    public const byte FORTRESS_PLATFORM_CENTER = 6, FORTRESS_PLATFORM_LEFT = 7, FORTRESS_PLATFORM_RIGHT = 8;

    // Chest
    public const byte Wooden_Chest = 0;
    public const byte Living_Wood_Chest = 1;
    public const byte Worn_Wooden_Cupboard = 2;
    public const byte Wooden_Cabinet = 3;

    // OreBlock
    public const byte ORE_COAL_BLOCK = 0;
    public const byte ORE_IRON_BLOCK = 7;
    public const byte ORE_SLIVER_BLOCK = 6;
    public const byte ORE_GOLD_BLOCK = 3;
    public const byte ORE_RUBY_BLOCK = 5;
    public const byte ORE_EMERALD_BLOCK = 1;
    public const byte ORE_SAPPHIRE_BLOCK = 2;
    public const byte ORE_TOPAZ_BLOCK = 4;

    // Bed
    public const byte Bed = 0;
    public const byte Living_Wood_Bed = 1;

    // Light
    public const byte Campfire = 0;
    public const byte Torch = 1;
    public const byte Living_Wood_Lantern = 2;
    public const byte Miner_Lantern = 3;

    // SmallDecoration
    public const byte Flower_Pot = 0;
    public const byte Living_Wood_Dresser = 1;
    public const byte Living_Wood_Table = 4;
    public const byte Wooden_Table = 6;
    public const byte Fortress_Stair = 9;
    public const byte Calendar = 15;
    public const byte Gunny_Bag = 2;
    public const byte Wooden_Barrel = 3;
    public const byte Wooden_Crate = 5;
    public const byte Vine = 10;
    public const byte Waterweed = 13;
    public const byte Worn_Wooden_Table = 16;
    public const byte Worn_Wooden_Bench = 17;
    public const byte Iron_Fence = 34;
    public const byte Wooden_Fence = 35;
    public const byte Mine_Cart = 36;
    public const byte Full_Mine_Cart = 37;

    // LargeDecoration
    public const byte Living_Wood_Stool = 0;
    public const byte Living_Wood_Bench = 1;
    public const byte Wooden_Chair = 2;
    public const byte Worn_Wooden_Stool = 3;
    public const byte Bathtub = 5;
    public const byte Sofa = 9;
    public const byte Wooden_Stool = 10;
    public const byte Toilet = 11;
    public const byte Stable = 12;
    public const byte Stone_of_Recall = 16;
    public const byte Single_Sofa = 21;
    public const byte Recharge_Stone = 22;
    public const byte Fireplace = 23;

    // Door
    public const byte Living_Wood_Door = 1;
    public const byte Barn_Door = 3;
    public const byte Iron_Door = 4;
    public const byte Wooden_Trapdoor = 5;

    // SingleContainer
    public const byte Item_Frame = 1;
    public const byte Item_Frame_Brown = 2;
    public const byte Armor_Stand = 3;
    public const byte Weapon_Rack = 4;
    public const byte Dinner_Plate = 5;

    // Rune
    public const byte Rune_Stone_Earth = 0, Rune_Stone_Earth_Active = 1;
    public const byte Rune_Stone_Wind = 2, Rune_Stone_Wind_Active = 3;
    public const byte Rune_Stone_Fire = 4, Rune_Stone_Fire_Active = 5;
    public const byte Rune_Stone_Water = 6, Rune_Stone_Water_Active = 7;

    // Stone
    public const byte STONE_ICE = 3;

    // MudIce
    public const byte MUD_ICE_NORMAL = 0;
    public const byte MUD_ICE_TURF = 1;
}
