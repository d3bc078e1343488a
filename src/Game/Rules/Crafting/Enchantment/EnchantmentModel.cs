using static Thornveil.EnchantmentConst;

namespace Thornveil;

/// <summary>
/// An enchantment table: two materials that make a known pair become a product after ten seconds of work. It has no clock of
/// its own, and works only while somebody has it open and ticks it.
/// </summary>
public sealed class EnchantmentModel(TileEnchantmentExtraData data)
{
    public TileEnchantmentExtraData Data => data;

    /// <summary>A product that waits holds the table up.</summary>
    public bool IsProducing => data.Output.IsEmpty && ActiveMatch.IsValid;

    public float Progress => IsProducing ? data.Progress : 0;

    EnchantmentMatchResult ActiveMatch => EnchantmentRuleRegistry.Match(data.Input0, data.Input1);

    public EnchantmentSlotData GetSlot(int index) => data.slots.ElementAtOrDefault(index);

    public bool HasSpaceIn(int index) => index is >= 0 and < InputSlotCount && GetSlot(index).IsEmpty && data.Output.IsEmpty;

    /// <summary>The work begins anew.</summary>
    public void SetSlot(int index, EnchantmentSlotData slot)
    {
        data.slots[index] = slot;
        data.receivedTime = 0;
    }

    /// <summary>True when the product was made. Time beyond that is dropped.</summary>
    public bool Tick(float seconds)
    {
        if (!IsProducing) return false;
        data.receivedTime += seconds;
        if (data.receivedTime < EnchantDuration) return false;

        var match = ActiveMatch;
        SetSlot(0, match.FirstLeft);
        SetSlot(1, match.SecondLeft);
        SetSlot(OutputSlotIndex, match.Product);
        return true;
    }
}
