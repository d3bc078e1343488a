using static Thornveil.TileStateConst;

namespace Thornveil.WorldGeneration;

/// <summary>A kind of tile: a type in one of its states.</summary>
public readonly record struct Block(short Type, byte State = 0)
{
    public TileData Data => ConfigManager.Instance.GetTileDataByTypeAndState(Type, State);
}

/// <summary>The blocks that several passes build with.</summary>
static class Blocks
{
    public static Block Air => default;
    public static Block Mud => new(TileTypeConst.Mud);
    public static Block Stone => new(TileTypeConst.Stone);
    public static Block Sand => new(TileTypeConst.DropBlock, SAND_BLOCK);
    public static Block Snow => new(TileTypeConst.NormalBlock, SNOW_BLOCK);
    public static Block LivingWood => new(TileTypeConst.LivingWood);
    public static Block Canopy => new(TileTypeConst.NormalBlock, CANOPY_BLOCK);
    public static Block Vine => Small(TileStateConst.Vine);

    public static Block Ore(byte state) => new(TileTypeConst.OreBlock, state);

    public static Block Plant(byte state) => new(TileTypeConst.Tree, state);

    public static Block Platform(byte state) => new(TileTypeConst.Platform, state);

    public static Block Small(byte state) => new(TileTypeConst.SmallDecoration, state);

    public static Block Large(byte state) => new(TileTypeConst.LargeDecoration, state);

    public static Block RuneStone(byte state) => new(TileTypeConst.Rune, state);
}

/// <summary>A tile and the wall behind it. The default is open sky.</summary>
public readonly record struct Fill(Block Tile, short Wall = WallTypeConst.Empty)
{
    public static Fill Sky => default;
    public static Fill Rock => new(Blocks.Stone, WallTypeConst.NatureStone);
    public static Fill Earth => new(Blocks.Mud, WallTypeConst.NatureMud);
    public static Fill Wood => new(Blocks.LivingWood, WallTypeConst.LivingWood);

    /// <summary>The wall alone.</summary>
    public Fill Hollow => this with { Tile = Blocks.Air };

    public Fill SolidIf(bool solid) => solid ? this : Hollow;
}
