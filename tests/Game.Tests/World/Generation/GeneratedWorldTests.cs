using Thornveil.WorldGeneration;
using static Thornveil.TileData;
using static Thornveil.TileStateConst;

namespace Thornveil.Tests;

/// <summary>What must hold in every world. Making one takes a moment, so each seed is asked everything at once.</summary>
public class GeneratedWorldTests() : GameFixture(512, 2560)
{
    WorldGenerator generator = null!;
    Cell[] tiles = [];

    [Theory]
    [InlineData(1u)]
    [InlineData(114u)]
    [InlineData(20261226u)]
    public void ANewWorldIsSound(uint seed)
    {
        TileManager.Instance.BuildGrid();
        generator = new(Grid, seed);
        generator.Finish();
        tiles = [.. Grid.Box(0, 0, Grid.Height, Grid.Width).Where(cell => !cell.IsEmpty && !cell.IsFullBlock)];

        Assert.Multiple(TheBirthPlaceIsSafe, LargeTilesAreWhole, NothingFloats, GiantTreesStand, OresLieAtTheirDepths,
            MineCartsReachUnderPosts, CavesConnect, StructuresStandApartAndDry, ChestsAndPlantsHoldRealItems);
        Assert.DoesNotContain(Complaints, complaint => !complaint.Contains("没有足够平坦"));
    }

    void TheBirthPlaceIsSafe()
    {
        var stone = Grid[generator.World.BirthPointI, generator.World.BirthPointJ];
        Assert.Equal((TileTypeConst.LargeDecoration, Stone_of_Recall), (stone.Type, stone.State));
        Assert.Equal((TileTypeConst.Mud, TurfGrowthRules.StateGrass), (stone.Below.Type, stone.Below.State));
        Assert.DoesNotContain(generator.Structures,
            place => place.originJ <= stone.J + 64 && place.originJ + place.width > stone.J - 64);
    }

    void LargeTilesAreWhole() => Assert.DoesNotContain(tiles, cell => cell.Data.IsCrossTile
        ? !cell.Root.Has<ThornveilTileComponent.TileRootComponent>()
            || Footprint.Of(cell).Cells.Any(part => part.TileId != cell.TileId || part.Root != cell.Root)
        : cell.Root != cell);

    void NothingFloats() => Assert.DoesNotContain(tiles, cell => cell.Data.PlaceType switch
    {
        TilePlaceType.OverTile or TilePlaceType.OverMud or TilePlaceType.OverSand =>
            Footprint.Of(cell).Below.Any(floor => floor.IsEmpty),
        TilePlaceType.Vine => cell.Above.IsEmpty,
        _ => false,
    });

    void GiantTreesStand()
    {
        foreach (var tree in generator.World.HugeTrees)
            Assert.DoesNotContain(Grid.Box(tree.GroundI, tree.CenterJ, tree.Height, 1), cell => !cell.HasWall);
    }

    void MineCartsReachUnderPosts() => Assert.Contains(tiles, cell =>
        cell is { Type: TileTypeConst.SmallDecoration, State: Mine_Cart } && cell.Root != cell && cell.J % 9 == 4
        && cell.Offset(2, 0) is { Type: TileTypeConst.NormalBlock, State: WOOD_BLOCK });

    void OresLieAtTheirDepths()
    {
        const int VeinReach = 8;
        var highest = Grid.Box(0, 0, Grid.Height, Grid.Width)
            .Where(cell => cell.Type == TileTypeConst.OreBlock && !generator.Structures.Exists(place => Covers(place, cell)))
            .GroupBy(cell => cell.State).ToDictionary(ore => ore.Key, ore => ore.Max(cell => cell.I));

        byte[] gemsAndGold = [ORE_RUBY_BLOCK, ORE_EMERALD_BLOCK, ORE_SAPPHIRE_BLOCK, ORE_TOPAZ_BLOCK, ORE_GOLD_BLOCK];
        foreach (byte precious in gemsAndGold)
            Assert.InRange(highest[precious], 70, 100 + VeinReach);
        Assert.InRange(highest[ORE_SLIVER_BLOCK], 150, 160 + VeinReach);
        Assert.True(highest[ORE_IRON_BLOCK] > 400 && highest[ORE_COAL_BLOCK] > 400);
    }

    /// <summary>Caves are no lone bubbles: most belong to large systems, and the mines join some into mazes.</summary>
    void CavesConnect()
    {
        var unvisited = Grid.Box(0, 0, 270, Grid.Width).Where(cell => !cell.IsFullBlock).Select(cell => cell.Index).ToHashSet();
        var systems = new List<int>();
        foreach (int start in unvisited.ToArray().Where(unvisited.Contains))
        {
            int before = unvisited.Count;
            for (var front = new Stack<int>([start]); front.TryPop(out int index);)
                if (unvisited.Remove(index))
                    foreach (int step in (ReadOnlySpan<int>)[1, -1, Grid.Width, -Grid.Width]) front.Push(index + step);
            systems.Add(before - unvisited.Count);
        }
        Assert.InRange(systems.Where(size => size >= 500).Sum() / (float)systems.Sum(), 0.7f, 1);
        Assert.True(systems.Max() > 15_000);
    }

    void StructuresStandApartAndDry()
    {
        Assert.EndsWith("Fortress Ruin", generator.Structures[0].resourcePath);
        Assert.InRange(generator.Structures.Count, 35, 39);
        foreach (var place in generator.Structures)
        {
            var drawn = WorldBuildingResourceLoader.Load(place.resourcePath);
            Assert.DoesNotContain(Grid.Box(place.originI, place.originJ, place.height, place.width), cell =>
                drawn.GetCell(cell.I - place.originI, cell.J - place.originJ) is var meant
                && (cell.Water + cell.Lava != meant.waterVolume || (meant.tileType != 0 && cell.Type != meant.tileType)));

            bool restsOnSomething = Grid.Box(place.originI - 1, place.originJ - 1, 4, place.width + 2)
                .Any(cell => !Covers(place, cell) && (cell.IsFullBlock || cell.HasWall));
            Assert.True(restsOnSomething, $"{place.resourcePath} hangs in the air at {place.originI}, {place.originJ}");
        }
    }

    void ChestsAndPlantsHoldRealItems()
    {
        var finds = tiles.Where(cell => cell.Type == TileTypeConst.Chest && cell.Root == cell)
            .SelectMany(chest => new TileChestData(chest.ExtraData).chestDataList).ToList();
        Assert.True(finds.Count > 500);
        Assert.DoesNotContain(finds, find => ConfigManager.Instance.ItemDataMap[find.itemId].IsEmpty || find.itemCount < 1);

        var fruit = tiles.Where(cell => cell.Data.GenFruits).Select(plant => new TileFruitData(plant.ExtraData)).ToList();
        Assert.NotEmpty(fruit);
        Assert.DoesNotContain(fruit, crop =>
            ConfigManager.Instance.ItemDataMap[(int)crop.fruitItemId].IsEmpty || crop.fruitItemCount is 0 or > 20);
    }

    static bool Covers(WorldBuildingInsertionResult place, Cell cell) =>
        (uint)(cell.I - place.originI) < place.height && (uint)(cell.J - place.originJ) < place.width;
}
