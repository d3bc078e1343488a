namespace Thornveil;

/// <summary>The walls behind the tiles. Saves and map packages store these numbers.</summary>
public static class WallTypeConst
{
    public const short Empty = 0;
    public const short NatureMud = 1;
    public const short Glass = 2;
    public const short Mirror = 3;
    public const short NatureStone = 4;
    public const short LivingWood = 5;
    public const short Stone = 6;
    public const short Wood = 7;
    public const short Brick = 8;
    public const short BrownWool = 9;
    public const short Cactus = 10;
    public const short Clay = 11;
    public const short Iron = 12;
    public const short Leather = 13;
    public const short Mushroom = 14;
    public const short WoodenPlank = 15;
    public const short Wool = 16;
    public const short Plaster = 17;
    public const short VerticalWoodenPlank = 18;
    public const short Dungeon = 19;
    public const short Cobble = 20;
    public const short NatureSnowStone = 21;
    public const short PrairieWood = 22;
    public const short NatureMossStone = 23;
    public const short MossStone = 24;
    public const short StoneBrick = 25;
    public const short WoodenFence = 26;
    public const short IronFence = 28;
    public const short FortressStone = 29;
    public const short FortressStoneSnow = 30;
    public const short FortressPillar = 31;

    /// <summary>The backdrop of the underground: it cannot be dug, and a built wall simply covers it.</summary>
    public static bool IsNaturalBackground(int type) => type is NatureMud or NatureStone or NatureSnowStone or NatureMossStone;

    public static bool SameForEdged(int selfType, int selfState, int otherType, int otherState) =>
        selfType == otherType && selfState == otherState;

    /// <summary>Whether two walls meet without an edge.</summary>
    public static bool LinkForEdged(int selfType, int selfState, int otherType, int otherState) =>
        SameForEdged(selfType, selfState, otherType, otherState) || ConnectsForEdgedBase(selfType, otherType);

    /// <summary>Snowy rock blends into bare rock.</summary>
    public static bool ConnectsForEdgedBase(int selfType, int otherType) =>
        (selfType, otherType) is (NatureSnowStone, NatureStone) or (NatureStone, NatureSnowStone);
}
