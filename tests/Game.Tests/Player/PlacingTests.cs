using Engine.Entities;
using Engine.Input;
using ThornveilBuffComponent;
using ThornveilCreatureComponent;
using ThornveilPlayerSystem;
using static Thornveil.GameAction;
using static Thornveil.ItemIDConst;

namespace Thornveil.Tests;

public sealed class PlacingTests : PlayerAtTheControls
{
    Ghost Ghost => World.GetSystem<ItemHandleSystem>().Preview;
    BuildHandleSystem Builder => World.GetSystem<BuildHandleSystem>();

    [Theory]
    [InlineData(10, 35, true), InlineData(13, 29, true), InlineData(10, 36, false), InlineData(14, 32, false)]
    [InlineData(9, 33, false), InlineData(11, 32, false)]
    public void ABlockGoesAndIsPaidForExactlyWhereTheGhostIsGreen(int i, int j, bool isGreen)
    {
        Take(Mud, 5);
        PointAt(Grid[i, j].Center);
        Use.Press();
        Frames(3);
        Assert.Equal((true, isGreen), (Ghost.IsShown, Ghost.IsAllowed));
        Use.Release();
        Frames(4);
        Assert.Equal((false, isGreen, isGreen ? 4 : 5), (Ghost.IsShown, Grid[i, j].TileId == Mud, Bag.GetItemCount(Mud)));
    }

    [Fact]
    public void APlacedTorchCountsForQuestsAsAUsedItem()
    {
        const byte TorchQuest = 39;
        QuestTaskProxy.Instance.Read([0, 0, 0, TorchQuest, 0, 0, 0, 0, 0]);
        Take(Torch, 5);
        Click(Use, 9, 34);
        Assert.Equal(0, QuestTaskProxy.Instance.lastModel!.count);
        Click(Use, 10, 34);
        Assert.Equal(1, QuestTaskProxy.Instance.lastModel!.count);
    }

    [Fact]
    public void EveryTileAndWallHasAGhostAndLeavesNothingBehind()
    {
        int drawn = Engine.Graphics.DrawList.Count;
        foreach (var item in ConfigManager.Instance.ItemDataMap.Values.Where(item => ConfigManager.IsPlaceItem(item.Id)))
        {
            Ghost.ShowItem(item.Id, Feet, isAllowed: true);
            Frames();
        }
        Ghost.Hide();
        Frames(2);
        Assert.Empty(Complaints);
        Assert.Equal(drawn, Engine.Graphics.DrawList.Count);
    }

    [Theory]
    [InlineData(1, 0, false, 35), InlineData(-0.6f, 0.2f, false, 30), InlineData(1, 0, true, 0)]
    public void TheItemStickPlacesWhereItPointedLastUnlessItIsCancelled(float x, float y, bool cancels, int column)
    {
        Take(Mud);
        Hub.ItemJoyStickVector(new(x, y));
        Frames();
        if (cancels) World.GetSystem<ItemHandleSystem>().OnControlCancelAreaPointEnter();
        Hub.ItemJoyStickVector(Vector2.Zero);
        Frames(4);
        Assert.Equal(column, Grid.Box(10, 0, 1, 64).FirstOrDefault(cell => !cell.IsEmpty).J);
    }

    [Theory]
    [InlineData(Mud, false), InlineData(Apple, false), InlineData(Mud, true)]
    public void WhatHeHoldsAsTheWindowLosesTheFocusIsNeitherPlacedNorEaten(int itemId, bool inBuildMode)
    {
        Take(itemId);
        if (inBuildMode) Hold(BuildMode);
        PointAt(Grid[10, 34].Center);
        var button = inBuildMode ? Dig : Use;
        button.Press();
        Frames(3);
        InputFeed.LetGoOfEverything();
        Frames(4);
        button.Release();
        Frames(4);
        Assert.Equal((1, false, true), (Bag.GetItemCount(itemId), Ghost.IsShown || Builder.Preview.IsShown, Grid[10, 34].IsEmpty));

        Click(button, 10, 34);
        Assert.Equal(0, Bag.GetItemCount(itemId));
    }

    [Fact]
    public void BuildModePlacesFarAwayPaintsInALongPressAndTakesBackInOrder()
    {
        Take(Mud, 10);
        Hold(BuildMode);
        Click(Dig, 15, 42);
        Builder.SwitchContinueMode();
        Hub.OnBeginPressInBuildMode(Mouse.Position + new Vector2(0, 100));
        Hub.OnEndPressInBuildMode(Mouse.Position + new Vector2(0, 100));
        PointAt(Grid[16, 42].Center);
        Take(WoodenWall, 3);
        Dig.Press();
        Seconds(0.5f);
        for (int column = 41; column > 36; column--)
        {
            PointAt(Grid[16, column].Center);
            Frames(3);
        }
        Dig.Release();
        Frames();
        Assert.Equal((9, 0), (Bag.GetItemCount(Mud), Bag.GetItemCount(WoodenWall)));
        Assert.Equal([40, 41, 42], Walls());

        Builder.Revoke();
        Frames(4);
        Assert.Equal([41, 42], Walls());
        Hold(BuildMode);
        Builder.Revoke();
        Frames(4);
        Assert.Equal([41, 42], Walls());

        int[] Walls() => [.. Grid.Box(16, 0, 1, 64).Where(cell => cell.HasWall).Select(cell => cell.J)];
    }

    [Theory]
    [InlineData("a pause", Mud, true), InlineData("a pause", Bed, true), InlineData("his death", Mud, true)]
    [InlineData("grass grows on it", Mud, true), InlineData("the next world has the same there", Mud, false)]
    [InlineData("a chest is put in its place", Mud, false)]
    [InlineData("a chest is put in its place", ITEM_ID_Living_Wood_Chest, false)]
    public void WhatHePlacedCanBeTakenBackAsLongAsItStands(string since, int itemId, bool isTakenBack)
    {
        Take(itemId);
        Hold(BuildMode);
        Click(Dig, 10, 36);
        Assert.Equal(itemId, Grid[10, 36].TileId);

        if (since == "a pause") Pause();
        else if (since == "his death")
        {
            Vitals.hp = 0;
            FramesUntil(() => Units.IsLocalPlayerDead);
            FramesUntil(() => !Units.IsLocalPlayerDead);
        }
        else if (since == "a chest is put in its place") Put(10, 36, Chest);
        else if (since == "grass grows on it") Put(10, 36, Mud + TurfGrowthRules.StateGrass);
        else UnitManager.Instance.ResetForMapEditorPreview(Feet);
        Frames(4);

        Builder.Revoke();
        Frames(4);
        Assert.Equal(isTakenBack, Grid[10, 36].IsEmpty);
    }

    [Theory]
    [InlineData(ITEM_ID_BUCKET, true, true), InlineData(ITEM_ID_BUCKET, false, false)]
    [InlineData(ITEM_ID_Glass_Bottle, false, false), InlineData(ITEM_ID_WATER_BUCKET, false, true)]
    public void AVesselIsUsedExactlyWhereItsGhostIsGreen(int vessel, bool isWet, bool isGreen)
    {
        Take(vessel);
        Put(10, 33, Stone);
        Put(10, 35, Stone);
        if (isWet) Grid[10, 34].Pour(LiquidKind.Water, byte.MaxValue);
        Frames(5);
        PointAt(Grid[10, 34].Center);
        Use.Press();
        Frames(3);
        Assert.Equal((true, isGreen), (Ghost.IsShown, Ghost.IsAllowed));
        Use.Release();
        Frames(4);
        Assert.Equal(isGreen ? 0 : 1, Bag.GetItemCount(vessel));
    }

    [Theory]
    [InlineData(1, true), InlineData(2, false)]
    public void WithAFullBagOnlyTheLastBucketScoops(int buckets, bool scoops)
    {
        Take(ITEM_ID_BUCKET, buckets);
        FillBag(fromSlot: 1);
        Put(10, 33, Stone);
        Put(10, 35, Stone);
        Grid[10, 34].Pour(LiquidKind.Water, byte.MaxValue);
        Frames(5);
        Click(Use, 10, 34);
        Assert.Equal(scoops ? (0, 1) : (255, 0), (Grid[10, 34].Water, Bag.GetItemCount(ITEM_ID_WATER_BUCKET)));
    }

    [Fact]
    public void HeTakesOneBiteAtATime()
    {
        Take(Apple, 3);
        Click(Use, 12, 36);
        Click(Use, 12, 36);
        Assert.Equal(2, Bag.GetItemCount(Apple));
        int buffs = Entities.GetList<BuffComponent_Local>(Player).Count;
        Seconds(3);
        Click(Use, 12, 36);
        Assert.Equal(1, Bag.GetItemCount(Apple));
        Assert.InRange(Entities.GetList<BuffComponent_Local>(Player).Count, 1, buffs);
    }

    [Fact]
    public void TheWheelGoesRoundWhatHeCanUseAndZoomsWithTheControlKey()
    {
        Bag.SetItem(2, ItemProxy.CreateItem(Mud, 1));
        Bag.SetItem(3, ItemProxy.CreateItem(ItemIDConst.ITEM_ID_ARROW, 1));
        Bag.SetItem(20, ItemProxy.CreateItem(Sword, 50));
        Assert.Equal([2, 20, 2, 20, 20], new[] { NextItem, NextItem, NextItem, PreviousItem, ZoomOut }.Select(turn =>
        {
            Hold(turn);
            return Bag.ItemSelectItemIndex;
        }).ToList());
        Assert.True(RenderManager.Instance.ViewScale > 1);

        Click(Use, 12, 36);
        Assert.Equal(Sword, Data.Weapon.Id);
    }

    [Theory]
    [InlineData(false, false, 20)]
    [InlineData(false, true, 20)]
    [InlineData(true, true, 20)]
    [InlineData(true, false, 2)]
    public void AKeyBoundToTheNextItemWorksAndHeedsItsControlKey(bool rowWantsControl, bool controlIsHeld, int selected)
    {
        Bag.SetItem(2, ItemProxy.CreateItem(Mud, 1));
        Bag.SetItem(20, ItemProxy.CreateItem(Sword, 50));
        Hold(NextItem);
        var firstRow = Controls.Table[0];
        try
        {
            Controls.Table[0] = (NextItem, new(Key.Z, WithControlKey: rowWantsControl));
            new Control(Key.Z, WithControlKey: controlIsHeld).Feed(isDown: true);
            Frames();
            Assert.Equal(selected, Bag.ItemSelectItemIndex);
        }
        finally { Controls.Table[0] = firstRow; }
    }

    [Fact]
    public void AScrollBecomesItsMagicAndFurtherOnesAreUsedUpToRefillOrRaiseIt()
    {
        const int Better = FireBall + 1;
        (int OnScroll, int Known)[] scrolls = [(FireBall, FireBall), (Better, Better), (FireBall, Better)];
        foreach (var (slot, (onScroll, known)) in scrolls.Index())
        {
            Bag.SetItem(slot, ItemProxy.CreateBoundMagicItem(EnchantmentConst.EmptyScrollItemId, 1, onScroll));
            Bag.ClickInventoryItem(slot);
            var learned = Assert.Single(MagicProxy.Instance.itemMagicModelList);
            Assert.Equal((known, learned.ItemData.StackMax), (learned.ItemId, learned.ItemCount));
            learned.ItemCount = 1;
        }
        Assert.Equal([FireBall, 0, 0], Bag.Items.Take(3).Select(item => item.ItemId));
    }

    /// <summary>
    /// The giant frog is 2.3 wide and 1.9 high, the ostrich 2.6, the giant skeleton 3.7. An alpaca is 1.9 without its ears.
    /// </summary>
    [Theory]
    [InlineData(CreatureIDConst.GIANT_FROG, 20, 10, 34, 34.5f, 10f)]
    [InlineData(CreatureIDConst.GIANT_FROG, 20, 10, 35, 34.5f, 10f)]
    [InlineData(CreatureIDConst.GIANT_FROG, 20, 10, 29, 29.5f, 12f)]
    [InlineData(CreatureIDConst.GIANT_SKELETON, 14, 10, 34, 34.5f, 10f)]
    [InlineData(CreatureIDConst.ALPACA, 20, 12, 34, 34.5f, 13f)]
    [InlineData(CreatureIDConst.GIANT_FROG, 20, 13, 35, 34.5f, 13f)]
    [InlineData(CreatureIDConst.ALPACA, 12, 10, 34, null, null)]
    [InlineData(CreatureIDConst.OSTRICH, 12, 10, 34, null, null)]
    public void AStatueStandsWhereItsWholeBodyHasRoomOrStaysInTheBag(
        int creatureId, int ceiling, int i, int j, float? x, float? y)
    {
        Put(10, 36, Stone, rows: 8, columns: 6);
        Put(10, 24, Stone, rows: 2, columns: 7);
        Put(12, 34, Plank);
        Put(ceiling, 20, Stone, rows: 20, columns: 44);
        short kind = (short)UnitManager.GetUnitKind(creatureId);
        Bag.SetItem(0, new ItemCreatureStatueModel(ItemCreatureStatueModel.PETRIFICATION_STATUE_ITEM_ID, 1, kind, 0, false));
        Hold(NextItem);
        PointAt(Grid[i, j].Center);
        Use.Press();
        Frames(3);
        Assert.Equal((true, x is not null), (Ghost.IsShown, Ghost.IsAllowed));
        Use.Release();
        Frames(4);

        var statues = Entities.Query().All<PetrifiedStatueComponent>().ToList();
        Assert.Equal(x is null, Bag.Items[0] is ItemCreatureStatueModel { IsEmpty: false });
        if (x is null) Assert.Empty(statues);
        else Assert.Equal(new(x.Value, y!.Value), Entities.Get<Position>(Assert.Single(statues)).XY);
    }

    [Fact]
    public void ASaddleGoesOntoTheNearestBareAlpaca()
    {
        int kind = UnitManager.GetUnitKind(CreatureIDConst.ALPACA);
        var near = Spawn(kind, new(35, 10));
        var far = Spawn(kind, new(36.3f, 10));
        Take(ITEM_ID_LEATHER_SADDLE);
        Click(Use, 10, 35);
        Assert.Equal((true, false), (IsSaddled(near), IsSaddled(far)));
        Assert.NotNull(Units.GetGameObject(near)!.Get<CreatureSurfaceController>()!.Renderer.Figure.Outfit["Saddle"]);
        Take(ITEM_ID_LEATHER_SADDLE);
        Click(Use, 10, 35);
        Assert.Equal((true, 0), (IsSaddled(far), Bag.GetItemCount(ITEM_ID_LEATHER_SADDLE)));

        bool IsSaddled(Entity alpaca) => Entities.GetOrDefault<MountableCreatureComponent>(alpaca).isSaddled == 1;
    }

    [Fact]
    public void ATapAndAReleaseInOneFrameUseOneSaddleOnce()
    {
        int kind = UnitManager.GetUnitKind(CreatureIDConst.ALPACA);
        Spawn(kind, new(31, 10));
        Spawn(kind, new(35, 10));
        Take(ITEM_ID_LEATHER_SADDLE);
        Hub.ItemJoyStickVector(new(0.5f, 0));
        Frames();
        Hub.ItemJoyStickVector(Vector2.Zero);
        (Hub.WorldTouchPos, Hub.HasWorldClickThisFrame) = (new(31, 10), true);
        Frames(3);
        Assert.Single(Entities.Query().All<MountableCreatureComponent>().ToList(),
            alpaca => Entities.Get<MountableCreatureComponent>(alpaca).isSaddled == 1);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void NoSaddleIsLostOnAStatueOrOnTheDying(bool isStatue)
    {
        var pose = isStatue ? UnitManager.GetCreatureStatueCreateInfo(2, false) : default;
        var alpaca = Spawn(UnitManager.GetUnitKind(CreatureIDConst.ALPACA), new(35, 10), pose);
        if (!isStatue) Entities.Get<CreatureInfomationComponent>(alpaca).hp = 0;
        Take(ITEM_ID_LEATHER_SADDLE);
        Click(Use, 10, 35);
        Assert.True(Entities.Exists(alpaca));
        Assert.Equal(1, Bag.GetItemCount(ITEM_ID_LEATHER_SADDLE));
    }
}
