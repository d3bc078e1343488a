using ThornveilPlayerSystem;

namespace Thornveil;

/// <summary>All that the player carried and wore at one moment, each thing in its place.</summary>
public sealed class Belongings
{
    static readonly EquipmentIndex[] WornPlaces = Enum.GetValues<EquipmentIndex>();

    readonly ItemUnitComponent[] things = [.. Enumerable.Range(0, ItemProxy.CAPACITY + WornPlaces.Length).Select(ThingAt)];

    static ItemProxy Bag => ItemProxy.Instance;
    static PlayerModel? Player => World.Default!.GetSystem<PlayerDataSystem>().PlayerModel;

    /// <summary>Nothing has come, gone or moved since. Asked in every frame, so it leaves no garbage.</summary>
    public bool AreUnchanged
    {
        get
        {
            for (int place = 0; place < things.Length; place++)
                if (things[place] != ThingAt(place)) return false;
            return true;
        }
    }

    /// <summary>What there is more of now. Gear and magics count by the piece, all else by its sum.</summary>
    public static IEnumerable<ItemUnitComponent> Surplus(
        IEnumerable<ItemUnitComponent> now, IEnumerable<ItemUnitComponent> before)
    {
        var had = before.ToLookup(KindOf);
        foreach (var kind in now.Where(pile => pile.itemId != 0).GroupBy(KindOf))
        {
            if (BagPlan.TakesSlotOfItsOwn(ItemProxy.CreateItem(kind.First())))
            {
                foreach (var piece in NewPieces(kind, had[kind.Key])) yield return piece;
                continue;
            }
            int more = kind.Sum(pile => pile.count) - had[kind.Key].Sum(pile => pile.count);
            if (more > 0) yield return kind.Key with { count = more };
        }

        static ItemUnitComponent KindOf(ItemUnitComponent pile) => pile with { count = 0 };
    }

    /// <summary>
    /// He has all of it again, and the most that he has had of anything since. What his bag cannot hold is his
    /// <see cref="ItemProxy.Luggage"/>.
    /// </summary>
    /// <param name="since">What he had in each frame in which that changed, the latest first.</param>
    public void PutBack(IEnumerable<Belongings> since)
    {
        IEnumerable<ItemUnitComponent> most = new Belongings().things, gained = [];
        foreach (var had in since.Append(this))
        {
            gained = [.. Surplus(most, had.things)];
            most = had.things.Concat(gained);
        }

        for (int place = 0; place < things.Length; place++)
            if (things[place] != ThingAt(place)) Put(place, ItemProxy.CreateItem(things[place]));
        foreach (var pile in gained)
        {
            var item = ItemProxy.CreateItem(pile);
            if (InventoryReceive.CanReceive(item)) Bag.PickItemInternal(item, reportObtained: false);
            else Bag.Luggage.Add(pile);
        }
    }

    /// <summary>
    /// A sword that has struck a blow is still the same, and one that was swapped for it is not. No piece loses more than one
    /// point in a frame, so one that is worn further, or less, is a different one.
    /// </summary>
    static IEnumerable<ItemUnitComponent> NewPieces(IEnumerable<ItemUnitComponent> now, IEnumerable<ItemUnitComponent> before)
    {
        var known = new Queue<int>(before.Select(piece => piece.count).OrderDescending());
        foreach (var piece in now.OrderByDescending(piece => piece.count))
        {
            while (known.TryPeek(out int better) && better > piece.count + 1) known.Dequeue();
            if (known.TryPeek(out int same) && same >= piece.count) known.Dequeue();
            else yield return piece;
        }
    }

    static ItemUnitComponent ThingAt(int place)
    {
        var item = place < ItemProxy.CAPACITY ? Bag.Items[place] : Player?[WornPlaces[place - ItemProxy.CAPACITY]];
        return item is { IsEmpty: false } ? ItemProxy.ToPile(item) : default;
    }

    static void Put(int place, ItemModel item)
    {
        if (place < ItemProxy.CAPACITY)
        {
            Bag.SetItem(place, item);
            return;
        }

        var worn = WornPlaces[place - ItemProxy.CAPACITY];
        Player?[worn] = item;
        World.Default!.GetSystem<EquipEventSystem>().Equipment(
            UnitManager.Instance.GetLocalPlayer(), item.ItemId, worn.ToItemTag());
    }
}
