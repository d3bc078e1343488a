using static Thornveil.ConfigManager;
using static Thornveil.TileStateConst;
using static Thornveil.WorldGeneration.MinePlan;

namespace Thornveil.WorldGeneration;

/// <summary>Turns the plan of the mines into planks, posts, stairs, lanterns and what the miners left behind.</summary>
sealed class MineBuilder(WorldDraft world, MinePlan plan, MineLoot loot)
{
    const int PostColumn = 4, LanternRow = 3, LandingColumn = 6;
    const byte Step = PlatformPieces.RisingFree | PlatformPieces.ReachesUpRight;

    static readonly Fill Plank = new(new(TileTypeConst.NormalBlock, WOOD_BLOCK), WallTypeConst.NatureStone);
    static readonly Block Lantern = new(TileTypeConst.Light, Miner_Lantern);
    static readonly Block Rack = new(TileTypeConst.SingleContainer, Weapon_Rack);
    static readonly Block[] Chests = [new(TileTypeConst.Chest, Worn_Wooden_Cupboard), new(TileTypeConst.Chest, Wooden_Chest)];

    static readonly Block[] Furniture =
    [
        Blocks.Small(Wooden_Crate), Blocks.Small(Gunny_Bag), Blocks.Small(Wooden_Barrel),
        Blocks.Small(Worn_Wooden_Table), Blocks.Small(Worn_Wooden_Bench), Blocks.Large(Worn_Wooden_Stool),
    ];

    public void BuildBlock(int block)
    {
        var (i, j) = plan.OriginOf(block);
        var type = plan[block];
        if (type == MineAreaType.None || !LiesDeepEnough(i, j)) return;

        for (int row = 0; row < BlockHeight; row++)
            for (int column = 0; column < BlockWidth; column++)
            {
                if (type >= MineAreaType.StairNoExit) BuildStair(i + row, j + column, row, column, type);
                else if (row == 0) world.Replace(i, j + column, Plank);
                else if (type == MineAreaType.Room1) CarveRoom(i + row, j + column, row, column);
            }

        // Only now, or clearing the post's column would cut wide furniture in half.
        if (type == MineAreaType.Room1 && !IsSandedUp(i, j)) Furnish(i, j);
    }

    /// <summary>A room under the beach stays bare: its sand would fall on the furniture as soon as the world begins.</summary>
    bool IsSandedUp(int i, int j) => world.Grid.Box(i, j, BlockHeight, BlockWidth + 1).Any(cell => cell.TileId == TileIds.Sand);

    bool LiesDeepEnough(int i, int firstJ)
    {
        for (int j = firstJ; j < firstJ + BlockWidth; j++)
            if (world.G(j) - UNDER_GROUND_HEIGHT_OFFSET < i + BlockHeight) return false;
        return true;
    }

    /// <summary>The miners took the stone and left the ore. The post hangs from the ceiling, so that one can pass.</summary>
    void CarveRoom(int i, int j, int row, int column)
    {
        short wall = row == 1 ? WallTypeConst.Wood : WallTypeConst.Stone;
        if (column == PostColumn)
        {
            world.Replace(i, j, row >= LanternRow ? Plank : new(Blocks.Air, wall));
            return;
        }

        var leftThere = world.TypeAt(i, j) == TileTypeConst.Stone ? Blocks.Air : world.TileAt(i, j);
        world.Set(i, j, new(leftThere, wall));
    }

    void Furnish(int floorI, int firstJ)
    {
        for (int j = firstJ; j < firstJ + BlockWidth; j++)
            if (j % 2 == 0 && j != firstJ + PostColumn && world.R(floorI, j) < Mine_AREA_DECORATE_PROBABILITY)
                StandSomething(floorI + 1, j);
        HangSomething(floorI + LanternRow, firstJ);
    }

    void StandSomething(int i, int j)
    {
        var piece = world.R(i, j) switch
        {
            < 0.2f => world.Pick(Chests, i + 1, j),
            < 0.4f => Blocks.Small(Mine_Cart),
            _ => world.Pick(Furniture, i + 1, j),
        };
        if (world.TryPlace(i, j, piece, force: true) && piece.Type == TileTypeConst.Chest) world.SetExtra(i, j, loot.FillChest());
    }

    void HangSomething(int i, int j)
    {
        float r = world.R(i, j);
        if (r < 0.6f) world.TryPlace(i, j, r < 0.4f ? Lantern : Rack, force: true);
        if (r < 0.2f) world.SetExtra(i, j, new TileLightData { isOpen = false }.InCode());
    }

    void BuildStair(int i, int j, int row, int column, MineAreaType type)
    {
        if (column is 0 or BlockWidth - 1)
        {
            bool isExit = type == MineAreaType.StairTwoExit
                || type == (column == 0 ? MineAreaType.StairLeftExit : MineAreaType.StairRightExit);
            world.Replace(i, j, isExit && row is (1 or 2) ? new(Blocks.Air, WallTypeConst.Stone) : Plank);
            return;
        }

        var (tile, shape) = (row, column) switch
        {
            (0, LandingColumn) => (Blocks.Platform(WOODEN_PLATFORM_RIGHT), PlatformPieces.RisingJoined),
            (0, _) => (Blocks.Platform(WOODEN_PLATFORM_CENTER), PlatformPieces.Between),
            _ when column == row + 1 => (Blocks.Platform(WOODEN_PLATFORM_RIGHT), Step),
            _ => default((Block, byte)),
        };
        world.Replace(i, j, new(tile, WallTypeConst.Stone));
        world.SetShape(i, j, shape);
    }
}
