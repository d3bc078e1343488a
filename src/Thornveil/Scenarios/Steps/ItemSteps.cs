using Engine.Entities;
using ThornveilPlayerComponent;
using ThornveilPlayerSystem;

namespace Thornveil.Scenarios;

static class ItemWords
{
    /// <summary>The first slot of the bag with the item of that id.</summary>
    public static int Slot(this Words words)
    {
        int itemId = words.Int();
        int slot = ItemProxy.Instance.FindSlot(item => item.ItemId == itemId);
        return slot == ItemProxy.NoSlot ? throw new StepFailure($"there is no {itemId} in the bag") : slot;
    }
}

sealed class GiveStep() : Step("give ITEM [COUNT]", "put items into the bag; one piece of gear or one magic comes whole")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        int itemId = words.Int(), count = words.AreUsedUp ? 1 : words.Int();
        if (!ConfigSafe.TryGetValidItem(itemId, out _)) throw new StepFailure($"there is no item {itemId}");
        ItemProxy.Instance.PickItem(itemId, InventoryReceive.ResolveRewardItemCount(itemId, count));
    }
}

sealed class EmptyBagStep() : Step("empty bag", "destroy everything in the bag")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        for (int slot = 0; slot < ItemProxy.CAPACITY; slot++) ItemProxy.Instance.RemoveItem(slot);
    }
}

sealed class ThrowItemStep() : Step("throw ITEM", "throw the first stack of this item out of the bag")
{
    public override void Play(Words words, ScenarioPlayer player) => ItemProxy.Instance.ThrowItem(words.Slot());
}

sealed class SelectItemStep() : Step("select item ITEM", "select the first slot with this item; gear is put on")
{
    public override void Play(Words words, ScenarioPlayer player) => ItemProxy.Instance.ActivateInventoryItem(words.Slot());
}

sealed class ItemReadings : IReadings
{
    static ItemProxy Bag => ItemProxy.Instance;

    public IEnumerable<Reading> All =>
    [
        new("bag.count ITEM", "how many the bag holds; of gear, the durability", words => Bag.GetItemCount(words.Int())),
        new("bag.item SLOT", "the item id in a slot from 0 to 34, or 0", words => Bag.GetItem(words.Int())?.ItemId),
        new("bag.free", "how many slots are empty", _ => Bag.Items.Count(item => item.IsEmpty)),
        new("bag.selected", "the item id on the item stick, or 0", _ => Bag.ItemSelectItem?.ItemId ?? 0),
        new("worn PLACE", "the item id worn as weapon, hat, cloth, shoes or accessory, or 0", words => Worn(words)?.ItemId ?? 0),
        new("durability PLACE", "what is left of that piece", words => Worn(words)?.ItemCount ?? 0),
    ];

    static ItemModel? Worn(Words words)
    {
        var place = words.Choice<EquipmentIndex>();
        return World.Default!.GetSystem<PlayerDataSystem>().PlayerModel?[place];
    }
}
