using Engine.Entities;
using ThornveilCreatureComponent;
using ThornveilPlayerComponent;
using ThornveilPlayerSystem;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>A save is made in every frame of an action; each is then loaded, and all that it holds is counted.</summary>
public sealed class ItemsInTransitTests() : WorldFixture(height: 64, width: 64)
{
    const int Row = 58, Column = 4, FramesOfADeed = 8;
    const int Statue = ItemCreatureStatueModel.PETRIFICATION_STATUE_ITEM_ID, Saddle = ItemIDConst.ITEM_ID_DARK_ALPACA_SADDLE;
    const short Alpaca = CreatureIDConst.ALPACA - UnitType.CREATURE;

    static Cell Spot => Grid[Row, Column];

    [Theory]
    [InlineData("dig a chest")]
    [InlineData("dig a wall")]
    [InlineData("throw")]
    [InlineData("place a chest")]
    [InlineData("place a wall")]
    [InlineData("place a brick under water")]
    [InlineData("pick up")]
    [InlineData("harvest")]
    [InlineData("fill a chest")]
    [InlineData("set up a statue")]
    [InlineData("break a statue")]
    [InlineData("leave a saddled statue alone")]
    [InlineData("ride")]
    [InlineData("slay a mount")]
    [InlineData("die")]
    public void NoSaveHoldsAnItemTwiceOrNotAtAll(string deed)
    {
        Action act = Prepare(deed);
        Frames(2);
        var expected = Census();
        act();

        var saves = new List<Dictionary<string, byte[]>>();
        for (int frame = 0; frame < FramesOfADeed; frame++, Frames())
        {
            Assert.True(Saves.SaveGame() && Saves.FinishNow());
            saves.Add(Directory.GetFiles(SaveConst.archivePath, "*", SearchOption.AllDirectories)
                .ToDictionary(path => path, File.ReadAllBytes));
        }

        Assert.All(saves, save =>
        {
            foreach (var (path, bytes) in save) File.WriteAllBytes(path, bytes);
            Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.INIT_WORLD_BEGIN);
            FramesUntil(() => WorldCtrl.Instance.IsWorldReady);
            Frames(FramesOfADeed);
            Assert.Equal(expected, Census());
        });
        Assert.False(Directory.Exists(SaveDamage.Folder));
    }

    [Fact]
    public void WhatIsToStayForGoodIsSavedSoInEveryFrameOfItsBirth()
    {
        Units.MarkMapEntityPersistent(Units.CreateLocalCreature(Spot.Center, default, Alpaca));
        Units.MarkMapEntityPersistent(Units.CreateLocalItem(Spot.Center, UnitManager.GetDropItemInfo(WoodenWall, 9)));

        for (int frame = 0; frame < FramesOfADeed; frame++, Frames())
        {
            Assert.True(Saves.SaveGame() && Saves.FinishNow());
            Assert.Single(Records(SaveConst.creatureSavName, SaveConst.CREATURE_EACH_BYTE_COUNT, SavedCreature.Read),
                creature => creature is { Kind: Alpaca, IsPersistent: true });
            Assert.Single(Records(SaveConst.itemSavName, SaveConst.ITEM_EACH_BYTE_COUNT, SavedItem.Read),
                pile => pile.IsPersistent);
        }

        static IEnumerable<T> Records<T>(string file, int size, Func<BytePackage, T> read) =>
            ArchiveFile.ReadRecords(Path.Combine(SaveConst.worldFolderPath, WorldName, file), size, read, isSound: _ => true);
    }

    Action Prepare(string deed)
    {
        switch (deed)
        {
            case "dig a chest":
                var contents = new TileChestData();
                contents.AddItem(Apple, 9, index: 0);
                Footprint.For(Spot, Chest).Write();
                Tiles.SetTileExtraData(Row, Column, contents.InCode());
                return () => Tiles.DigTile(Row, Column);
            case "dig a wall":
                Spot.WriteWall(ConfigManager.GetWallTypeById(WoodenWall));
                return () => Tiles.DigWall(Row, Column);
            case "throw":
                Bag.SetItem(0, ItemProxy.CreateItem(Apple, 9));
                return () =>
                {
                    Units.LocalPlayerThrowItem(Bag.Items[0]);
                    Bag.SetItem(0, ItemProxy.CreateEmptyItem());
                };
            case "pick up":
                Units.CreateLocalItem(Spot.Center, UnitManager.GetDropItemInfo(Apple, 9));
                Frames(2);
                return () => Entities.Get<Position>(Piles.Single()).XY = Entities.Get<Position>(Player).XY + Vector2.UnitY;
            case "harvest":
                Footprint.For(Grid[Row - 4, Column], AppleTree).Write();
                Tiles.SetTileExtraData(Row - 4, Column, new TileFruitData { fruitItemId = Apple, fruitItemCount = 3 }.InCode());
                return () => Assert.True(Tiles.TryHarvestTileFruit(Row - 4, Column));
            case "fill a chest":
                Footprint.For(Spot, Chest).Write();
                Bag.SetItem(0, ItemProxy.CreateItem(Apple, 9));
                return () => new OpenChest(Spot).Put(bagSlot: 0, pieces: 4);
            case "set up a statue":
                Bag.SetItem(0, ItemProxy.CreateItem(Statue, 1, Alpaca, 0, false));
                return () => World.GetSystem<ItemHandleSystem>().UseItem(Bag.Items[0]);
            case "break a statue":
                Units.CreateLocalCreature(Spot.Center, UnitManager.GetCreatureStatueCreateInfo(0, false), Alpaca);
                return () => World.GetSystem<DigHandleSystem>().TurnIntoItem(Living<PetrifiedStatueComponent>().Single());
            case "ride" or "slay a mount" or "leave a saddled statue alone":
                uint id = Units.CreateLocalCreature(Spot.Center, CreatureBlob.Write(hp: 10, saddleId: Saddle), Alpaca);
                Frames(2);
                var mount = Units.GetEntity(id);
                if (deed == "ride") return () => Riding.MountLocalKeepingWorldMount(Player, mount);
                if (deed == "slay a mount") return () => Entities.Get<CreatureInfomationComponent>(mount).hp = 0;
                PetrificationTypeCasting.Petrify(World, mount, buffs: []);
                return () => { };
            case "die":
                CurrentWorld.Instance.WorldInfo = CurrentWorld.Instance.WorldInfo with { difficult = 3 };
                Bag.SetItem(0, ItemProxy.CreateItem(Apple, 9));
                Bag.SetItem(1, ItemProxy.CreateItem(Statue, 1, Alpaca, 0, false));
                return () => Entities.Get<PlayerInfomationComponent>(Player).hp = 0;
            default:
                foreach (var floor in Grid.Box(Row - 1, Column - 1, 1, 4)) Footprint.For(floor, Brick).Write();
                if (deed == "place a brick under water") Tiles.SetLiquid(Row, Column, LiquidKind.Water, byte.MaxValue);
                int itemId = deed switch { "place a chest" => Chest, "place a wall" => WoodenWall, _ => Brick };
                Bag.SetItem(0, ItemProxy.CreateItem(itemId, 2));
                return () => Assert.True(PlayerTileEdits.TryPlace(Spot, Bag.Items[0]));
        }
    }

    List<Entity> Piles => Entities.Query().All<ItemUnitComponent>().ToList();

    List<Entity> Living<T>() where T : struct, IComponent => Entities.Query().All<T>().None<UnitDieComponent>().ToList();

    /// <summary>Chests, walls, bricks, apples, statues and saddles, wherever they are.</summary>
    int[] Census()
    {
        var roots = Grid.Box(Row - 4, Column, 5, 1).Where(cell => cell.Root == cell).ToList();
        var tombstones = Grid.Box(0, 0, Grid.Height, Grid.Width).Where(cell => cell.Type == TileTypeConst.TombStone);
        var stacks = Piles.Select(Entities.GetOrDefault<ItemUnitComponent>).Select(pile => (Id: pile.itemId, pile.count))
            .Concat(roots.Select(cell => (cell.TileId, 1)))
            .Concat(roots.Select(cell => (cell.WallId, 1)))
            .Concat(Living<PetrifiedStatueComponent>().Select(_ => (Statue, 1)))
            .Concat(Living<MountableCreatureComponent>()
                .Select(mount => (Entities.Get<MountableCreatureComponent>(mount).saddleId, 1)))
            .Concat(roots.Where(cell => cell.TileId == Chest).Concat(tombstones)
                .SelectMany(chest => new TileChestData(chest.ExtraData).GetItemIdAndItemCountArray()))
            .Concat(roots.Where(cell => cell.TileId == AppleTree)
                .Select(tree => (Apple, (int)new TileFruitData(tree.ExtraData).fruitItemCount)));
        return [.. new[] { Chest, WoodenWall, Brick, Apple, Statue, Saddle }.Select(id =>
            Bag.GetItemCount(id) + stacks.Where(stack => stack.Item1 == id).Sum(stack => stack.Item2))];
    }
}
