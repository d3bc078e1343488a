using static Thornveil.InventoryReceive;

namespace Thornveil;

/// <summary>Turns materials from the bag into a product or into a magic's charges: all of them, or none.</summary>
public static class Crafting
{
    /// <summary>An item that is listed twice is needed twice. An empty list cannot be paid.</summary>
    public static bool CanPay(IReadOnlyList<ItemAmount> inputs) =>
        inputs.Count is > 0 and <= Recipe.MaxInputs && CanReceiveAfterConsume(Specs(inputs), []);

    /// <summary>A product for which the bag has no space is not made, and the player is told.</summary>
    public static bool TryMake(Recipe recipe)
    {
        if (!CanPay(recipe.Inputs) || !TryReceiveAfterConsume(Specs(recipe.Inputs), Specs([recipe.Output]))) return false;
        AchievementService.Instance.Report(AchievementConditionType.CraftItem, recipe.Output.ItemId, recipe.Output.Count);
        return true;
    }

    public static bool TryRecharge(ItemMagicModel learned)
    {
        var price = learned.MagicData.RechargeInput;
        if (!CanPay(price) || !TryReceiveAfterConsume(Specs(price), [])) return false;
        MagicProxy.Instance.RechargeMagic(learned.Kind);
        return true;
    }

    /// <summary>All charges of a learned magic go into its used-up item, or else into the bag as a new one.</summary>
    public static bool TryExtract(ItemMagicModel learned)
    {
        if (learned.ItemCount < 1) return false;
        if (!ItemProxy.Instance.TryRefill(learned) && !ItemProxy.Instance.TryPlaceItemInEmptySlot(learned.GetCopy()))
        {
            NotifyFull();
            return false;
        }
        learned.ItemCount = 0;
        return true;
    }

    static ItemSpec[] Specs(IReadOnlyList<ItemAmount> amounts) =>
        [.. amounts.Select(amount => new ItemSpec(amount.ItemId, amount.Count))];
}
