using Engine.Entities;
using Engine.Interface;
using ThornveilCreatureComponent;
using ThornveilPlayerSystem;
using ThornveilUnitComponent;
using ThornveilUnitSystem;
using static Thornveil.GameAction;

namespace Thornveil.Tests;

public sealed class DiggingTests : PlayerAtTheControls
{
    const int DigsAchievement = 1003, DigsCondition = 10031;
    const int Alpaca = 0, Saddle = ItemIDConst.ITEM_ID_LEATHER_SADDLE;

    static int Mined => AchievementService.Instance.GetProgress(DigsAchievement)?.Get(DigsCondition) ?? 0;

    DigHandleNetDigSnapshot Progress => World.GetSystem<DigHandleSystem>().Snapshot;

    /// <summary>The shoulder is at (32.5, 11.2).</summary>
    [Theory]
    [InlineData(1, 0, 11, 35, true), InlineData(1, 0, 11, 36, false), InlineData(-1, 0, 11, 29, true)]
    [InlineData(0, 1, 14, 32, true), InlineData(0, 1, 15, 32, false), InlineData(1, 1, 13, 34, true)]
    [InlineData(1, 1, 14, 35, false), InlineData(-0.2f, 0.1f, 12, 30, true), InlineData(1, 0, 12, 34, false)]
    [InlineData(1, 0.2f, 11, 35, true), InlineData(1, -0.5f, 10, 33, true), InlineData(1, 0.9f, 11, 33, false)]
    public void TheStickFindsACellOnItsRayWithinThreeUnits(float x, float y, int i, int j, bool finds)
    {
        Put(i, j, Stone);
        Hub.TileJoyStickVector(new(x, y));
        Frames(2);
        Assert.Equal(finds, Progress.Cell == Grid[i, j]);
    }

    [Fact]
    public void AHeldStickDigsCellByCellAndEachCountsOnce()
    {
        Put(11, 33, Mud, columns: 5);
        Hub.TileJoyStickVector(Vector2.UnitX);
        FramesUntil(() => Grid[11, 33].IsEmpty);
        Assert.False(Grid[11, 34].IsEmpty);
        Seconds(5);
        Assert.Equal([true, true, false], [Grid[11, 34].IsEmpty, Grid[11, 35].IsEmpty, Grid[11, 36].IsEmpty]);
        Assert.Equal(3, Mined);
    }

    [Theory]
    [InlineData(32.1f, 60), InlineData(32.42f, 60), InlineData(32.95f, 60), InlineData(32.8f, 20), InlineData(32.3f, 144)]
    public void TheButtonHeldUnderHisFeetTakesHimDownAShaftWhereverHeStood(float x, int framesASecond)
    {
        Put(4, 30, Mud, rows: 6, columns: 5);
        Entities.PlaceUnit(Player, new(x, 10));
        Frames(2);
        Dig.Press();
        for (int frame = 0; frame < 10 * framesASecond && Feet.Y > 6.5f; frame++)
        {
            PointAt(new(32.5f, Feet.Y - 0.5f));
            Engine.Hosting.App.Step(1f / framesASecond);
        }
        Assert.InRange(Feet.Y, 5, 6.5f);
        Assert.Equal(4, Mined);
    }

    /// <summary>He stands with one foot over it, and holds the button a moment too long.</summary>
    [Theory]
    [InlineData(9, 3, 0, true), InlineData(9, 2, 0, false), InlineData(8, 2, 0, false), InlineData(9, 3, 255, false)]
    [InlineData(9, 5, 0, false, true)]
    public void HeEdgesIntoTheHoleThatHeDigsUnlessThatWouldHurt(int row, int floor, byte lava, bool drops, bool isLedge = false)
    {
        Put(9, 32, tileId: 0);
        Put(row, 32, Mud);
        Put(floor, 31, Stone, rows: 2, columns: 3);
        Put(floor + 1, 32, tileId: 0);
        Grid[floor + 1, 32].WriteLiquids(water: 0, lava);
        if (isLedge) Put(1, 33, tileId: 0, rows: 9);
        Entities.PlaceUnit(Player, new(31.8f, 10));
        Frames(2);
        PointAt(Grid[row, 32].Center);
        Dig.Press();
        FramesUntil(() => Grid[row, 32].IsEmpty);
        Frames(20);
        Assert.Equal(drops, Feet.Y < 10);
    }

    [Theory]
    [InlineData(30, 11.5f, 34, 11.5f), InlineData(34.5f, 14, 34.5f, 12), InlineData(33.5f, 13.5f, 34.25f, 12)]
    public void TheDigLineEndsOnTheSideOfTheCellThatFacesHim(float fromX, float fromY, float x, float y)
    {
        var start = new Vector2(fromX, fromY);
        var cell = Grid[11, 34];
        var border = DigLine.GetIntersection(start, cell.Center, cell);
        var line = new Engine.Scene.SceneObject("line");
        DigLine.SetDigLine(line, start, border);
        Assert.Equal(0, Vector2.Distance(new(x, y), line.ToWorld(new(0.1f, 0))), 0.001f);
    }

    [Theory]
    [InlineData(0), InlineData(Pickaxe)]
    public void TheCellUnderThePointerTakesItsTimeDividedByTheTool(int tool)
    {
        if (tool != 0) Take(tool);
        Put(11, 33, Stone, columns: 2);
        float seconds = Grid[11, 34].Data.DigTime / (tool == 0 ? 1 : Data.Weapon.DigSpeedMultiplier);
        PointAt(Grid[11, 34].Center);
        Dig.Press();
        Frames();
        Seconds(seconds / 2);
        Assert.Equal(0.5f, Progress.Progress01, 0.03f);
        Seconds(seconds / 2 - 0.05f);
        Assert.Equal(0, Mined);
        Seconds(0.2f);
        Assert.Equal((false, true), (Grid[11, 33].IsEmpty, Grid[11, 34].IsEmpty));
    }

    [Fact]
    public void OnHisWayToGroundThatIsTooFarHeDigsWhatGrowsThereButNotHisTorch()
    {
        Grid[11, 33].WriteWall(ConfigManager.GetWallTypeById(WoodenWall));
        Put(11, 33, Torch);
        Put(11, 34, AppleTree);
        Tiles.SetTileExtraData(11, 34, new TileFruitData { fruitItemId = Apple, fruitItemCount = 1 }.InCode());
        Put(11, 35, Mud, columns: 5);
        PointAt(Grid[11, 39].Center);
        Dig.Press();
        Seconds(3);
        Assert.Equal([false, true, true], [Grid[11, 33].IsEmpty, Grid[11, 34].IsEmpty, Grid[11, 35].IsEmpty]);
    }

    [Theory]
    [InlineData(0.3f, 12), InlineData(0.6f, 11)]
    public void ADigThatIsHalfDoneKeepsItsCell(float progress, int rowDugFirst)
    {
        Put(11, 34, Stone, rows: 2);
        PointAt(Grid[11, 34].Center);
        Dig.Press();
        FramesUntil(() => Progress.Progress01 >= progress);
        PointAt(Grid[12, 34].Center);
        FramesUntil(() => Grid[11, 34].IsEmpty || Grid[12, 34].IsEmpty);
        Assert.True(Grid[rowDugFirst, 34].IsEmpty);
    }

    [Fact]
    public void WhatTakesNoTimeGoesAtOnceAndShowsNoProgress()
    {
        Put(10, 34, Torch);
        typeof(TileData).GetProperty(nameof(TileData.DigTime))!.SetValue(Grid[10, 34].Data, 0f);
        PointAt(Grid[10, 34].Center);
        Dig.Press();
        for (int frame = 1; frame <= 8; frame++)
        {
            Frames();
            Assert.Equal((0f, frame < 2 ? 0 : 1), (Progress.Progress01, Mined));
        }
    }

    [Fact]
    public void TheGroundUnderABedIsRefused()
    {
        Put(10, 33, Bed);
        PointAt(Grid[9, 34].Center);
        Dig.Press();
        Seconds(4);
        Assert.Equal((true, false), (Progress.IsRefused, Grid[9, 34].IsEmpty));
    }

    [Fact]
    public void WhoDigsWithABowInHisHandIsSeenToWork()
    {
        const int Bow = 50000015;
        Take(Bow);
        Put(11, 33, Stone);
        PointAt(Grid[11, 33].Center);
        Dig.Press();
        Seconds(0.2f);
        var arm = Units.GetLocalPlayerSurfaceController()!.Renderer.Figure.Clock[2];
        Assert.Equal("Magic_Spell_Start", arm?.Clip.Name);
    }

    /// <summary>As with a friend who began or stopped out of sight.</summary>
    [Fact]
    public void WhoComesIntoViewIsSeenToDigOnlyWhileHeDoes()
    {
        var views = World.GetSystem<UnitRenderGameObjectSystem>();
        Put(11, 33, Stone);
        PointAt(Grid[11, 33].Center);
        foreach (bool digs in (bool[])[true, false, true])
        {
            Units.RemoveGameObject(Entities.Get<UnitIDComponent>(Player).id);
            Entities.Remove<UnitFollowByGameObject>(Player);
            views.Enabled = false;
            if (digs) Dig.Press();
            else Dig.Release();
            Frames(10);
            views.Enabled = true;
            Frames(10);
            var arm = Units.GetLocalPlayerSurfaceController()!.Renderer.Figure.Clock[2];
            Assert.Equal(digs ? "Magic_Spell_Start" : null, arm?.Clip.Name);
        }
    }

    [Fact]
    public void APressThatBeginsOnTheInterfaceNeverDigs()
    {
        TipsManager.GetInstance().Alert("?", "是", "否", (_, _, _) => { });
        Seconds(1);
        PointAt(Grid[9, 32].Center);
        Dig.Press();
        Seconds(4);
        Assert.NotNull(Pointers.NodeAt(Engine.Input.Mouse.Position));
        Assert.Equal((false, false), (Grid[9, 32].IsEmpty, Hub.AttackPointerDown));
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void AStatueBreaksIntoOneItemThatCanBeSetUpAgainButTheGuardianDoesNot(bool isGuardian)
    {
        const short Kind = 1;
        var statue = Spawn(Kind, new(33.2f, 10), UnitManager.GetCreatureStatueCreateInfo(loopAnima: 3, faceLeft: true));
        Entities.Mark<FortressGuardianComponent>(statue, isGuardian);
        PointAt(new(33.2f, 10.5f));
        Hold(Dig, 30);
        Assert.Equal(isGuardian, Entities.Exists(statue));
        if (isGuardian) return;

        Assert.Equal(1, Bag.GetItemCount(ItemCreatureStatueModel.PETRIFICATION_STATUE_ITEM_ID));
        Hold(NextItem);
        Click(Use, 10, 30);
        var again = Assert.Single(Entities.Query().All<PetrifiedStatueComponent>().ToList());
        Assert.Equal(new(Kind, 3, true, 1, 0), Entities.Get<PetrifiedStatueComponent>(again));
        Assert.Equal(30.5f, Entities.Get<Position>(again).XY.X, 0.01f);
        Assert.Equal(0, Bag.GetItemCount(ItemCreatureStatueModel.PETRIFICATION_STATUE_ITEM_ID));
    }

    [Fact]
    public void WhatAStatueLeavesBehindAWallIsNotSweptUp()
    {
        PetrificationTypeCasting.Petrify(World, Spawn(Alpaca, new(35.5f, 10), CreatureBlob.Write(20, saddleId: Saddle)), []);
        Put(10, 33, Stone, rows: 8);
        PointAt(new(35.5f, 11));
        Hold(Dig, 5);
        Seconds(62);
        Assert.Equal(2, Entities.Query().All<ItemUnitComponent>().Count);
    }

    [Fact]
    public void AStatueOutlastsTheBlockUnderIt()
    {
        var statue = Spawn(Alpaca, new(33.5f, 10), UnitManager.GetCreatureStatueCreateInfo(loopAnima: 2, faceLeft: false));
        Put(9, 33, Mud);
        PointAt(new(33.5f, 9.9f));
        Dig.Press();
        FramesUntil(() => Grid[9, 33].IsEmpty);
        Seconds(1);
        Assert.True(Entities.Exists(statue));
    }

    [Fact]
    public void AStatueLeavesItsSaddleAndStaysInTheWorld()
    {
        var alpaca = Spawn(Alpaca, new(33.2f, 10), CreatureBlob.Write(20, saddleId: Saddle));
        PetrificationTypeCasting.Petrify(World, alpaca, []);
        PointAt(new(33.2f, 10.5f));
        Hold(Dig, 60);
        Assert.Equal(1, Bag.GetItemCount(Saddle));

        Entities.PlaceUnit(Player, new(Grid.Width - 0.5f, 10));
        Bag.ClickInventoryItem(Bag.FindSlot(item => item is ItemCreatureStatueModel));
        Frames(3);
        var statue = Assert.Single(Entities.Query().All<PetrifiedStatueComponent>().ToList());
        Assert.Equal(Grid.Width, Entities.Get<Position>(statue).XY.X);
    }
}
