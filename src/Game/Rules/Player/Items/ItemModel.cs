namespace Thornveil;

/// <summary>
/// Items in somebody's hands. The count is the size of a stack, the durability of gear or the charges of a magic. A
/// model has one owner; whoever passes it on passes a <see cref="GetCopy"/>.
/// </summary>
public class ItemModel(int itemId, int itemCount) : Model
{
    const string NoIcon = "Empty";

    int itemId = itemId;
    protected int itemCount = itemCount;

    public int ItemId { get => itemId; set => Set(ref itemId, value, "itemId"); }

    /// <summary>A model whose count runs out empties itself.</summary>
    public virtual int ItemCount
    {
        get => itemCount;
        set
        {
            if (Set(ref itemCount, value, "itemCount") && itemCount < 1) ItemId = 0;
        }
    }

    public bool IsEmpty => itemId == 0;
    public ItemData ItemData => ConfigManager.Instance.GetItemDataByItemId(itemId);
    public TagData TagData => ConfigManager.Instance.GetTagDataByTagId(ItemData.Tag);
    public float CurCD => IsEmpty ? 0 : ItemProxy.Instance.GetCurCD(itemId);

    public virtual bool CanStackInInventory => ItemData.CanStack;

    /// <summary>Whether a held stick uses it again and again. No item does so: each use takes a release.</summary>
    public virtual bool RepeateUse => false;

    public virtual string GetUIIconName() => ItemData.IsEmpty ? NoIcon : ItemData.Icon;

    public virtual string GetDisplayName() => ItemData.NameKey;

    public virtual string GetDisplayDesc() => ItemData.Desc;

    public void OnUse() => ItemCount--;

    public virtual ItemModel GetCopy() => ItemProxy.CreateItem(itemId, itemCount);

    public override string ToString() => IsEmpty ? "nothing" : $"{itemCount} × {itemId}";
}
