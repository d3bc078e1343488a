using ThornveilUnitComponent;
using ThornveilWorldSystem;

namespace Thornveil.Tests;

/// <summary>
/// Moves things at random between the bag and three containers, and counts everything before and after each move.
/// </summary>
public sealed class NothingIsLostTests : WorldFixture
{
    const int Moves = 100_000, MovesBetweenSaves = 30_000, FloorRow = 420;

    static readonly int[] TileIds = [Chest, Furnace, EnchantmentTable];
    static readonly int[] Supplies = [IronOre, Sand, Coal, Wood, Apple, BlankScroll, BlankBook, Sword, Pickaxe, Fireball];

    readonly Random random = new(22);
    readonly HashSet<int> everHeld = [];
    OpenContainer? open;
    int openIndex;

    static Cell TileOf(int index) => Grid[FloorRow + 1, 100 + 10 * index];

    int BagSlot => random.Next(-1, ItemProxy.CAPACITY + 1);
    int ChestSlot => random.Next(-1, OpenChest.Capacity + 1);
    int Pieces => random.Next(4) == 0 ? int.MaxValue : random.Next(-1, 300);

    [Fact]
    public void InAHundredThousandMoves()
    {
        for (int column = 90; column < 130; column++) Tiles.PlaceTile(FloorRow, column, Brick, force: true, playAudio: false);
        Frames(8);
        for (int index = 0; index < TileIds.Length; index++) Build(index);

        // The first fireball in a bag is learned, which fills it up.
        Bag.PickItem(Fireball, 1);
        for (int move = 1; move <= Moves; move++)
        {
            if (move % MovesBetweenSaves == 0) Keeps(SaveAndComeBack);
            else if (move % 1000 == 0) DigAway();
            else if (random.Next(25) == 0) LetTimePass();
            else if (random.Next(12) == 0) Supply();
            else Keeps(Move);
        }

        // The moves have set every kind of work going.
        Assert.Superset(new HashSet<int> { IronIngot, Glass, -BlankScroll, -BlankBook }, everHeld);
    }

    void Move()
    {
        Action[] moves = open switch
        {
            OpenChest chest =>
            [
                () => chest.Put(BagSlot, Pieces), () => chest.Take(ChestSlot, Pieces), chest.PackageToChest, chest.Sort,
                () => chest.SwapOrMergeChestSlots(ChestSlot, ChestSlot), () => chest.MoveChestToInventorySlot(ChestSlot, BagSlot),
                () => chest.MoveInventoryToChestSlot(BagSlot, ChestSlot), chest.ChestToPackage,
            ],
            OpenFurnace furnace =>
            [
                () => furnace.PutSource(BagSlot, Pieces), () => furnace.PutSource(BagSlot, Pieces), furnace.TakeSource,
                () => furnace.PutFuel(BagSlot, Pieces), () => furnace.PutFuel(BagSlot, Pieces), furnace.TakeFuel, furnace.Harvest,
            ],
            OpenEnchantmentTable table =>
            [
                .. Enumerable.Repeat<Action>(() => table.TryPlace(BagSlot, random.Next(-1, 3)), 8),
                () => table.TryTake(random.Next(-1, 4)),
            ],
            _ => [() => { }],
        };

        bool hasThrown = false;
        Bag.Overflowed += NoteThrow;
        moves[random.Next(moves.Length)]();
        Bag.Overflowed -= NoteThrow;
        if (hasThrown) Frames(4);

        void NoteThrow() => hasThrown = true;
    }

    /// <summary>Fuel burns, ore becomes metal piece for piece, a pair becomes one; all else stays.</summary>
    void LetTimePass()
    {
        var before = Census();
        var materials = new TileEnchantmentExtraData(TileOf(2).ExtraData);
        World.GetSystem<WorldTimeSystem>().WorldTime += random.Next(40);
        if (open is null || random.Next(3) == 0) OpenAnother();
        open!.Update(6);

        var after = Census();
        var worked = new TileEnchantmentExtraData(TileOf(2).ExtraData);
        if (materials.Output.IsEmpty && !worked.Output.IsEmpty)
        {
            foreach (var pile in materials.Piles()) Count(before, pile, sign: -1);
            foreach (var pile in worked.Piles()) Count(after, pile, sign: -1);
        }
        foreach (var census in new[] { before, after }) Unsmelt(census);
        Assert.All(new[] { Coal, Wood }, fuel => Assert.InRange(Take(after, fuel), 0, Take(before, fuel)));
        AssertSame(before, after);
    }

    void OpenAnother()
    {
        open?.Dispose();
        openIndex = random.Next(TileIds.Length);
        var tile = TileOf(openIndex);
        open = openIndex switch { 0 => new OpenChest(tile), 1 => new OpenFurnace(tile), _ => new OpenEnchantmentTable(tile) };
    }

    /// <summary>The player keeps clicking while the tile disappears, and after a new one stands in its place.</summary>
    void DigAway()
    {
        LetTimePass();
        int burning = new TileFurnaceExtraData(openIndex == 1 ? TileOf(1).ExtraData : []).burningFuelItemId;
        var before = Census();
        Count(before, new(burning, 1), sign: -1);

        Tiles.DigTile(TileOf(openIndex).I, TileOf(openIndex).J);
        for (int frame = 0; frame < 8; frame++)
        {
            Frames();
            Move();
            open!.Update(0);
        }
        Assert.True(TileOf(openIndex).IsEmpty);
        Build(openIndex);
        Move();
        AssertSame(before, Census());
        ClearGround();
        open = null;
    }

    void SaveAndComeBack()
    {
        Save();
        Reenter();
        open = null;
    }

    /// <summary>The bag is mostly full, and now and then half of it is cleared.</summary>
    void Supply()
    {
        if (random.Next(60) == 0)
            for (int slot = 0; slot < ItemProxy.CAPACITY / 2; slot++) Bag.RemoveItem(BagSlot);
        var item = ConfigManager.Instance.GetItemDataByItemId(Supplies[random.Next(Supplies.Length)]);
        Bag.SetItem(BagSlot, ItemProxy.CreateItem(item.Id, random.Next(3) == 0 ? item.StackMax : random.Next(1, item.StackMax)));
    }

    static void Build(int index)
    {
        Tiles.PlaceTile(TileOf(index).I, TileOf(index).J, TileIds[index], force: true, playAudio: false);
        Frames(8);
        Assert.Equal(TileIds[index], TileOf(index).TileId);
    }

    void Keeps(Action change)
    {
        var before = Census();
        change();
        AssertSame(before, Census());
        ClearGround();
    }

    void ClearGround()
    {
        var piles = Entities.Query().All<ItemUnitComponent>().ToList();
        foreach (var pile in piles) Entities.Add<UnitDestroyComponent>(pile);
        if (piles.Count > 0) Frames(3);
    }

    /// <summary>Stacks count by their pieces. Gear and loose magic count one by one, each with its own wear.</summary>
    Dictionary<(int ItemId, int Magic, int Wear), int> Census()
    {
        Dictionary<(int, int, int), int> census = [];
        foreach (var item in Bag.Items) Count(census, ItemProxy.ToPile(item));
        foreach (var pile in Entities.Query().All<ItemUnitComponent>()) Count(census, Entities.Get<ItemUnitComponent>(pile));
        for (int index = 0; index < TileIds.Length; index++)
        {
            var contents = TileExtraDataBase.CreateTileExtraData(TileOf(index).Type, TileOf(index).ExtraData);
            foreach (var pile in contents?.Piles() ?? []) Count(census, pile);
            if (contents is TileFurnaceExtraData furnace) Count(census, new(furnace.burningFuelItemId, 1));
        }
        return census;
    }

    void Count(Dictionary<(int, int, int), int> census, ItemUnitComponent pile, int sign = 1)
    {
        if (pile.itemId == 0 || pile.count == 0 || TileIds.Contains(pile.itemId)) return;
        everHeld.Add(pile.boundMagicId > 0 ? -pile.itemId : pile.itemId);
        bool wears = pile.itemId is Sword or Pickaxe or Fireball;
        var key = (pile.itemId, pile.boundMagicId, wears ? pile.count : 0);
        census[key] = census.GetValueOrDefault(key) + sign * (wears ? 1 : pile.count);
        if (census[key] == 0) census.Remove(key);
    }

    static void Unsmelt(Dictionary<(int, int, int), int> census)
    {
        const int Ash = 40000041;
        foreach (var (source, product) in new[] { (IronOre, IronIngot), (Sand, Glass), (Wood, Ash) })
            census[(source, 0, 0)] = Take(census, source) + Take(census, product);
    }

    static int Take(Dictionary<(int, int, int), int> census, int itemId) =>
        census.Remove((itemId, 0, 0), out int count) ? count : 0;

    static void AssertSame(Dictionary<(int, int, int), int> before, Dictionary<(int, int, int), int> after)
    {
        if (before.Count != after.Count || before.Any(entry => after.GetValueOrDefault(entry.Key) != entry.Value))
            Assert.Fail($"Gone: {string.Join(' ', before.Except(after))}; new: {string.Join(' ', after.Except(before))}");
    }
}
