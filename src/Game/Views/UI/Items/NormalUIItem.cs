using Engine.Animation;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>Makes a slot of a skin show an item, and keeps up with it: picture, count or wear, cooldown.</summary>
public class NormalUIItem : IDisposable
{
    const float POP_SCALE = 1.2f, POP_TIME = 0.05f, SHRINK_SCALE = 0.8f, SHRINK_TIME = 0.15f;

    readonly ItemProxy itemProxy = ItemProxy.Instance;
    readonly Image icon, pMaskImg;
    readonly Label amountText;

    public NormalUIItem(SceneObject slot)
    {
        ItemGameObject = slot;
        icon = slot.Find("Icon")!.Get<Image>()!;
        pMaskImg = slot.Find("Icon/pMask")!.Get<Image>()!;
        amountText = slot.Find("Text")!.Get<Label>()!;
        itemProxy.onItemCDTiemrUpdate += OnItemCDTiemrUpdate;
        Refresh();
    }

    public SceneObject ItemGameObject { get; }

    /// <summary>For a slot that also says what it holds.</summary>
    public Label? NameText { get; init; }

    /// <summary>Null shows an empty slot, as an empty model does.</summary>
    public ItemModel? Item
    {
        get;
        set
        {
            if (field != value && value is { IsEmpty: false }) Bounce(POP_SCALE, POP_TIME);
            field?.ValueChangeEvent -= OnValueChange;
            field = value;
            field?.ValueChangeEvent += OnValueChange;
            Refresh();
        }
    }

    /// <summary>Off while the item is seen somewhere else, in the player's hand.</summary>
    public bool ShowItem { get; set { field = value; Refresh(); } } = true;

    /// <summary>Off, the item is grey: a panel has no use for it.</summary>
    public bool Available
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Refresh();
        }
    } = true;

    public static string CountText(ItemModel item) => RunsDown(item) ? Percentage(item) : $"{item.ItemCount}";

    /// <summary>What is left of an item that wears out or holds charges, such as "92%".</summary>
    public static string Percentage(ItemModel item)
    {
        int most = item is ItemBoundMagicModel sealedMagic ? sealedMagic.GetChargeStackMax() : item.ItemData.StackMax;
        return $"{100L * item.ItemCount / Math.Max(1, most)}%";
    }

    public void Dispose()
    {
        Item = null;
        itemProxy.onItemCDTiemrUpdate -= OnItemCDTiemrUpdate;
    }

    static bool RunsDown(ItemModel item) =>
        item is ItemBoundMagicModel || item.ItemData.IsMagic || ItemProxy.IsDirectEquipItem(item);

    void Refresh()
    {
        icon.Object.Active = amountText.Object.Active = ShowItem && Item is { IsEmpty: false };
        NameText?.Text = Item is { IsEmpty: false } ? Item.GetDisplayName() : "";
        if (Item is not { IsEmpty: false } item) return;

        bool isSpent = item.ItemCount < 1;
        icon.SetSpriteWithAtlas(AtlasName.Item, item.GetUIIconName());
        icon.Grey = isSpent || !Available;
        amountText.Text = isSpent ? "" : CountText(item);
        UpdateProgress(item);
    }

    void UpdateProgress(ItemModel item) => pMaskImg.FillAmount = item.ItemData.CD > 0 ? item.CurCD / item.ItemData.CD : 0;

    void OnValueChange(object? model, ValueChangeEventArgs change)
    {
        Refresh();
        if (change is not { key: "itemCount", oldValue: int before, newValue: int now }) return;
        if (now > before) Bounce(POP_SCALE, POP_TIME);
        else Bounce(SHRINK_SCALE, SHRINK_TIME);
    }

    void OnItemCDTiemrUpdate(int itemId, float secondsLeft)
    {
        if (Item?.ItemId == itemId) UpdateProgress(Item);
    }

    void Bounce(float fromScale, float seconds)
    {
        Tweens.Kill(icon);
        Tween.To(fromScale, 1, seconds, scale => icon.Object.LocalScale = new(scale)).Unscaled().BoundTo(icon);
    }
}
