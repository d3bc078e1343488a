using Engine.Entities;
using ThornveilWorldSystem;

namespace Thornveil.Scenarios;

/// <summary>Where the monkey plays, and with what.</summary>
static class MonkeyGround
{
    /// <summary>Cells looked at in search of a place.</summary>
    const int Tries = 20_000;

    const int RoomSide = 12, SkullId = 190018, SkullsAround = 3;

    static readonly Func<Cell, bool>[] Places =
    [
        cell => cell is { IsEmpty: true, Below.IsFullBlock: true },
        cell => cell.I == TileManager.groundHeightArray[cell.J] + 1,
        cell => cell.Water > 0,
        cell => cell.Lava > 0,
        cell => cell.Data is { CanInteractive: true },
        cell => cell.HasBuiltWall && cell.IsEmpty,
        cell => !cell.Left.Exists || !cell.Right.Exists,
        cell => !cell.Above.Exists || !cell.Below.Exists,
    ];

    public static Vector2 Feet => Actors.Entities.GetOrDefault<Position>(Actors.Find("player")).XY;

    public static T Pick<T>(this Random chance, IReadOnlyList<T> among) => among[chance.Next(among.Count)];

    public static void Travel(Random chance)
    {
        var grid = TileManager.Instance.Grid;
        var place = Enumerable.Range(0, Tries).Select(_ => grid[chance.Next(grid.Count)])
            .FirstOrDefault(chance.Pick(Places), grid.At(Feet));
        Actors.Entities.PlaceUnit(Actors.Find("player"), place.Corner + Vector2.UnitX / 2);
        World.Default!.GetSystem<WorldTimeSystem>().WorldTime += chance.Next(3) * WorldTimeSystem.SecondsAnHour;
    }

    /// <summary>Things to sit on, open and fill, wherever they can stand around him. A furnace is as likely as a chair.</summary>
    public static void Furnish(Random chance)
    {
        var tiles = TileManager.Instance;
        TileData[][] kinds =
        [
            .. ConfigManager.Instance.TileDataMap.Where(tile => tile.CanInteractive)
                .GroupBy(tile => tile.Type, (_, ofOneType) => ofOneType.ToArray()),
        ];
        var corner = tiles.Grid.At(Feet - new Vector2(RoomSide / 2));
        foreach (var cell in tiles.Grid.Box(corner.I, corner.J, RoomSide, RoomSide))
            if (chance.Next(2) == 0) tiles.PlaceTile(cell.I, cell.J, chance.Pick(chance.Pick(kinds)).Id, playAudio: false);
    }

    /// <summary>Wherever one can lie beside him, to be raised from the dead.</summary>
    public static void StrewSkulls()
    {
        var feet = TileManager.Instance.Grid.At(Feet);
        foreach (var cell in feet.Grid.Box(feet.I - 1, feet.J - SkullsAround, 3, 2 * SkullsAround + 1))
            TileManager.Instance.PlaceTile(cell.I, cell.J, SkullId, playAudio: false);
    }

    /// <summary>The map rightly keeps an icon for each of the signs and rune stones that he has strewn about.</summary>
    public static void RemoveLandmarks()
    {
        var grid = TileManager.Instance.Grid;
        foreach (var cell in grid.Box(0, 0, grid.Height, grid.Width))
            if (cell.Type is TileTypeConst.Sign or TileTypeConst.Rune)
                TileManager.Instance.SetTileTypeAndState(cell.I, cell.J, TileTypeConst.Empty, 0);
    }

    /// <summary>For half of the slots all categories are equally likely. A single piece is as likely as a full stack.</summary>
    public static void FillBag(Random chance)
    {
        var tables = ConfigManager.Instance;
        ItemData[] all = [.. tables.ItemDataMap];
        var categories = all.GroupBy(item => item.Tag, (_, items) => items.ToArray()).ToArray();
        for (int slot = 0, filled = chance.Pick([ItemProxy.CAPACITY, 20]); slot < filled; slot++)
        {
            var item = chance.Pick(chance.Next(2) == 0 ? all : chance.Pick(categories));
            int count = chance.Pick([1, Math.Min(3, item.StackMax), item.StackMax]);
            ItemProxy.Instance.SetItem(slot, chance.Next(30) switch
            {
                0 => ItemProxy.CreateBoundMagicItem(EnchantmentConst.EmptyScrollItemId, 1,
                    chance.Pick([.. tables.MagicDataMap]).Id),
                1 => ItemProxy.CreateItem(ItemCreatureStatueModel.PETRIFICATION_STATUE_ITEM_ID, 1,
                    (short)UnitManager.GetUnitKind(chance.Pick([.. tables.CreatureDataMap]).Id)),
                _ => ItemProxy.CreateItem(item.Id, count),
            });
        }
    }
}
