namespace Thornveil;

/// <summary>The families of tiles. Saves and map packages store these numbers.</summary>
public static class TileTypeConst
{
    public const short Empty = 0;
    public const short Mud = 1;
    public const short Stone = 2;
    public const short Tree = 3;
    public const short Sign = 4;
    public const short Chest = 5;
    public const short CraftingTable = 6;
    public const short Furnace = 7;
    public const short AlchemyTable = 8;
    public const short EnchantmentTable = 9;
    public const short Platform = 10;
    public const short NormalBlock = 11;
    public const short LivingWood = 12;
    public const short OreBlock = 13;
    public const short DropBlock = 14;
    public const short BeehiveBlock = 15;
    public const short TriggerBlock = 16;
    public const short Bed = 17;
    public const short Light = 18;
    public const short SmallDecoration = 19;
    public const short LargeDecoration = 20;
    public const short Door = 21;
    public const short SingleContainer = 22;
    public const short MultipleContainer = 23;
    public const short TombStone = MultipleContainer;
    public const short Rune = 24;
    public const short FortressChamberGate = 25;
    public const short MudIce = 26;
}
