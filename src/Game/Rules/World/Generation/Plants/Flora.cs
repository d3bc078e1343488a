using static Thornveil.TileStateConst;

namespace Thornveil.WorldGeneration;

/// <summary>
/// What grows where. The further from the birth point and the deeper, the stranger the plants. Each list names a
/// plant as often as its weight says; the order decides which draw gives which, so it is part of what a seed means.
/// </summary>
static class Flora
{
    const int MiddleFrom = 257, FarFrom = 769;
    const int DeepFrom = 81, DeepestFrom = 181;

    static readonly byte[] Coast = Weighted((CACTUS_SAPLING, 2), (CACTUS_LV1, 3), (CACTUS_LV2, 3), (REED, 2), (REED_LV1, 2));

    static readonly byte[] NearSavanna = Weighted(
        (ACACIA_SAPLING, 1), (ACACIA_LV1, 3), (ACACIA_LV2, 2), (APPLE_TREE_SAPLING, 1), (APPLE_TREE_LV1, 3), (APPLE_TREE_LV2, 2),
        (BERRY_BUSH_SAPLING, 1), (BERRY_BUSH_LV1, 7));

    static readonly byte[] Orchard =
        [ACACIA_SAPLING, ACACIA_LV2, APPLE_TREE_SAPLING, APPLE_TREE_LV2, BERRY_BUSH_SAPLING, BERRY_BUSH_LV1];
    static readonly byte[] Pumpkins = [PUMPKIN_SAPLING, PUMPKIN_LV1, PUMPKIN_LV2, PUMPKIN_LV3];

    static readonly byte[] MiddleSavanna =
    [
        .. Orchard, .. Weighted((KAPOK_SAPLING, 1), (KAPOK_LV1, 3), (KAPOK_LV2, 4)), .. Pumpkins,
        SUNFLOWER_SAPLING, SUNFLOWER_LV1,
    ];

    static readonly byte[] FarSavanna =
    [
        .. Orchard, KAPOK_SAPLING, KAPOK_LV1, KAPOK_LV2, .. Pumpkins,
        .. Weighted((SUNFLOWER_SAPLING, 2), (SUNFLOWER_LV1, 7), (WHEAT_SAPLING, 2), (WHEAT_LV1, 7)),
    ];

    static readonly byte[] NearJungle = Weighted(
        (SHIITAKE, 4), (SHIITAKE_LV1, 4), (THORN, 3), (THORN_LV1, 3), (WATERLEAF_SAPLING, 2), (WATERLEAF_LV1, 4));

    static readonly byte[] MiddleJungle = Weighted(
        (SHIITAKE, 2), (SHIITAKE_LV1, 2), (THORN, 1), (THORN_LV1, 1), (WATERLEAF_SAPLING, 1), (WATERLEAF_LV1, 1),
        (CINCHONA_SAPLING, 1), (CINCHONA_LV1, 2), (CINCHONA_LV2, 3), (KAPOK_SAPLING, 1), (KAPOK_LV1, 2), (KAPOK_LV2, 3));

    static readonly byte[] FarJungle = Weighted(
        (SHIITAKE, 1), (SHIITAKE_LV1, 1), (THORN, 1), (THORN_LV1, 1), (WATERLEAF_SAPLING, 1), (WATERLEAF_LV1, 2),
        (CINCHONA_SAPLING, 1), (CINCHONA_LV1, 2), (CINCHONA_LV2, 2), (KAPOK_SAPLING, 1), (KAPOK_LV1, 2), (KAPOK_LV2, 2),
        (FLY_AGARIC, 3), (FLY_AGARIC_LV1, 3),
        (GIANT_MUSHROOM_SAPLING, 1), (GIANT_MUSHROOM_LV1, 2), (GIANT_MUSHROOM_LV2, 2), (GIANT_MUSHROOM_LV3, 1),
        (SPIRIT_LAIR_SAPLING, 1), (SPIRIT_LAIR_LV1, 2), (SPIRIT_LAIR_LV2, 3));

    static readonly byte[] Mountain = Weighted(
        (JUNIPER_SAPLING, 1), (JUNIPER_LV1, 2), (SPRUCE_SAPLING, 1), (SPRUCE_LV1, 1), (SPRUCE_LV2, 1));

    static readonly byte[] FarMountain = [.. Mountain, .. Weighted((FROST_FRUIT_TREE_SAPLING, 1), (FROST_FRUIT_TREE_LV1, 2))];

    static readonly byte[] Hell = Weighted(
        (HELL_ROSE_SAPLING, 1), (HELL_ROSE_LV1, 3), (HELL_ROSE_LV2, 2), (FLY_AGARIC_LV1, 1), (GIANT_MUSHROOM_LV3, 1));

    static readonly byte[] ShallowCaves = Weighted(
        (SHIITAKE, 5), (SHIITAKE_LV1, 5), (PIXIE_BLUE, 2), (PIXIE_BLUE_LV1, 2), (WATERLEAF_SAPLING, 1), (WATERLEAF_LV1, 2),
        (FLY_AGARIC, 1), (FLY_AGARIC_LV1, 1), (GIANT_MUSHROOM_SAPLING, 1));

    static readonly byte[] DeepCaves = Weighted(
        (SHIITAKE, 2), (SHIITAKE_LV1, 2), (PIXIE_BLUE, 4), (PIXIE_BLUE_LV1, 3), (WATERLEAF_SAPLING, 1), (WATERLEAF_LV1, 4),
        (FLY_AGARIC, 1), (FLY_AGARIC_LV1, 1), (GIANT_MUSHROOM_SAPLING, 1), (GIANT_MUSHROOM_LV1, 1));

    static readonly byte[] DeepestCaves = Weighted(
        (SHIITAKE, 1), (SHIITAKE_LV1, 1), (PIXIE_BLUE, 1), (PIXIE_BLUE_LV1, 2), (WATERLEAF_SAPLING, 1), (WATERLEAF_LV1, 2),
        (FLY_AGARIC, 2), (FLY_AGARIC_LV1, 2),
        (GIANT_MUSHROOM_SAPLING, 1), (GIANT_MUSHROOM_LV1, 2), (GIANT_MUSHROOM_LV2, 2), (GIANT_MUSHROOM_LV3, 3));

    /// <param name="distance">Columns from the birth point.</param>
    /// <param name="depth">Rows below the ground.</param>
    public static byte[] Of(BiomeType biome, int distance, int depth) => (biome, distance) switch
    {
        (BiomeType.Coast, _) => Coast,
        (BiomeType.Savanna, < MiddleFrom) => NearSavanna,
        (BiomeType.Savanna, < FarFrom) => MiddleSavanna,
        (BiomeType.Savanna, _) => FarSavanna,
        (BiomeType.Jungle, < MiddleFrom) => NearJungle,
        (BiomeType.Jungle, < FarFrom) => MiddleJungle,
        (BiomeType.Jungle, _) => FarJungle,
        (BiomeType.SnowMountain, < FarFrom) => Mountain,
        (BiomeType.SnowMountain, _) => FarMountain,
        (BiomeType.Hell, _) => Hell,
        _ => InCaves(depth),
    };

    static byte[] InCaves(int depth) => depth switch
    {
        < DeepFrom => ShallowCaves,
        < DeepestFrom => DeepCaves,
        _ => DeepestCaves,
    };

    static byte[] Weighted(params (byte State, int Weight)[] plants) =>
        [.. plants.SelectMany(plant => Enumerable.Repeat(plant.State, plant.Weight))];
}
