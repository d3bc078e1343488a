namespace Thornveil;

/// <summary>An enchantment table: two inputs, one output, and the seconds of work done so far.</summary>
public sealed class TileEnchantmentExtraData : TileExtraDataBase
{
    public EnchantmentSlotData[] slots = new EnchantmentSlotData[EnchantmentConst.TotalSlotCount];
    public float receivedTime;

    public TileEnchantmentExtraData(byte[]? bytes = null)
    {
        var package = new BytePackage(bytes);
        for (int k = 0; k < slots.Length; k++) slots[k] = EnchantmentSlotData.Read(package);
        receivedTime = package.ReadFloat();
    }

    public EnchantmentSlotData Input0 => slots[0];
    public EnchantmentSlotData Input1 => slots[1];
    public EnchantmentSlotData Output => slots[EnchantmentConst.OutputSlotIndex];

    public float Progress => Math.Clamp(receivedTime / EnchantmentConst.EnchantDuration, 0, 1);

    public override (int itemId, int itemCount)[] GetItemIdAndItemCountArray() =>
        [.. slots.Where(slot => !slot.IsEmpty).Select(slot => (slot.itemId, slot.itemCount))];

    public override IEnumerable<ItemUnitComponent> Piles() => slots.Where(slot => !slot.IsEmpty).Select(slot => slot.ToPile());

    protected override void Write(BytePackage package)
    {
        foreach (var slot in slots) slot.Write(package);
        package.WriteFloat(receivedTime);
    }
}

public record struct EnchantmentSlotData(int itemId, int itemCount, int boundMagicId = 0)
{
    public readonly bool IsEmpty => itemId == 0 || itemCount < 1;

    /// <summary>A loose magic is stored with itself as its bound magic; only in a scroll or book is that a sealed one.</summary>
    public readonly ItemUnitComponent ToPile() =>
        new(itemId, itemCount, boundMagicId: BoundMagicItemUtil.IsBoundMagicTemplate(itemId) ? boundMagicId : 0);

    public readonly ItemModel ToItemModel() => IsEmpty ? ItemProxy.CreateEmptyItem() : ItemProxy.CreateItem(ToPile());

    public static EnchantmentSlotData Read(BytePackage package) => new(package.ReadInt(), package.ReadInt(), package.ReadInt());

    public readonly void Write(BytePackage package)
    {
        package.WriteInt(itemId);
        package.WriteInt(itemCount);
        package.WriteInt(boundMagicId);
    }
}
