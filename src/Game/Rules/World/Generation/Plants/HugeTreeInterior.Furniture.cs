using static Thornveil.ItemIDConst;
using static Thornveil.TileStateConst;

namespace Thornveil.WorldGeneration;

// What stands on the ledges. Rows here are those of the ledge itself.
sealed partial class HugeTreeInterior
{
    const float LanternChance = 0.15f, WindStoneShare = 0.55f;

    static readonly Block Table = Blocks.Small(Living_Wood_Table), Dresser = Blocks.Small(Living_Wood_Dresser);
    static readonly Block Stool = Blocks.Large(Living_Wood_Stool), Bench = Blocks.Large(Living_Wood_Bench);
    static readonly Block FlowerPot = Blocks.Small(Flower_Pot), Lantern = new(TileTypeConst.Light, Living_Wood_Lantern);
    static readonly Block Bed = new(TileTypeConst.Bed, Living_Wood_Bed), Chest = new(TileTypeConst.Chest, Living_Wood_Chest);
    static readonly Block WindStone = Blocks.RuneStone(Rune_Stone_Wind_Active);
    static readonly Block WaterStone = Blocks.RuneStone(Rune_Stone_Water_Active);

    static readonly (int ItemId, float Chance, int MaxCount)[] Provisions =
    [
        (ITEM_ID_Apple, 0.5f, 6),
        (ITEM_ID_Green_Apple, 0.5f, 4),
        (ITEM_ID_Acorn, 0.5f, 6),
        (ITEM_ID_Blueberry, 0.3f, 6),
        (ITEM_ID_Giant_Mushroom_Sapling, 0.2f, 3),
        (ITEM_ID_Cinchona_Sapling, 0.2f, 3),
        (ITEM_ID_Honey, 0.25f, 2),
        (ITEM_ID_Digestive_Flask, 0.2f, 2),
    ];

    void Furnish(int i, int first, int last)
    {
        if (last <= first) return;
        for (int j = first + random.NextInt(5); j < last; j += random.NextInt(3, 9))
        {
            switch ((int)(random.NextFloat() * 6))
            {
                case 0: SetTable(i, j); break;
                case 1: Stand(i, j, Dresser); break;
                case 2: StandPair(i, j, Bench, Stool); break;
                case 3: Stand(i, j, Bed); break;
                case 4: StandPair(i, j, FlowerPot, FlowerPot); break;
                default: StandChest(i, j); break;
            }

            if (world.TypeAt(i, j) == TileTypeConst.Platform && random.NextFloat() < LanternChance)
                world.TryPlace(i - 2 - random.NextInt(3), j - 3 + random.NextInt(7), Lantern);
        }
    }

    void SetTable(int i, int j)
    {
        bool hasStoolInFront = !Heads();
        if (hasStoolInFront) Stand(i, j, Stool);
        StandPair(i, hasStoolInFront ? j + 1 : j, Table, Stool);
    }

    /// <summary>The companion, two columns on, comes every other time.</summary>
    void StandPair(int i, int j, Block piece, Block companion)
    {
        Stand(i, j, piece);
        if (Heads()) Stand(i, j + 2, companion);
    }

    void StandChest(int i, int j)
    {
        if (!Stand(i, j, Chest)) return;
        var chest = new TileChestData();
        foreach (var (itemId, chance, maxCount) in Provisions)
            if (random.NextFloat() < chance) chest.AddItem(itemId, 1 + random.NextInt(maxCount), chest.chestDataList.Count);
        world.SetExtra(i + 1, j, chest.InCode());
    }

    bool TryRaiseRuneStone(int i, int first, int last)
    {
        if (last <= first) return false;
        int inset = Heads() ? 1 : 2;
        int j = world.TypeAt(i, first) == TileTypeConst.LivingWood ? first + inset : last - inset;
        return Carries(i, j, WindStone)
            && Stand(i, j, random.NextFloat() < WindStoneShare ? WindStone : WaterStone);
    }

    bool Stand(int i, int j, Block piece) => Carries(i, j, piece) && world.TryPlace(i + 1, j, piece);

    bool Carries(int i, int firstJ, Block piece) => Enumerable.Range(firstJ, 1 + (piece.Data.OccupationData?.MaxJ ?? 0))
        .All(j => world.TypeAt(i, j) is TileTypeConst.Platform or TileTypeConst.LivingWood);
}
