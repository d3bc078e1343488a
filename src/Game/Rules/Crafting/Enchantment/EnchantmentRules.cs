using static Thornveil.EnchantmentConst;

namespace Thornveil;

public enum EnchantmentRuleType { None, SealScroll, SealBook, RepairEquipment }

/// <summary>What two materials become, and what is left of each.</summary>
public readonly record struct EnchantmentMatchResult(
    EnchantmentRuleType RuleType, EnchantmentSlotData Product, EnchantmentSlotData FirstLeft, EnchantmentSlotData SecondLeft)
{
    public bool IsValid => RuleType != EnchantmentRuleType.None;
}

/// <summary>The pairs that an enchantment table knows. It does not matter which material lies in which slot.</summary>
public static class EnchantmentRuleRegistry
{
    public static EnchantmentMatchResult Match(EnchantmentSlotData first, EnchantmentSlotData second)
    {
        if (first.IsEmpty || second.IsEmpty) return default;
        if (Seal(first, second) is { IsValid: true } inOrder) return inOrder;
        if (Seal(second, first) is { IsValid: true } turned)
            return turned with { FirstLeft = turned.SecondLeft, SecondLeft = turned.FirstLeft };
        return Repair(first, second);
    }

    /// <summary>A scroll takes a magic with any charges, a book only a full one. Both come out fully charged.</summary>
    static EnchantmentMatchResult Seal(EnchantmentSlotData blank, EnchantmentSlotData magic)
    {
        var spell = Item(magic.itemId);
        if (!spell.IsMagic || blank.boundMagicId != 0) return default;

        var product = new EnchantmentSlotData(blank.itemId, spell.StackMax, spell.Id);
        int bookNeeds = (int)MathF.Ceiling(spell.StackMax * MagicBookNeedPercent);
        return blank.itemId switch
        {
            EmptyScrollItemId => new(EnchantmentRuleType.SealScroll, product, Less(blank, 1), default),
            EmptyBookItemId when magic.itemCount >= bookNeeds =>
                new(EnchantmentRuleType.SealBook, product, Less(blank, 1), Less(magic, bookNeeds)),
            _ => default,
        };
    }

    static EnchantmentMatchResult Repair(EnchantmentSlotData first, EnchantmentSlotData second)
    {
        // Of two that do not wear out, the second would only be lost.
        var item = Item(first.itemId);
        if (first.itemId != second.itemId || !item.Wears) return default;

        int sum = first.itemCount + second.itemCount;
        int overflow = Math.Max(0, sum - item.StackMax);
        int repaired = sum - overflow + (int)MathF.Ceiling(overflow * EquipDurabilityOverflowRatio);
        return new(EnchantmentRuleType.RepairEquipment, first with { itemCount = repaired }, default, default);
    }

    static EnchantmentSlotData Less(EnchantmentSlotData slot, int count) =>
        slot.itemCount > count ? slot with { itemCount = slot.itemCount - count } : default;

    static ItemData Item(int itemId) => ConfigManager.Instance.GetItemDataByItemId(itemId);
}
