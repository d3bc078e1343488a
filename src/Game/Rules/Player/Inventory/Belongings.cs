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

    /// <summary>
    /// What there is more of now. What takes a slot of its own counts by the piece, however worn, and all else by its sum.
    /// </summary>
    public static IEnumerable<ItemUnitComponent> Surplus(
        IEnumerable<ItemUnitComponent> now, IEnumerable<ItemUnitComponent> before)
    {
        var had = before.ToLookup(KindOf);
        foreach (var kind in now.Where(pile => pile.itemId != 0).GroupBy(KindOf))
        {
            if (BagPlan.TakesSlotOfItsOwn(ItemProxy.CreateItem(kind.First())))
            {
                int pieces = had[kind.Key].Count();
                foreach (var piece in kind.OrderByDescending(pile => pile.count).SkipLast(pieces)) yield return piece;
                continue;
            }
            int more = kind.Sum(pile => pile.count) - had[kind.Key].Sum(pile => pile.count);
            if (more > 0) yield return kind.Key with { count = more };
        }

        static ItemUnitComponent KindOf(ItemUnitComponent pile) => pile with { count = 0 };
    }

    /// <summary>He has all of it again, and of what he has gained since as much as still finds room.</summary>
    public void PutBack()
    {
        var gained = Surplus(new Belongings().things, things).ToList();
        for (int place = 0; place < things.Length; place++)
            if (things[place] != ThingAt(place)) Put(place, ItemProxy.CreateItem(things[place]));
        foreach (var pile in gained) PickWhatFits(pile);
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

    static void PickWhatFits(ItemUnitComponent pile)
    {
        var plan = new BagPlan(Bag);
        plan.Add(ItemProxy.CreateItem(pile));
        int count = plan.Shares.Sum(share => share.Count);
        if (plan.Shares.Count > 0) Bag.PickItemInternal(ItemProxy.CreateItem(pile with { count = count }), reportObtained: false);
    }
}
