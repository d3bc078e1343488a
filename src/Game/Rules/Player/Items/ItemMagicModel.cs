namespace Thornveil;

/// <summary>
/// A magic, learned or carried. Its item id is that of its level, its count the charges; at 0 it stays what it is.
/// </summary>
public class ItemMagicModel(int itemId, int itemCount) : ItemModel(itemId, itemCount)
{
    public override int ItemCount
    {
        set => Set(ref itemCount, Math.Max(0, value), "itemCount");
    }

    public MagicData MagicData => ConfigManager.Instance.GetMagicDataByMagicId(ItemId);
    public int Kind => MagicData.Kind;
    public uint RechargeTime => MagicProxy.GetMagicRechargeTime(Kind);
    public ArmAction ArmAction => ArmAction.shoot_pointTo;

    public override ItemModel GetCopy() => MagicProxy.CreateItemMagicModel(ItemId, ItemCount);
}

public sealed class ItemMagicFlameModel(int itemId, int itemCount) : ItemMagicModel(itemId, itemCount);
