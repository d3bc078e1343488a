using Engine.Resources;
using Thornveil.MapEditor;
using Thornveil.WorldGeneration;
using Worlds;

namespace Thornveil.Tests;

public class StructureTests : GameFixture
{
    const int Ground = 20;

    readonly WorldDraft world;
    readonly WorldBuildingInserter inserter;

    public StructureTests() : base(64, 128)
    {
        EnterEmptyWorld();
        world = new(TileManager.Instance.Grid, seed: 1);
        inserter = new(world);
        Array.Fill<ushort>(TileManager.groundHeightArray, Ground);
    }

    static Structure Box(int width = 4, int height = 4) => new("box", SampleMaps.Empty(width, height));

    [Fact]
    public void ThePackagesAndSignTextsInTheContentAreThoseOfTheTwentyDrawings()
    {
        var drawings = StructureShelf.ReadAll().Select(drawing => drawing.Structure).ToList();
        Assert.Equal(20, drawings.Count);
        Assert.Empty(from drawing in drawings where !StructureShelf.IsPublished(drawing) select drawing.ResourcePath);
        Assert.Equal(drawings.SelectMany(drawing => drawing.Signs),
            TableFile.Read(nameof(StructureSignData), StructureSignData.Parse));
    }

    /// <summary>It does only from a grave without a record of its contents.</summary>
    [Fact]
    public void AGhoulMayRiseFromOneGraveOfTheRuin()
    {
        var ruin = WorldBuildingResourceLoader.Load(WorldBuildingResourceLoader.Folder + "Fortress Ruin");
        var graves = Enumerable.Range(0, ruin.Width * ruin.Height)
            .Where(index => ruin.GetCellByIndex(index).tileType == TileTypeConst.TombStone);
        Assert.Single(graves, grave => !ruin.Extras.ContainsKey(grave));
    }

    [Theory]
    [InlineData(2, 5, null)]
    [InlineData(1, 5, "there is no way back from column 1, row 1")]
    [InlineData(5, 9, "in column 5, row 9 is out of reach")]
    public void ADrawingMustLetAVisitorReachItsChestsAndLeaveAgain(int pitFloor, int ledge, string? complaint)
    {
        string file = Engine.Storage.DataFolder.PathOf("pit.txt");
        var rows = Enumerable.Range(0, 12).Select(i =>
        {
            char bank = i < 5 ? '#' : '.', pit = i < pitFloor ? '#' : '.';
            string chamber = i < ledge ? "####" : "....";
            if (i == ledge) chamber = "...c";
            return $"{i} |{bank}{pit}{chamber}|";
        });
        File.WriteAllLines(file,
        [
            "size 6 12", "biome underground", "legend", "# tile 2/0 stone", "c tile 5/0 chest",
            "tiles", .. rows, "markers", "entry 0 5 way-in",
        ]);

        string complaints = string.Join("; ", new Visit(StructureDrawing.Read(file)).Complaints());
        Assert.True(complaint is null ? complaints == "" : complaints.EndsWith(complaint), complaints);
    }

    [Fact]
    public void AHouseArrivesWithItsLootItsSignItsDoorsAndItsAnimals()
    {
        var house = StructureShelf.ReadAll().First(drawing => drawing.Map.Manifest.displayName == "ALL-AlpacaHouse").Structure;
        Assert.True(inserter.TryInsertAbsolute(house, 18, 10, out _));

        var origin = world.Grid[18, 10];
        Assert.Equal(55000001, new TileChestExtraData(origin.Offset(9, 19).ExtraData).chestDataList[0].itemId);
        Assert.StartsWith("羊驼旅店\n", new TileSignExtraData(origin.Offset(3, 1).ExtraData).message);
        Assert.Equal(origin.Offset(3, 22), origin.Offset(4, 22).Root);
        Assert.Equal(TileFacingRules.FlipXShapeMask, world.ShapeAt(18 + 3, 10 + 22));
        Assert.Equal((21.5f, 21f), (inserter.Results[0].entities[0].x, inserter.Results[0].entities[0].y));
    }

    /// <summary>The player's package lies in the file of the inn, whose sign has its text at (3, 1).</summary>
    [Theory]
    [InlineData("小屋", "", false), InlineData("ALL-AlpacaHouse", "", false), InlineData("ALL-AlpacaHouse", "Thornveil", true)]
    public void ADrawnHouseKeepsItsChestAndItsSignWhereTheReplacedOneHadASign(string name, string author, bool isTheInnChanged)
    {
        const string Inn = "ALL-AlpacaHouse";
        MapDocument withChest = SampleMaps.Empty(8, 8, name), withSign = SampleMaps.Empty(8, 8, name);
        int index = withChest.GetIndex(3, 1);
        byte[] apples = MapEditorTileExtraRegistry.EncodeChest([new(0, ItemIDConst.ITEM_ID_Apple, 7)]);
        withChest.SetCellByIndex(index, new() { tileType = TileTypeConst.Chest, tileState = TileStateConst.Wooden_Cabinet });
        withChest.Extras[index] = new() { cellIndex = index, extraType = MapEditorTileExtraRegistry.ChestV1, payload = apples };
        withSign.SetCellByIndex(index, new() { tileType = TileTypeConst.Sign });

        var drawn = withChest;
        Assets.Provide("drawn", _ => new Package(drawn).Zip());
        Assets.Redirect(WorldBuildingResourceLoader.Folder + Inn, "drawn");
        Assert.Equal(apples, Insert().ExtraData);
        drawn = withSign;
        Assert.Equal(isTheInnChanged, new TileSignExtraData(Insert().ExtraData).message.StartsWith("羊驼旅店"));

        Cell Insert()
        {
            drawn.Manifest.author = author;
            var pipeline = new WorldBuildingStructurePipeline(world, new(1));
            pipeline.Step(Inn, house => pipeline.TryAbsolute(house, 30, 30))();
            return world.Grid[33, 31];
        }
    }

    [Theory]
    [InlineData(60, 0, null)]
    [InlineData(61, 0, "建筑范围超出世界边界")]
    [InlineData(30, 34, "建筑与已有建筑重叠")]
    [InlineData(30, 35, null)]
    [InlineData(26, 26, "建筑与已有建筑重叠")]
    [InlineData(7, 7, "目标位置有水或岩浆，不能放置建筑或篝火")]
    [InlineData(10, 11, "目标位置有水或岩浆，不能放置建筑或篝火")]
    [InlineData(9, 11, null)]
    public void ASiteMustBeInsideTheWorldApartFromOthersAndDry(int i, int j, string? refusal)
    {
        inserter.TryInsertAbsolute(Box(), 30, 30, out _);
        world.SetLiquid(10, 10, GeneratedLiquid.Water);
        var camp = Box();
        camp.Document.SetCell(0, 0, new() { tileType = TileTypeConst.Light });
        Assert.Equal(refusal, inserter.TryInsertAbsolute(camp, i, j, out string error) ? null : error);
    }

    [Fact]
    public void WhatReachesIntoTheSiteOrStoodOnItGoesWholeAndNoSkyShowsUnderground()
    {
        world.TryPlace(16, 9, new(TileTypeConst.Chest, TileStateConst.Wooden_Cabinet));
        world.SetExtra(16, 9, [1]);
        world.SetTile(20, 12, Blocks.Mud);
        world.TryPlace(21, 12, Blocks.Plant(TileStateConst.APPLE_TREE_LV2));
        world.Set(18, 11, Fill.Earth);
        world.Set(20, 11, Fill.Earth);

        Assert.True(inserter.TryInsertAbsolute(Box(), 17, 10, out _));

        Assert.DoesNotContain(world.Grid.Box(0, 0, 64, 128),
            cell => !cell.IsEmpty || cell.Root != cell || cell.OwnExtraData is not null);
        Assert.Equal([WallTypeConst.NatureStone, WallTypeConst.NatureMud, WallTypeConst.NatureStone, WallTypeConst.Empty],
            world.Grid.Box(17, 11, 4, 1).Select(cell => cell.WallType));
    }

    [Fact]
    public void ABoughThatIsCutOffItsTreeGoesWithItsLeavesAndVines()
    {
        world.Set(30, 50, Fill.Wood);
        for (int j = 51; j <= 56; j++) world.SetTile(30, j, Blocks.LivingWood);
        world.SetTile(31, 56, Blocks.Canopy);
        world.SetTile(29, 56, Blocks.Vine);

        Assert.True(inserter.TryInsertAbsolute(Box(), 29, 52, out _));
        Assert.Equal([50, 51], world.Grid.Box(0, 0, 64, 128).Where(cell => !cell.IsEmpty).Select(cell => cell.J));
    }

    [Fact]
    public void LargeTilesAreJoinedEvenWhereTheMapHasNoRecordOfThem()
    {
        var room = Box();
        var bed = new Block(TileTypeConst.Bed);
        foreach (var (i, j) in bed.Data.OccupationData!.Offsets) room.Document.SetCell(i, j, new() { tileType = bed.Type });

        Assert.True(inserter.TryInsertAbsolute(room, 30, 30, out _));
        Assert.True(CrossTileLinks.IsWhole(world.Grid[30, 30]));
    }

    [Fact]
    public void AStructureWhosePackageIsMissingIsLeftOutWithAWarning()
    {
        var pipeline = new WorldBuildingStructurePipeline(world, new(1));
        pipeline.Step("Nowhere", _ => Assert.Fail("there is nothing to place"))();
        pipeline.Step("ALL-StrawA", hut => pipeline.TryAbsolute(hut, 30, 30))();

        Assert.EndsWith("未找到建筑资源: Resources/Thornveil/MapStructures/Nowhere.bytes", Assert.Single(Complaints));
        Assert.Single(pipeline.Results);
    }

    [Fact]
    public void AStructureNearTheBirthPointKeepsItsDistanceOrIsLeftOutWithAWarning()
    {
        var pipeline = new WorldBuildingStructurePipeline(world, new(1));
        pipeline.TryNearSpawn(Box(), spawnDistance: 10, distanceTolerance: 5, maxGroundSlope: 0, preferRight: false);
        pipeline.TryNearSpawn(Box(), spawnDistance: 500, distanceTolerance: 5, maxGroundSlope: 0, preferRight: true);

        var place = Assert.Single(pipeline.Results);
        Assert.Equal((Ground + 1, world.BirthPointJ - 10), (place.originI, place.originJ + place.width - 1));
        Assert.EndsWith("出生点附近嵌入失败 box: 出生点附近没有可容纳建筑的地面", Assert.Single(Complaints));
    }

    [Fact]
    public void TheWaysOfFindingASitePassOverSteepGround()
    {
        for (int j = 0; j < 50; j++) TileManager.groundHeightArray[j] = (ushort)(Ground + j % 5 * 4);
        var random = new XorShift32(1);

        inserter.TryInsertOnFlatSurface(Box(), new(10, 20, 40), ref random, out string steep);
        inserter.TryInsertSavannaGiantTree(Box(30), 60, 94, ref random, out string narrow);
        inserter.TryInsertSavannaGiantTree(Box(30), 60, 120, ref random, out string bare);
        Assert.Equal(("指定区间内没有足够平坦的地面", "草原巨木放置区间过窄", "草原巨木未找到根部有墙的位置"), (steep, narrow, bare));

        inserter.TryInsertOnFlatSurface(Box(), new(10, 20, 100), ref random, out _);
        inserter.TryInsertNearSpawn(
            Box(), spawnJ: 10, spawnDistance: 3, distanceTolerance: 5, maxGroundSlope: 0, preferRight: true, out _);
        Assert.Equal([(18, 50), (27, 15)], inserter.Results.Select(place => (place.originI, place.originJ)));
    }

    [Fact]
    public void AWorkOfTheEditorReplacesABuiltInStructureOnlyIfItIsASection()
    {
        const string BuiltIn = WorldBuildingResourceLoader.Folder + "ALL-BEE";
        MapDocument section = SampleMaps.Empty(), wholeWorld = MapDocument.Create("世界", "", MapWorkType.FullWorld, 3, 3);
        new MapEditorRepository().Save(section);
        new MapEditorRepository().Save(wholeWorld);

        Assert.Equal("小岛", NameOf(section.Manifest.workGuid));
        Assert.Equal("ALL-BEE", NameOf("unknown"));
        Assert.Empty(Complaints);
        Assert.Equal("ALL-BEE", NameOf(wholeWorld.Manifest.workGuid));
        Assert.EndsWith("必须是“地图片段”类型", Assert.Single(Complaints));

        static string NameOf(string guid) => WorldBuildingResourceLoader.LoadPreferLocalWork(BuiltIn, guid).Manifest.displayName;
    }

    [Fact]
    public void ItemsAreThereAtOnceAndCreaturesWaitForThePlayer()
    {
        var options = MapEntityRuntimeOptions.Default;
        WorldBuildingEntitySpawnCoordinator.Enqueue(
        [
            new(MapEntityKind.Item, ItemIDConst.ITEM_ID_Apple, 100, 5, false, [], options),
            new(MapEntityKind.Creature, 200000, 30, 5, false, [], options),
            new(MapEntityKind.Creature, 200000, 100, 5, false, [], options),
        ]);
        Seconds(0.5f);
        Assert.Equal((1, 2), (UnitManager.Instance.Units.Count, WorldBuildingEntitySpawnCoordinator.PendingCreatures.Count));

        UnitManager.Instance.ResetForMapEditorPreview(new(10, 5));
        Assert.False(WorldBuildingEntitySpawnCoordinator.HasPendingCreatures, "they belonged to the world that was cleared");

        WorldBuildingEntitySpawnCoordinator.Enqueue(
        [
            new(MapEntityKind.Creature, 200000, 30, 5, false, [], options),
            new(MapEntityKind.Creature, 200000, 40, 5, false, [], options),
        ]);
        Seconds(0.5f);
        Assert.Equal(40, Assert.Single(WorldBuildingEntitySpawnCoordinator.PendingCreatures).x);
        Assert.Equal(2, UnitManager.Instance.Units.Count);
    }
}
