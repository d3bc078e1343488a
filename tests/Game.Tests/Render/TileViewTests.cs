using Engine.Animation;
using Engine.Entities;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Interface;
using Engine.Scene;
using ThornveilEffectComponent;
using ThornveilTileComponent;
using ThornveilWorldSystem;

namespace Thornveil.Tests;

public sealed class TileViewTests : GameFixture
{
    public TileViewTests() => EnterEmptyWorld();

    static T Place<T>(short type, byte state, byte shape = 0, bool isSnowy = false, int column = 20) where T : SurfaceBase
    {
        var cell = TileManager.Instance.Grid[10, column];
        cell.Write(type, state);
        cell.Initialize(shape);
        return TileViews.Place(cell, isSnowy)!.Get<T>()!;
    }

    static string? ClipOf(SurfaceController view, int track = 0) => view.Renderer.Figure.Clock[track]?.Clip.Name;

    static byte[] Holding(int itemId) => new TileSingleContainerEventData { itemId = itemId, itemNum = 1 }.InCode();

    [Fact]
    public void EveryTileThatWantsAViewHasOneWithAllItsPictures()
    {
        foreach (var tile in ConfigManager.Instance.TileDataMap.Values.Where(tile => tile.HaveGameObject))
        {
            var view = Place<SurfaceBase>(tile.Type, tile.State, isSnowy: true);
            view.ShowInUse(true);
            Frames(1);
            if (view is SurfaceController { Renderer: var figure })
                for (int slot = 0; slot < figure.Rig.Slots.Length; slot++)
                    Assert.True(figure.Figure.Outfit.Shown(slot).Picture is not { } picture
                        || figure.Painter.HasPicture(picture), tile.Name);
            TileViews.Release(view.Object);
        }
        Assert.Empty(Complaints);
    }

    [Theory]
    [InlineData("above", "cobweb-ceiling", 1)]
    [InlineData("above left", "cobweb-left", 1)]
    [InlineData("above right", "cobweb-left", -1)]
    [InlineData("below right", "cobweb-low", -1)]
    [InlineData("below", "cobweb", 1)]
    public void ACobwebHangsBetweenTheBlocksAroundItAndForgetsThemInThePool(string blocks, string picture, int facing)
    {
        const byte Cobweb = 8;
        var cell = TileManager.Instance.Grid[10, 20];
        (string Side, Cell Cell)[] around =
            [("above", cell.Above), ("below", cell.Below), ("left", cell.Left), ("right", cell.Right)];
        foreach (var near in around.Where(near => blocks.Contains(near.Side))) near.Cell.Write(TileTypeConst.Stone, 0);
        (Sprite?, int) LookOf(SurfaceBase web) => (web.Object.GetInChildren<SpriteRenderer>()!.Sprite, web.Facing);

        var web = Place<SurfaceBase>(TileTypeConst.SmallDecoration, Cobweb);
        Assert.Equal((Sprite.Load($"furniture/{picture}"), facing), LookOf(web));

        TileViews.Release(web.Object);
        Assert.Same(web, Place<SurfaceBase>(TileTypeConst.SmallDecoration, Cobweb, column: 40));
        Assert.Equal((Sprite.Load("furniture/cobweb"), 1), LookOf(web));
    }

    [Fact]
    public void AGrowingPlantNeverBlinksAndItsViewsGoBackWhereTheyCameFrom()
    {
        var tiles = TileManager.Instance;
        var cell = TileManager.Instance.Grid[30, 30];
        Entities.Get<Position>(RenderManager.Instance.CameraEntity).Value = new(30, 30, 0);
        cell.Below.Write(TileTypeConst.Mud, 0);
        cell.Write(TileTypeConst.Tree, 9);
        cell.Initialize(0);
        FramesUntil(() => tiles.ViewOf(cell) is not null, 10);

        cell.Add(new TileStateChangeComponent(10));
        FramesUntil(() => tiles.GetTileGoByTileIndex(cell.Index)!.Name == "PF_Tile_3_10", 10);

        cell.Add(new TileTypeChangeComponent(TileTypeConst.Empty));
        FramesUntil(() => tiles.ViewOf(cell) is null, 10);
        Assert.All(["PF_Tile_3_9", "PF_Tile_3_10"], pool => Assert.Equal(pool, PoolCtrl.Instance.Take(pool)?.Name));
    }

    [Fact]
    public void ASweepLeavesAsManyViewsAsWereNeededAtOnceSinceTheLast()
    {
        SceneObject[] Show(int count)
        {
            var views = Enumerable.Range(0, count).Select(_ => Place<SurfaceBase>(TileTypeConst.Tree, 9).Object).ToArray();
            Array.ForEach(views, TileViews.Release);
            PoolCtrl.Instance.Sweep();
            Frames(1);
            return views;
        }

        var wood = Show(5);
        Assert.Equal(5, wood.Count(view => view.Alive()));
        Show(2);
        Assert.Equal(2, wood.Count(view => view.Alive()));
        Show(0);
        Assert.DoesNotContain(wood, view => view.Alive());
    }

    [Fact]
    public void ACellAlwaysDrawsTheSameNumbers()
    {
        Assert.Equal(0.58214223f, SurfaceBase.GetTileRandom(0, 0));
        Assert.Equal((3, 7), (SurfaceBase.GetTileRandom(0, 0, 0, 4), SurfaceBase.GetTileRandom(10, 20, 1, 10)));
    }

    [Fact]
    public void ADoorIsFoundOpenAndOnlySwingsWhenItChanges()
    {
        var door = Place<DoorSurfaceController>(TileTypeConst.Door, 0, shape: 0xC0);
        Assert.Equal((-1, "Opened"), (door.Facing, ClipOf(door)));
        door.ChangeShape(0x40);
        Assert.Equal((1, "Opened"), (door.Facing, ClipOf(door)));
        door.ChangeShape(0x00);
        Assert.Equal("Close", ClipOf(door));
        Frames(30);
        Assert.Equal("Closed", ClipOf(door));
    }

    [Fact]
    public void EverySeatSaysWhereOneSits()
    {
        foreach (var tile in ConfigManager.Instance.TileDataMap.Values.Where(tile => tile.HaveGameObject))
        {
            var view = Place<SurfaceBase>(tile.Type, tile.State);
            bool isSeat = TileChairInteractiveEvent.SeatOn(Grid[10, 20]) is not null;
            Assert.True(!isSeat || view.Seat is not null, tile.Name);
        }
    }

    [Fact]
    public void AMirroredBedKeepsItsPlace()
    {
        var bed = Place<SurfaceBase>(TileTypeConst.Bed, 0, shape: 0x80);
        Assert.Equal(new Vector3(20, 10, 0.998f), bed.Object.Position);
        Assert.Equal((-1, new Vector3(21, 10, 0.998f)), (bed.Object.Children[0].Scale.X, bed.Seat));
    }

    [Fact]
    public void AViewFromThePoolRemembersNothing()
    {
        var table = Place<AlchemyTableSurfaceController>(TileTypeConst.AlchemyTable, 0);
        table.ShowInUse(true);
        table.Highlighted = true;
        Assert.Equal(("Running_Start", true), (ClipOf(table, 1), table.Object.Get<TileLightCreateComponentMono>()!.Shines));
        TileViews.Release(table.Object);

        Assert.Same(table, Place<AlchemyTableSurfaceController>(TileTypeConst.AlchemyTable, 0, column: 30));
        Assert.Equal((null, false), (ClipOf(table, 1), table.Object.Get<TileLightCreateComponentMono>()!.Shines));
        Assert.Equal((false, RenderLayers.Tile_Back), (table.IsInteracting, table.Renderer.Object.Layer));
    }

    [Theory]
    [InlineData(TileTypeConst.Chest, 0, "Closed", "Opened")]
    [InlineData(TileTypeConst.FortressChamberGate, 0, "Closed", "Opened")]
    [InlineData(TileTypeConst.CraftingTable, 0, null, "Interaction_Loop")]
    [InlineData(TileTypeConst.EnchantmentTable, 0, null, "Interaction_Loop")]
    [InlineData(TileTypeConst.LargeDecoration, TileStateConst.Toilet, null, "Interaction_Start")]
    public void WhoComesBackFindsATileAsOpenAndBusyAsItIs(short type, byte state, string? idle, string inUse)
    {
        var tile = TileManager.Instance.Grid[10, 20];
        foreach (var (isInUse, clip) in new[] { (false, idle), (true, inUse), (false, idle) })
        {
            TileManager.Instance.SetInUse(tile, isInUse);
            var view = Place<SurfaceController>(type, state);
            Assert.Equal(clip, ClipOf(view));
            TileViews.Release(view.Object);
        }

        TileManager.Instance.SetInUse(tile, isInUse: true);
        tile.RequestChange(TileTypeConst.Empty, 0);
        Frames(3);
        Assert.Equal(idle, ClipOf(Place<SurfaceController>(type, state)));
    }

    [Fact]
    public void ATreeKeepsItsFruitUnderSnow()
    {
        const byte AppleTree = 2;
        var tree = Place<TreeSurfaceController>(TileTypeConst.Tree, AppleTree);
        var outfit = tree.Renderer.Figure.Outfit;
        tree.ChangeExtraData(new TileFruitData { fruitItemId = 5, fruitItemCount = 1 }.InCode());
        tree.ChangeSnow(true);
        Assert.Equal(("{key}-snow", "{key}-fruit"), (outfit["Plant"], outfit["Fruit"]));
        tree.ChangeExtraData([]);
        Assert.Null(outfit["Fruit"]);
    }

    [Theory]
    [InlineData(4, ItemData.ItemTagType.Weapon, true)]
    [InlineData(4, ItemData.ItemTagType.Food, false)]
    [InlineData(5, ItemData.ItemTagType.Potion, true)]
    [InlineData(5, ItemData.ItemTagType.Weapon, false)]
    [InlineData(1, ItemData.ItemTagType.Tile, true)]
    public void StandsPlatesAndFramesShowWhatSuitsThem(byte state, ItemData.ItemTagType tag, bool isShown)
    {
        var display = Place<ItemDisplaySurfaceController>(TileTypeConst.SingleContainer, state);
        var item = ConfigManager.Instance.ItemDataMap.Values.First(row => row.Tag == tag);
        display.ChangeExtraData(Holding(item.Id));
        Assert.Equal(isShown ? item.Icon : null, display.area.GetInChildren<SpriteRenderer>()?.Sprite!.Name);
        display.ChangeExtraData([]);
        Assert.Empty(display.area.Children);
    }

    [Fact]
    public void APlantTakesThePlaceOfAPotsFlowersSharesItsHighlightAndStaysOutOfThePool()
    {
        var pot = Place<FlowerPotSurfaceController>(19, 0);
        var picture = pot.Object.Children[0].Get<SpriteRenderer>()!;
        var flowers = picture.Sprite;
        pot.Highlighted = true;

        pot.Item = ConfigManager.Instance.GetItemDataByItemId(ItemIDConst.ITEM_ID_Apple);
        Assert.Equal((pot.EmptyPot, RenderLayers.TileHighLight), (picture.Sprite, pot.PlantGO!.Children[0].Layer));

        TileViews.Release(pot.Object);
        Assert.Same(pot, Place<FlowerPotSurfaceController>(19, 0));
        Assert.Equal((flowers, 0), (picture.Sprite, pot.PlantArea.Children.Count));
    }

    [Fact]
    public void TheRechargeStonesCrystalFloatsWhileOnlyItsSignsFollowTheSwitch()
    {
        var stone = Place<RechargeStoneSurfaceController>(20, 22);
        var signs = stone.Object.Find("Body/signs")!.Get<SpriteRenderer>()!;
        stone.State = false;

        var heights = new List<float>();
        for (int sample = 0; sample < 20; sample++, Frames(10)) heights.Add(stone.itemSP!.Position.Y);

        Assert.InRange(heights.Max() - heights.Min(), 0.1f, 0.2f);
        Assert.Equal((0, true), (signs.Color.A, stone.Glow >= 0.5f));
    }

    [Fact]
    public void AFurnaceShinesWhileSomethingMeltsAndNotAMomentLonger()
    {
        var view = Place<FurnaceSurfaceController>(TileTypeConst.Furnace, 0);
        bool Shines()
        {
            Frames(1);
            return view.Object.Get<TileLightCreateComponentMono>()!.Shines;
        }
        Assert.False(Shines());

        var furnace = new FurnaceModel(new());
        furnace.AddSrc(new(Sand, 2));
        furnace.AddFuel(new(Wood, 1));
        view.ChangeExtraData(furnace.CreateTileData().InCode());
        Assert.True(Shines());

        World.GetSystem<WorldTimeSystem>().WorldTime += 17;
        Assert.False(Shines());
    }

    [Fact]
    public void TheCalendarTurnsWithTheDay()
    {
        var calendar = Place<CalendarSurfaceController>(TileTypeConst.SmallDecoration, 15);
        World.GetSystem<WorldTimeSystem>().SetWorldTime(1005 * WorldTimeSystem.SecondsADay);
        Frames(1);
        Assert.Equal("05", calendar.number.Text);
    }

    [Theory]
    [InlineData(1.000172f, "-1"), InlineData(7.46f, "-7.5"), InlineData(0.02f, "-0.1"), InlineData(0, "-0")]
    [InlineData(123456, "-123456")]
    public void ADamageNumberCanBeReadInPassing(float damage, string text)
    {
        Entities.Create(new DamageTextCreateCpt(damage, default));
        Frames(2);
        Assert.Equal(text, SceneTree.Find("damageText")!.Get<Label>()!.Text);
    }

    [Fact]
    public void ADamageNumberHopsShrinksAndIsUsedAgain()
    {
        Entities.Create(new DamageTextCreateCpt(2.5f, new(10, 20, 0)));
        Frames(30);
        var number = SceneTree.Find("damageText")!;
        Assert.Equal("-2.5", number.Get<Label>()!.Text);
        Assert.True(Vector3.Distance(new(10.5f, 21, 0), number.Position) < 0.01f);
        Assert.Equal(0.5f, number.Scale.X, 0.01f);
        Frames(31);
        Assert.False(number.Active);

        Entities.Create(new DamageTextCreateCpt(12, default));
        Frames(1);
        Assert.Equal(("-12", true), (number.Get<Label>()!.Text, number.Active));
    }

    [Fact]
    public void EveryEffectOfTheTableShowsAndLeavesWithWhatItFollows()
    {
        var carrier = Entities.Create(new Position(new Vector3(0, 0, 0)));
        var rows = ConfigManager.Instance.EffectDataMap.Values.ToList();
        foreach (var row in rows) Entities.Create(new EffectCreateEvent { effectId = row.Id, followEntity = carrier });
        Frames(2);
        Assert.Equal(rows.Count, SceneTree.Roots.Count(root => root.Get<EffectRenderer>() is not null));

        Entities.Destroy(carrier);
        for (int frame = 0; frame < 20; frame++) App.Step(0.25);
        Assert.Equal(0, World.GetSystem<ThornveilEffectSystem.EffectPoolSystem>().LiveCount);
        Assert.Equal(0, EffectStage.Shared.PieceCount);
        for (int frame = 0; frame < 80; frame++) App.Step(0.25);
        Assert.Null(SceneTree.Find<EffectRenderer>());
    }
}
