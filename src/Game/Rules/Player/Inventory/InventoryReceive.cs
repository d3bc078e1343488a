using Engine.Time;

namespace Thornveil;

/// <summary>All or nothing: crafting, rewards and chests grant items through this, so that none is ever thrown out.</summary>
public static class InventoryReceive
{
    public const string FullTip = "背包已满";
    public const float FullTipInterval = 1.2f;

    /// <summary>In a list, one without an id or a count is skipped.</summary>
    public readonly record struct ItemSpec(int ItemId, int Count, int BoundMagicId = 0)
    {
        public bool IsValid => ItemId > 0 && Count > 0;

        public static ItemSpec From(ItemModel? model) =>
            model is { IsEmpty: false }
                ? new(model.ItemId, model.ItemCount, (model as ItemBoundMagicModel)?.BoundMagicId ?? 0)
                : default;

        public static ItemSpec ForReward(int itemId, int count) => new(itemId, ResolveRewardItemCount(itemId, count));

        public ItemModel ToModel() => ItemProxy.CreateItem(new ItemUnitComponent(ItemId, Count, boundMagicId: BoundMagicId));
    }

    public static bool CanReceive(int itemId, int count) => CanReceive(new ItemSpec(itemId, count));

    public static bool CanReceive(ItemSpec spec) => spec.IsValid && CanReceive([spec]);

    public static bool CanReceive(ItemModel? model) => model is not null && PlanAfter([])?.Add(model) == true;

    public static bool CanReceive(IReadOnlyList<ItemSpec> specs) => specs.Count == 0 || CanReceiveAfterConsume([], specs);

    /// <summary>Space freed by the consumed items counts.</summary>
    public static bool CanReceiveAfterConsume(IReadOnlyList<ItemSpec> consume, IReadOnlyList<ItemSpec> receive) =>
        PlanAfter(consume) is { } plan && Fits(plan, receive);

    public static bool TryReceive(int itemId, int count, bool showTip = true) => TryReceive(new ItemSpec(itemId, count), showTip);

    public static bool TryReceive(ItemSpec spec, bool showTip = true) =>
        spec.IsValid ? TryReceive([spec], showTip) : Refuse(showTip);

    public static bool TryReceive(IReadOnlyList<ItemSpec> specs, bool showTip = true) =>
        TryReceiveAfterConsume([], specs, showTip);

    public static bool TryReceive(ItemModel model, bool showTip = true)
    {
        if (!CanReceive(model)) return Refuse(showTip);
        ItemProxy.Instance.PickItem(model);
        return true;
    }

    public static bool TryReceiveRewards(IEnumerable<ItemAmount> rewards) =>
        TryReceive([.. rewards.Select(reward => ItemSpec.ForReward(reward.ItemId, reward.Count))]);

    /// <summary>Lacking the items to consume is no reason for the tip; lacking space is.</summary>
    public static bool TryReceiveAfterConsume(
        IReadOnlyList<ItemSpec> consume, IReadOnlyList<ItemSpec> receive, bool showTip = true)
    {
        if (PlanAfter(consume) is not { } plan) return false;
        if (!Fits(plan, receive)) return Refuse(showTip);
        foreach (var spec in Valid(consume)) ItemProxy.Instance.CostItem(spec.ItemId, spec.Count);
        foreach (var spec in Valid(receive)) ItemProxy.Instance.PickItem(spec.ToModel());
        return true;
    }

    public static void NotifyFull()
    {
        if (ItemProxy.IfPresent is not { } bag || Clock.UnscaledElapsed - bag.LastFullTipTime < FullTipInterval) return;
        bag.LastFullTipTime = Clock.UnscaledElapsed;
        TipsManager.GetInstance().AddTips(FullTip, true);
    }

    /// <summary>A reward of one piece of gear or one magic is a whole one: all its durability, all its charges.</summary>
    public static int ResolveRewardItemCount(int itemId, int count) =>
        count == 1 && ConfigSafe.TryGetValidItem(itemId, out var item) && (item.IsEquipment || item.IsMagic)
            ? Math.Max(1, item.StackMax)
            : count;

    public static int GetBoundChargeMax(int boundMagicId, int templateItemId) =>
        Math.Max(1, new ItemBoundMagicModel(templateItemId, 1, boundMagicId).GetChargeStackMax());

    /// <summary>Null when there is no bag, or the items are not in it.</summary>
    static BagPlan? PlanAfter(IReadOnlyList<ItemSpec> consume)
    {
        if (ItemProxy.IfPresent is not { } bag) return null;
        var plan = new BagPlan(bag);
        foreach (var spec in Valid(consume))
            if (!plan.Consume(spec.ItemId, spec.Count)) return null;
        foreach (var (item, until) in bag.Claimed.Values)
            if (Clock.Elapsed < until) plan.Add(item);
        return plan;
    }

    static bool Fits(BagPlan plan, IReadOnlyList<ItemSpec> receive)
    {
        foreach (var spec in Valid(receive))
            if (!plan.Add(spec.ToModel())) return false;
        return true;
    }

    static IEnumerable<ItemSpec> Valid(IReadOnlyList<ItemSpec> specs) => specs.Where(spec => spec.IsValid);

    static bool Refuse(bool showTip)
    {
        if (showTip) NotifyFull();
        return false;
    }
}
