using Engine.Graphics;
using Engine.Input;
using Engine.Interface;
using Thornveil.MapEditor;
using Thornveil.WorldGeneration;
using ThornveilRenderCameraComponent;
using static Thornveil.MapEditor.MapEditorToolKind;

namespace Thornveil.Tests;

public class EditingTests : EditorFixture
{
    const int IronFence = 20280000;

    static MapDocument Copy() => MapDocument.CloneResized(Map, Map.Width, Map.Height).Document;

    /// <summary>Every quad of the cells in view, and every scene object of a tile, whatever order they were made in.</summary>
    static List<string> Picture()
    {
        Frames(4);
        var host = Session.WorldHost!;
        var entities = host.EditorWorld.Entities;
        var pieces = entities.Query().All<CellPictureComponent, CellPiece>().ToList()
            .SelectMany(picture => entities.GetList<CellPiece>(picture).ToArray())
            .Select(piece => $"{piece.Stratum.Index} {piece.Quad}");
        var views = host.GameObjectRoot.AllInChildren<SurfaceBase>().Select(view => $"{view.Object.Name} {view.Object.Position}");
        return [.. pieces.Concat(views).Order()];
    }

    static void RandomGesture(Random random)
    {
        var entries = Editor.EditorView.Palette.All;
        var category = random.GetItems([0, 1, 2, 2, 2, 2, 3, 6, 8, 9], 1)[0];
        Tools.SelectPaletteItem(random.GetItems([.. entries.Where(entry => (int)entry.Category == category)], 1)[0]);
        if (random.Next(8) == 0) Tools.CycleBrushSize();
        if (random.Next(8) == 0) Tools.Layer = (MapEditorLayer)random.Next(2);
        if (random.Next(12) == 0) Use(Eyedropper, new MapPoint(random.Next(4), random.Next(30)));

        var start = new MapPoint(random.Next(3) == 0 ? random.Next(-1, 20) : 2, random.Next(-1, 31));
        var end = new MapPoint(start.I + random.Next(3) / 2, start.J + random.Next(-3, 4));
        Use(random.GetItems([Brush, Brush, Brush, Brush, Erase, Erase, RectFill, Property], 1)[0], start, end);
        if (Editor.skin.Find("MapEditorContainerEditor") is not { Active: true } dialog) return;

        Node<InputField>("物品ID").Text = $"{Apple}";
        Node<InputField>("数量").Text = $"{random.Next(1, 30)}";
        Click("填入选中格");
        Click("确定");
        if (dialog.Active) Click("取消");
    }

    [Fact]
    public void AThousandRandomGesturesKeepTheMapSoundAndAreUndoneAndRedoneByteForByte()
    {
        CreateWork(30, 20);
        foreach (int column in new[] { 3, 9, 15 }) Place(Chest, 2, column);
        foreach (int column in new[] { 6, 12, 18 }) Place(Apple, 2, column);
        Session.CommandStack.Clear();
        Session.CommandStack.MaxSteps = 1000;
        var random = new Random(27);
        List<MapDocument> states = [Copy()];
        while (Session.CommandStack.UndoCount < 1000)
        {
            RandomGesture(random);
            Frames(random.Next(3));
            if (Session.CommandStack.UndoCount == states.Count) states.Add(Copy());
            Assert.True(MapPackageCodec.HaveSameContent(states[^1], Map), "Something has changed outside the history.");
            Assert.Equal("", MapDocumentValidator.Validate(Map).Summary);
        }
        Assert.Contains(states, state => state.MultiTiles.Values.Any(piece => piece.flipX));
        var edited = Picture();

        foreach (var state in Enumerable.Reverse(states).Skip(1))
            Assert.True(Session.TryUndo() && MapPackageCodec.HaveSameContent(state, Map));
        foreach (var state in states.Skip(1)) Assert.True(Session.TryRedo() && MapPackageCodec.HaveSameContent(state, Map));
        Session.CatchUp();
        Assert.Equal(edited, Picture());

        string guid = Map.Manifest.workGuid;
        Click("[CLK]Back");
        Open(guid);
        Assert.Equal(edited, Picture());
    }

    [Fact]
    public void AStrokeShowsWithinFourFrames()
    {
        CreateWork();
        var before = Picture();
        Place(Wood, 10, 10);
        var soon = Picture();
        Assert.NotEqual(before, soon);
        Assert.Equal(soon, Picture());
    }

    [Fact]
    public void ASecondFingerEndsTheStrokeAndZooms()
    {
        CreateWork();
        Choose(Wood);
        Frames();
        float size = Editor.EditorCamera.Size;
        Touch(1, 15, 10, TouchStage.Began);
        Touch(1, 15, 14, TouchStage.Moved);
        Touch(2, 15, 18, TouchStage.Began);
        Touch(2, 15, 22, TouchStage.Moved);
        Touch(2, 15, 20, TouchStage.Ended);
        Touch(1, 18, 14, TouchStage.Moved);
        Touch(1, 18, 14, TouchStage.Ended);

        Assert.True(Editor.EditorCamera.Size < size);
        Assert.Equal(5, Map.CloneCells().Count(cell => cell.tileType == ConfigManager.GetTileTypeById(Wood)));
        Assert.True(Session.TryUndo());
        Assert.True(Map.GetCell(15, 12).IsEmpty);
    }

    [Fact]
    public void TheArrowsMoveASelectionButNeitherOffTheMapNorOverFurniture()
    {
        CreateWork();
        Place(Chest, 2, 4);
        Place(Wood, 2, 0);
        Place(Brick, 2, 1);
        var before = Copy();
        Use(Selection, new(2, 0), new(2, 1));
        foreach (var key in new[] { Key.Left, Key.Right, Key.Right, Key.Right })
        {
            InputFeed.Press(key);
            InputFeed.Release(key);
            Frames();
        }

        MapCell[] row = [default, default, before.GetCell(2, 0), before.GetCell(2, 1), before.GetCell(2, 4)];
        Assert.Equal(row, Enumerable.Range(0, 5).Select(j => Map.GetCell(2, j)));
        Assert.True(Session.TryUndo() && MapPackageCodec.HaveSameContent(before, Map));
    }

    [Fact]
    public void ASelectionIsPushedOverTheMapWithoutDiggingAndCoversOnlyWhereItIsLeft()
    {
        string guid = CreateWork();
        Place(Wood, 2, 0);
        Choose(Brick);
        Use(RectFill, new(2, 1), new(2, 39));
        Place(MapEditorPalette.SpawnPointId, 3, 20);
        MapDocument before = Copy(), after = Copy();
        after.SetCell(2, 0, default);
        after.SetCell(2, 25, before.GetCell(2, 0));

        Use(Selection, new(2, 0), new(3, 0));
        Assert.Equal(39, Push(50));
        Assert.Equal(39, Push(-50));
        Assert.True(MapPackageCodec.HaveSameContent(before, Map));

        Assert.Equal(25, Push(25));
        Assert.True(MapPackageCodec.HaveSameContent(after, Map));
        Assert.True(Session.TryUndo() && MapPackageCodec.HaveSameContent(before, Map));
        Assert.True(Session.TryRedo() && MapPackageCodec.HaveSameContent(after, Map));
        Click("[CLK]Back");
        Open(guid);
        Assert.True(MapPackageCodec.HaveSameContent(after, Map));

        static int Push(int columns) => Enumerable.Range(0, Math.Abs(columns))
            .TakeWhile(_ => Tools.MoveSelection(0, Math.Sign(columns))).Count();
    }

    [Fact]
    public void ALargeSelectionIsSeenWhereItIsLeftHoweverOftenItWasPushed()
    {
        CreateWork(400, 300);
        Choose(Brick);
        Use(RectFill, new(2, 0), new(299, 299));
        Use(Selection, new(2, 0), new(299, 299));
        for (int column = 1; column <= 50; column++)
        {
            Tools.MoveSelection(0, 1);
            Frames();
        }
        Frames(20);
        var shown = Session.WorldHost!.TileManager.Grid;
        Assert.Equal([0, Brick, Brick, 0], new[] { 49, 50, 349, 350 }.Select(column => shown[299, column].TileId));
    }

    [Theory]
    [InlineData("he selects it anew"), InlineData("he paints elsewhere")]
    public void ASelectionIsPutDownWhen(string happens)
    {
        CreateWork();
        Place(Wood, 2, 0);
        Place(Brick, 2, 1);
        Use(Selection, new(2, 0), new(2, 0));
        Tools.MoveSelection(0, 1);
        if (happens == "he paints elsewhere") Place(Wood, 9, 9);
        else Use(Selection, new(2, 1), new(2, 1));
        var putDown = Copy();

        Assert.True(Tools.MoveSelection(0, 1) && Tools.MoveSelection(0, 1));
        Assert.True(Map.GetCell(2, 1).IsEmpty);
        Assert.True(Session.TryUndo() && MapPackageCodec.HaveSameContent(putDown, Map));
    }

    [Theory, InlineData(1), InlineData(3), InlineData(5)]
    public void TheFillPaintsWhatItsFrameShows(int brushSize)
    {
        CreateWork();
        var empty = Copy();
        Choose(Wood);
        while (Tools.BrushSize != brushSize) Tools.CycleBrushSize();
        Tools.Tool = RectFill;
        Tools.Press(new(20, 1));
        var frame = Tools.SpanTo(new(22, 4))!.Value;
        Tools.Release(new(22, 4));
        Assert.Equal(frame.Points().Select(Map.GetIndex),
            Enumerable.Range(0, Map.CellCount).Where(index => Map.GetCellByIndex(index) != empty.GetCellByIndex(index)));
    }

    [Fact]
    public void WhatStandsInASelectionMovesWithItButNotOntoOthers()
    {
        CreateWork();
        Place(MapEditorPalette.SpawnPointId, 2, 4);
        Tools.SelectPaletteItem(Editor.EditorView.Palette.GetItems(EditorPaletteCategory.Creature).First());
        Use(Brush, new MapPoint(2, 3));
        Use(Brush, new MapPoint(2, 6));
        var before = Copy();

        Use(Selection, new(2, 2), new(3, 4));
        Assert.True(Tools.MoveSelection(0, 1));
        Assert.False(Tools.MoveSelection(0, 1));
        Assert.Equal([(2, 6), (2, 4)], Map.Entities.Select(entity => entity.Cell));
        Assert.Equal(5, Map.Markers.Single().j);
        Assert.True(Session.TryUndo() && MapPackageCodec.HaveSameContent(before, Map));
        Assert.Equal(new MapBox(new(2, 2), new(3, 4)), Tools.Selection);
        Assert.True(Session.TryRedo());
        Assert.Equal(new MapBox(new(2, 3), new(3, 5)), Tools.Selection);
    }

    [Theory]
    [InlineData(Brush), InlineData(RectFill)]
    public void OnlyTheEraserErasesWhicheverLayerWasChosenSince(MapEditorToolKind tool)
    {
        CreateWork();
        int wall = Editor.EditorView.Palette.GetItems(EditorPaletteCategory.Wall).First().Id;
        int water = ConfigManager.GetLiquidIdByType(LiquidTypeConst.Water);
        Place(wall, 1, 5);
        foreach (int id in new[] { Wood, wall, water, Apple, MapEditorPalette.SpawnPointId })
            foreach (var layer in new[] { MapEditorLayer.Foreground, MapEditorLayer.Wall })
            {
                Choose(id);
                Tools.Layer = layer;
                UseOnTheWall();
            }

        Choose(Wood);
        Use(Eyedropper, new MapPoint(20, 20));
        UseOnTheWall();
        Use(Eyedropper, new MapPoint(0, 0));
        Tools.Layer = MapEditorLayer.Wall;
        UseOnTheWall();

        void UseOnTheWall()
        {
            Use(tool, new MapPoint(1, 5));
            Assert.True(Map.GetCell(1, 5) is { tileType: not 0, wallType: not 0 });
        }
    }

    [Fact]
    public void TheFillPaintsABlockAsABlockThoughTheWallLayerIsChosen()
    {
        CreateWork();
        Choose(Wood);
        Tools.Layer = MapEditorLayer.Wall;
        Use(RectFill, new(5, 5), new(6, 6));
        Assert.Equal(new() { tileType = ConfigManager.GetTileTypeById(Wood), tileState = ConfigManager.GetTileStateById(Wood) },
            Map.GetCell(6, 6));
    }

    [Fact]
    public void AfterAStartTheBrushHoldsTheFirstEntryAndSparesAChest()
    {
        string guid = CreateWork();
        Place(Chest, 2, 5);
        Click("[CLK]Back");
        Restart();
        Startup.Launch();
        EnterEditor();
        Open(guid);

        Use(Tools.Tool, new MapPoint(2, 5));
        Assert.Single(Map.Extras);
        Assert.Equal(Editor.EditorView.Palette.GetItems(EditorPaletteCategory.Block).First(), Tools.SelectedPaletteItem);
    }

    /// <summary>Two items place an iron fence.</summary>
    [Theory]
    [InlineData(Wood), InlineData(IronFence)]
    public void ThePaletteMarksWhatTheEyedropperTook(int id)
    {
        CreateWork();
        Place(id, 2, 5);
        var layer = Tools.Layer;
        Choose(Apple);
        Click("[CLK]Food");
        Tools.Layer = layer;
        Use(Eyedropper, new MapPoint(2, 5));
        Frames();
        Assert.Equal(ConfigManager.Instance.GetItemDataByItemId(id).NameKey,
            Editor.EditorView.paletteContent.Children.Single(entry => entry.Find("Selected")!.ActiveInHierarchy).Name);
    }

    [Fact]
    public void UndoAndRedoAreDimWhileThereIsNothingToDo()
    {
        CreateWork();
        Frames();
        Assert.True(Look("[CLK]Undo") == 1 && Look("[CLK]Redo") < 1);
        Click("[CLK]Undo");
        Frames();
        Assert.True(Look("[CLK]Undo") < 1 && Look("[CLK]Redo") == 1);

        static float Look(string button) => Node<OpacityGroup>(button).Alpha;
    }

    [Theory]
    [InlineData(5, false, 16, 6), InlineData(60, false, 16, 60), InlineData(60, true, 90, 62)]
    public void AMapOpensWhereItsLifeBegins(int ground, bool hasSpawnPoint, int column, int row)
    {
        string guid = CreateWork(128, 96);
        Use(RectFill, new(0, 0), new(ground, 127));
        if (hasSpawnPoint) Place(MapEditorPalette.SpawnPointId, 62, 90);
        Click("[CLK]Back");
        Open(guid);
        Assert.Equal(new(column, row), Editor.EditorCamera.Place);
    }

    [Fact]
    public void TheWheelZoomsInOnTheCellUnderThePointer()
    {
        CreateWork();
        Frames();
        var pixel = Camera.Main!.WorldToScreen(new(28.5f, 8.5f));
        InputFeed.MoveMouse(pixel);
        InputFeed.TurnWheel(new(0, 8));
        Frames();
        Assert.InRange(Editor.EditorCamera.Size, 5, 7);
        Assert.Equal(new MapPoint(8, 28), Editor.EditorCamera.CellAt(pixel));
    }

    [Fact]
    public void AStrokeOrABoxThatLeavesTheMapReachesItsEdge()
    {
        CreateWork();
        Choose(Wood);
        Use(Brush, new(20, 35), new(20, 50));
        Use(RectFill, new(25, 37), new(28, 60));
        Assert.Equal(5 + 4 * 3, Map.CloneCells().Count(cell => cell.tileType == ConfigManager.GetTileTypeById(Wood)));
        Use(Selection, new(5, 5), new(-3, -3));
        Assert.Equal(new MapBox(new(0, 0), new(5, 5)), Tools.Selection);
    }

    [Fact]
    public void TheEraserTakesMarkersAndBlocksWhicheverWasChosenLast()
    {
        CreateWork();
        Place(MapEditorPalette.SpawnPointId, 2, 5);
        Use(Erase, new MapPoint(1, 5));
        Assert.True(Map.GetCell(1, 5).IsEmpty);
        Choose(Wood);
        Use(Erase, new MapPoint(2, 5));
        Assert.Empty(Map.Markers);
    }

    [Fact]
    public void ABlockThatIsPickedUpIsPaintedThoughWaterWasChosenLast()
    {
        CreateWork();
        Choose(ConfigManager.GetLiquidIdByType(LiquidTypeConst.Water));
        Use(Eyedropper, new MapPoint(0, 0));
        Use(Brush, new MapPoint(9, 9));
        Assert.Equal(Map.GetCell(0, 0), Map.GetCell(9, 9));
    }

    [Fact]
    public void OnlyADeveloperTypesTheNumbersOfACellAndSteersTheViewByKeys()
    {
        CreateWork();
        var place = Editor.EditorCamera.Place;
        InputFeed.Press(Key.Right);
        Use(Property, new MapPoint(10, 10));
        Frames(60);
        Assert.Equal(place, Editor.EditorCamera.Place);
        Assert.Null(Editor.skin.Find("MapEditorNamePromptCanvas"));

        Developer.IsOn = true;
        Frames(60);
        Assert.InRange(Editor.EditorCamera.Place.X - place.X, 13, 15);
        InputFeed.Release(Key.Right);
        foreach (string answer in new[] { "0,0,1,0,200,0", "0,0,2,0,256,0", "0,0,2" })
        {
            Use(Property, new MapPoint(10, 10));
            Node<InputField>("Input").Text = answer;
            Click("确定");
            Frames();
            Assert.Equal(new() { wallType = 1, waterVolume = 200 }, Map.GetCell(10, 10));
        }
    }

    [Theory]
    [InlineData(Key.Enter, "新名字"), InlineData(Key.Escape, "小屋")]
    public void KeysAnswerADialogAlsoAfterAPressBesideItsField(Key key, string name)
    {
        CreateWork();
        Click("NameText");
        Frames(2);
        InputFeed.MoveMouse(Vector2.One);
        InputFeed.Press(MouseButton.Left);
        Frames(2);
        Node<InputField>("Input").Text = "新名字";
        InputFeed.Press(key);
        Frames(2);
        Assert.Equal((null, name), (Editor.skin.Find("MapEditorNamePromptCanvas"), Map.Manifest.displayName));
    }

    [Theory]
    [InlineData("", "20", "请输入有效整数尺寸")]
    [InlineData("2561", "30", "地图宽度超出允许范围")]
    [InlineData("40", "2", "地图高度超出允许范围")]
    public void ASizeThatNoMapCanHaveStaysInItsPrompt(string width, string height, string warning)
    {
        CreateWork();
        Click("SizeText");
        Node<InputField>("WidthInput").Text = width;
        Node<InputField>("HeightInput").Text = height;
        Click("应用");
        Assert.Equal(warning, Node<Label>("Warn").Text);
        Assert.Equal((40, 30), (Map.Width, Map.Height));
    }

    [Fact]
    public void ATileFromOutsideThePaletteIsPaintedByTheToolInHand()
    {
        CreateWork();
        Tools.Layer = MapEditorLayer.Wall;
        Tools.SelectBasicTile(ConfigManager.GetTileTypeById(Wood), ConfigManager.GetTileStateById(Wood));
        Use(Tools.Tool, new(5, 5), new(7, 7));
        Assert.Equal(ConfigManager.GetTileTypeById(Wood), Map.GetCell(5, 7).tileType);
    }

    [Fact]
    public void ABucketPaintsWhatItHolds()
    {
        CreateWork();
        Place(ItemIDConst.ITEM_ID_WATER_BUCKET, 5, 5);
        Place(ItemIDConst.ITEM_ID_LAVA_BUCKET, 5, 8);
        Assert.Equal(byte.MaxValue, Map.GetCell(5, 5).waterVolume);
        Assert.Equal(byte.MaxValue, Map.GetCell(5, 8).lavaVolume);
    }

    /// <summary>A weapon's count is its durability, so one of 1 would break at the first blow.</summary>
    [Fact]
    public void AWeaponIsWholeOnTheGroundAndInAChest()
    {
        CreateWork();
        Place(Chest, 2, 2);
        Place(Sword, 2, 8);
        Use(Property, new MapPoint(2, 2));
        Click("填入选中格");
        Click("确定");

        int whole = ConfigManager.Instance.GetItemDataByItemId(Sword).StackMax;
        MapEntityPayloadCodec.TryDecode(Map.Entities.Single().payload, out byte[]? pile, out _, out _);
        MapEntityPayloadCodec.TryDecodeItemRuntimePayload(pile, out _, out int onTheGround, out _);
        int inTheChest = MapEditorTileExtraRegistry.DecodeChest(Map.Extras.Values.Single().payload)[0].itemCount;
        Assert.Equal((whole, whole), (onTheGround, inTheChest));
    }

    [Fact]
    public void ShrinkingThroughFurnitureTakesAllOfItAndLeavesTheWallBehind()
    {
        CreateWork();
        var wall = Editor.EditorView.Palette.GetItems(EditorPaletteCategory.Wall).First();
        Place(wall.Id, 2, 10);
        var bare = Copy();
        Place(Bed, 2, 10);
        int lastColumn = Map.MultiTiles.Values.Single().occupiedCellIndices.Max(index => Map.PointOf(index).J);

        Assert.True(Session.TryResize(lastColumn, Map.Height, out _));
        Assert.Equal(MapDocument.CloneResized(bare, lastColumn, Map.Height).Document.CloneCells(), Map.CloneCells());
        Assert.Equal($"地图尺寸已改为 {lastColumn}×30；已裁切越界内容：跨格物件 1；撤销记录已清空", Session.LastResizeSummary);
    }

    [Fact]
    public void ASavedHouseStandsInAGeneratedWorldWithItsChestFilled()
    {
        string guid = CreateWork(12, 8);
        Place(Chest, 2, 2);
        Place(Bed, 2, 7);
        Use(Property, new MapPoint(2, 7));
        Tools.SelectPaletteItem(Editor.EditorView.Palette.GetItems(EditorPaletteCategory.Creature).First());
        Use(Brush, new MapPoint(2, 10));
        Choose(Apple);
        Use(Property, new MapPoint(2, 2));
        Node<InputField>("数量").Text = "7";
        Click("填入选中格");
        Click("确定");
        Assert.True(Session.CloseDocument(save: true));
        Assert.True(Session.Repository.TryGetPackagePath(guid, out string? package));
        var house = new Structure("house", MapPackageCodec.ReadFromZipFile(package));

        Restart();
        Startup.Launch(new WorldSize(512, 320));
        EnterEmptyWorld();
        new WorldGenerator(Grid, seed: 7).Finish();
        var inserter = new WorldBuildingInserter(new(Grid, seed: 7));
        var origin = Grid[TileManager.groundHeightArray[160] + 1, 160];
        Assert.True(inserter.TryInsertAbsolute(house, origin.I, origin.J, out string error), error);

        var stack = new TileChestExtraData(origin.Offset(2, 2).ExtraData).chestDataList[0];
        Assert.Equal((Apple, 7), (stack.itemId, stack.itemCount));
        Assert.True(CrossTileLinks.IsWhole(origin.Offset(2, 7)));
        Assert.Equal(CreatureIDConst.ALPACA, Assert.Single(inserter.Results[0].entities).typeId);
    }
}
