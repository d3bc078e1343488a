using Engine.Entities;
using ThornveilCreatureComponent;
using ThornveilPlayerComponent;
using ThornveilPlayerSystem;
using ThornveilUnitComponent;
using ThornveilUnitSystem;
using static Thornveil.ItemCreatureStatueModel;

namespace Thornveil.Tests;

public sealed class BelongingsTests : PlayerAtTheControls
{
    const int BearHat = 51000010;

    XorShift32 random = new(7);

    int AnySlot => random.NextInt(ItemProxy.CAPACITY);
    Cell AnyCellNearby => Grid[random.NextInt(10, 14), (int)Feet.X + random.NextInt(-3, 4)];

    /// <param name="difficulty">It decides how much a death takes from him.</param>
    [Theory, InlineData(2), InlineData(3)]
    public void WhateverHeDoesWithHisThingsNoneIsLostOrDoubled(byte difficulty)
    {
        CurrentWorld.Instance.WorldInfo = CurrentWorld.Instance.WorldInfo with { difficult = difficulty };
        CurrentWorld.Instance.ResetSpawnPoints(10, 32);
        World.GetSystem<ItemUnitClearSystem>().Enabled = false;
        Bag.PickItem(Brick, 90);
        Bag.PickItem(WoodenWall, 30);
        foreach (int gear in new[] { Sword, Sword, BearHat, BearHat }) Bag.PickItem(gear, 40);
        Bag.PickItem(ItemProxy.CreateItem(PETRIFICATION_STATUE_ITEM_ID, 1, statueCreatureKind: 6));

        Action[] deeds =
        [
            () => Bag.ClickInventoryItem(AnySlot), () => Bag.ThrowItem(AnySlot), () => Bag.ChangItemPos(AnySlot, AnySlot),
            Bag.SortItemList, TakeOff, Build, Build, Dig, Dig, BreakAStatue, GoToAPile, GoToAPile, PerhapsDie,
        ];
        var before = Belongings();
        for (int round = 0; round < 60; round++)
        {
            for (int deed = 0; deed < 8; deed++)
            {
                deeds[random.NextInt(deeds.Length)]();
                Frames(random.NextInt(4));
            }
            Frames(15);
            Assert.Equal(before, Belongings());
        }
    }

    void TakeOff()
    {
        var index = (EquipmentIndex)random.NextInt(5);
        Data.SetEquipment(index, null);
        World.GetSystem<EquipEventSystem>().Equipment(Player, itemId: 0, index.ToItemTag());
    }

    void Build() => PlayerTileEdits.TryPlace(AnyCellNearby, Bag.Items[AnySlot]);

    void Dig()
    {
        var cell = AnyCellNearby;
        if (!cell.IsEmpty) PlayerTileEdits.DigTile(cell, isMining: true);
        else if (cell.HasWall) PlayerTileEdits.DigWall(cell, isMining: true);
    }

    void BreakAStatue()
    {
        foreach (var statue in Entities.Query().All<PetrifiedStatueComponent>().ToList())
            World.GetSystem<DigHandleSystem>().TurnIntoItem(statue);
    }

    void GoToAPile()
    {
        if (Entities.Query().All<ItemUnitComponent>().TryFirst(out var pile))
            Entities.PlaceUnit(Player, Entities.Get<Position>(pile).XY);
    }

    void PerhapsDie()
    {
        if (random.NextInt(4) == 0) Vitals.hp = 0;
    }

    /// <summary>In the bag, on him, lying about, built, set up and in graves: each item with its count.</summary>
    List<(int ItemId, int Count)> Belongings()
    {
        var worn = Enum.GetValues<EquipmentIndex>().Select(index => Data.PlayerModel![index]).OfType<ItemModel>();
        var piles = Entities.Query().All<ItemUnitComponent>().ToList().Select(pile => Entities.Get<ItemUnitComponent>(pile));
        var statues = Entities.Query().All<PetrifiedStatueComponent>().ToList();
        var cells = Grid.Box(10, 0, 20, Grid.Width).ToList();
        return
        [
            .. Bag.Items.Concat(worn).Select(item => (item.ItemId, item.ItemCount))
                .Concat(piles.Select(pile => (pile.itemId, pile.count)))
                .Concat(statues.Select(_ => (PETRIFICATION_STATUE_ITEM_ID, 1)))
                .Concat(cells.SelectMany(cell => new[] { (cell.TileId, 1), (cell.WallId, 1) }))
                .Concat(cells.Where(cell => cell.Type == TileTypeConst.TombStone)
                    .SelectMany(grave => new TileChestExtraData(grave.ExtraData).GetItemIdAndItemCountArray()))
                .Where(thing => thing.Item1 is Brick or WoodenWall or Sword or BearHat or PETRIFICATION_STATUE_ITEM_ID)
                .GroupBy(thing => thing.Item1, thing => thing.Item2)
                .Select(things => (things.Key, things.Sum())).Order(),
        ];
    }
}
