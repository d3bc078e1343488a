using Engine.Entities;
using Engine.Time;
using Thornveil.Network;
using ThornveilPlayerSystem;
using ThornveilUnitComponent;
using Vesk.Framework;

namespace Thornveil.Scenarios;

/// <summary>
/// A monkey for rooms. It skips the hands and does ten things a second, so that several of them in a small yard keep meeting
/// at the same cell, pile or chest. Nothing that it does makes or uses up a block, so the <c>stock</c> of each must not change.
/// </summary>
sealed class RummageStep() : Step(
    "rummage N seconds seed N in I J to I J [using I J to I J] [cutting lines]",
    "build, dig, pour, throw, gather and use containers and frames there at random")
{
    const int FramesBetweenDeeds = 6;

    public override void Play(Words words, ScenarioPlayer player)
    {
        int deeds = (int)(words.Int() / Clock.FixedStep / FramesBetweenDeeds);
        var chance = new Random(words.After("seconds", "seed").Int());
        Cell[] yard = [.. words.After("in").Cells()];
        var rummager = new Rummager(yard, shelf: words.TryTake("using") ? [.. words.Cells()] : [], chance);
        using var mischief = (words.TryTake("cutting", "lines") ? CutLines(chance) : []).GetEnumerator();
        for (int deed = 0; deed < deeds; deed++)
        {
            mischief.MoveNext();
            rummager.Act();
            player.Frames(FramesBetweenDeeds);
        }
        TilePanels.CloseAll();
    }

    /// <summary>A step for each deed. A line is jammed, cut and mended; often the next before the room has recovered.</summary>
    static IEnumerable<int> CutLines(Random chance)
    {
        var company = Company.Gather();
        while (true)
        {
            for (int deed = chance.Next(10, 70); deed > 0; deed--) yield return deed;
            var line = company.ProxyOf(chance.Pick([Company.Me, .. company.Copies.Select(copy => copy.Name)]));
            try
            {
                line.Jam = chance.Pick(Enum.GetValues<Jam>());
                for (int deed = chance.Next(15); deed > 0; deed--) yield return deed;
                line.Cut();
                for (int deed = chance.Next(1, 8); deed > 0; deed--) yield return deed;
            }
            finally
            {
                line.Mend();
            }
        }
    }
}

/// <param name="shelf">What stands there is used but never dug, so a furnace has time to work.</param>
sealed class Rummager(Cell[] yard, Cell[] shelf, Random chance)
{
    const float FarFromTheYard = 30;

    static ItemProxy Bag => ItemProxy.Instance;
    static TileManager Tiles => TileManager.Instance;

    int[] FilledSlots => [.. Enumerable.Range(0, ItemProxy.CAPACITY).Where(slot => !Bag.Items[slot].IsEmpty)];

    public void Act()
    {
        if (NetGameBootstrap.IsRoomSimulationPaused) return;

        // A guest who is back begins at his spawn point.
        var self = Actors.Find("player");
        if (Vector2.Distance(Actors.Entities.Get<Position>(self).XY, yard[0].Center) > FarFromTheYard)
            Actors.Entities.PlaceUnit(self, yard[^1].Center);

        if (Shown<PanelChest>() is { } chest) UseChest(new(chest));
        else if (Shown<PanelFurnace>() is { } furnace) UseFurnace(new(furnace));
        else if (Shown<PanelEnchantment>() is { } table) UseTable(new(table));
        else chance.Pick<Action>([Build, Build, Build, Dig, Dig, DigWall, Gather, Gather, Throw, UseFurniture, UseFurniture])();
    }

    /// <summary>The container whose panel is open.</summary>
    static Cell? Shown<T>() where T : ViewBase<StationArgs> =>
        Facade.Instance.ViewCore.GetActiveView<T>() is { state: VState.appearing or VState.appeared } panel
            ? panel.Args.Root
            : null;

    static int SlotOf(Predicate<ItemModel> fits) => Bag.FindSlot(item => !item.IsEmpty && fits(item));

    void Build()
    {
        if (FilledSlots is not [_, ..] slots) return;
        var item = Bag.Items[chance.Pick(slots)];
        if (item.ItemData.Tag == ItemData.ItemTagType.LiquidBucket) ItemHandleSystem.PourOrScoop(item, chance.Pick(yard));
        else WithSome(yard, cell => PlayerTileEdits.CanPlace(cell, item.ItemId), cell => PlayerTileEdits.TryPlace(cell, item));
    }

    void Dig() => WithSome(yard, cell => Tiles.CanDigTile(cell.I, cell.J), cell => PlayerTileEdits.DigTile(cell, isMining: true));

    void DigWall() =>
        WithSome(yard, cell => Tiles.CanDigWall(cell.I, cell.J), cell => PlayerTileEdits.DigWall(cell, isMining: true));

    /// <summary>All make for the same pile.</summary>
    void Gather()
    {
        var piles = UnitManager.Instance.Units
            .Where(unit => Actors.Entities.GetOrDefault<ItemUnitComponent>(unit.Value).count > 0);
        var places = piles.OrderBy(pile => pile.Key).Select(pile => Actors.Entities.Get<Position>(pile.Value).XY);
        foreach (var place in places.Where(place => !Tiles.Grid.At(place).Above.IsFullBlock).Take(1).ToList())
            Actors.Entities.PlaceUnit(Actors.Find("player"), place);
    }

    void Throw()
    {
        if (FilledSlots is not [_, ..] slots) return;
        int slot = chance.Pick(slots);
        int itemId = Bag.Items[slot].ItemId;
        Bag.CostItem(slot, itemId, 1);
        UnitManager.Instance.LocalPlayerThrowItem(itemId, 1);
    }

    void UseFurniture() => WithSome(chance.Pick([yard, yard, shelf]), cell => cell.Data.CanInteractive, cell =>
    {
        if (cell.Type != TileTypeConst.SingleContainer) Tiles.Interactive(cell.Entity);
        else new TileSingleContainerInteractiveEvent(cell).OnClickCallAlertBack(chance.Pick([null, .. Bag.Items.Take(3)]));
    });

    void UseChest(OpenChest open)
    {
        switch (chance.Next(5))
        {
            case 0: TilePanels.CloseAll(); break;
            case 1 or 2: open.Take(chance.Next(3), pieces: 1); break;
            default: open.Put(chance.Next(5), pieces: 1); break;
        }
    }

    void UseFurnace(OpenFurnace open)
    {
        chance.Pick<Action>(
        [
            TilePanels.CloseAll, open.TakeSource, open.TakeFuel, open.Harvest,
            () => open.PutSource(SlotOf(OpenFurnace.IsSource), pieces: 2),
            () => open.PutFuel(SlotOf(OpenFurnace.IsFuel), pieces: 1),
        ])();
    }

    void UseTable(OpenEnchantmentTable open)
    {
        switch (chance.Next(5))
        {
            case 0: TilePanels.CloseAll(); break;
            case 1 or 2: open.TryTake(chance.Next(3)); break;
            default: open.TryPlace(SlotOf(OpenEnchantmentTable.IsValidMaterial), chance.Next(2)); break;
        }
    }

    void WithSome(Cell[] among, Func<Cell, bool> suits, Action<Cell> act)
    {
        if (among.Where(suits).ToList() is [_, ..] cells) act(chance.Pick(cells));
    }
}

sealed class StockReadings : IReadings
{
    public IEnumerable<Reading> All =>
    [
        new("stock ITEM [or ITEM] I J to I J", "in all bags of a room, lying about, and built or stored there", words =>
        {
            var itemIds = new List<int> { words.Int() };
            if (words.TryTake("or")) itemIds.Add(words.Int());
            Cell[] cells = [.. words.Cells()];
            return itemIds.Sum(itemId => cells.Sum(cell => HeldBy(cell, itemId)) + Lying(itemId) + Carried(itemId));
        }),
    ];

    static int HeldBy(Cell cell, int itemId) =>
        (cell.TileId == itemId && cell.Root == cell ? 1 : 0) + (cell.WallId == itemId ? 1 : 0)
        + (TileExtraDataBase.CreateTileExtraData(cell.Type, cell.OwnExtraData)?.Piles() ?? [])
        .Where(pile => pile.itemId == itemId).Sum(pile => pile.count);

    static int Lying(int itemId) => UnitManager.Instance.Units.Values
        .Select(Actors.Entities.GetOrDefault<ItemUnitComponent>).Where(pile => pile.itemId == itemId).Sum(pile => pile.count);

    static int Carried(int itemId) => MonkeyChecks.Belongings().GetValueOrDefault(itemId)
        + Census.OtherGames.Sum(other => int.Parse(other.Read("bag.count", $"{itemId}")));
}
