namespace Thornveil;

/// <summary>What an enchantment table works with. Its materials lie in the first slots, the product in the last.</summary>
public static class EnchantmentConst
{
    /// <summary>The two blanks that a magic can be sealed in.</summary>
    public const int EmptyBookItemId = 40000093, EmptyScrollItemId = 40000094;

    public const int InputSlotCount = 2, OutputSlotIndex = 2, TotalSlotCount = 3;

    /// <summary>Seconds of work for a product.</summary>
    public const float EnchantDuration = 10;

    /// <summary>The share of its charges that a magic needs to go into a book.</summary>
    public const float MagicBookNeedPercent = 1;

    /// <summary>A repair keeps this share of whatever durability exceeds that of a new piece.</summary>
    public const float EquipDurabilityOverflowRatio = 0.5f;
}
