using Engine.Entities;
using ThornveilPlayerSystem;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>A save is made in every frame of a deed; each is then loaded, and all that it holds is counted.</summary>
public sealed class ItemsInTransitTests() : WorldFixture(height: 64, width: 64)
{
    const int Row = 58, Column = 4, FramesOfADeed = 8;

    static Cell Spot => Grid[Row, Column];

    [Theory]
    [InlineData("dig a chest")]
    [InlineData("dig a wall")]
    [InlineData("throw")]
    [InlineData("place a chest")]
    [InlineData("place a wall")]
    [InlineData("pick up")]
    [InlineData("harvest")]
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
            Frames(3);
            Assert.Equal(expected, Census());
        });
        Assert.False(Directory.Exists(SaveDamage.Folder));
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
            default:
                foreach (var floor in Grid.Box(Row - 1, Column - 1, 1, 4)) Footprint.For(floor, Brick).Write();
                Bag.SetItem(0, ItemProxy.CreateItem(deed == "place a chest" ? Chest : WoodenWall, 2));
                return () => Assert.True(PlayerEdits.TryPlace(Spot, Bag.Items[0]));
        }
    }

    List<Entity> Piles => Entities.Query().All<ItemUnitComponent>().ToList();

    /// <summary>Chests, walls and apples, wherever they are.</summary>
    int[] Census()
    {
        var roots = Grid.Box(Row - 4, Column, 5, 1).Where(cell => cell.Root == cell).ToList();
        var stacks = Piles.Select(Entities.GetOrDefault<ItemUnitComponent>).Select(pile => (Id: pile.itemId, pile.count))
            .Concat(roots.Select(cell => (cell.TileId, 1)))
            .Concat(roots.Select(cell => (cell.WallId, 1)))
            .Concat(roots.Where(cell => cell.TileId == Chest)
                .SelectMany(chest => new TileChestData(chest.ExtraData).GetItemIdAndItemCountArray()))
            .Concat(roots.Where(cell => cell.TileId == AppleTree)
                .Select(tree => (Apple, (int)new TileFruitData(tree.ExtraData).fruitItemCount)));
        return [.. new[] { Chest, WoodenWall, Apple }.Select(id =>
            Bag.GetItemCount(id) + stacks.Where(stack => stack.Item1 == id).Sum(stack => stack.Item2))];
    }
}
