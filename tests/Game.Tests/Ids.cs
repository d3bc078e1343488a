namespace Thornveil.Tests;

/// <summary>The tiles and items that tests of several subjects use. One that a single class needs stands in that class.</summary>
static class Ids
{
    public const int Mud = 10000, Stone = 20000, Brick = 110000, Wood = 110010, Plank = 100000, WoodenWall = 20070000;
    public const int Torch = 180001, Chest = 50000, Bed = 170000, Door = 210000, Sapling = 30000, AppleTree = 30002;
    public const int Apple = 70000000, Sword = 50000000, Pickaxe = 50000001, LifeBranch = 50000023;
    public const int CraftingTable = 60000, Furnace = 70000, AlchemyTable = 80000, EnchantmentTable = 90000;
    public const int IronOre = 130007, IronIngot = 40000030, Sand = 140000, Glass = 110002, Coal = 40000024;
    public const int BlankBook = 40000093, BlankScroll = 40000094, Fireball = 60000000;
}
