using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <param name="Gap">Between the slot's edge and the arrow.</param>
public sealed record ItemInfoArgs(SceneObject Slot, ItemModel Item, Vector2 Gap = default) : ViewArgs(nameof(PanelItemInfo));

/// <summary>Tells beside a slot what lies in it.</summary>
public sealed class PanelItemInfo : ViewBase<ItemInfoArgs>
{
    const string Indent = "　";

    protected override void OnInitDone()
    {
        Find<Label>("Box/Layout/FoodT").Text = $"{Indent}可食用";
        Find("Box/Layout/FuelT").Active = false;
    }

    protected override void OnAppearStart()
    {
        var item = Args.Item;
        Find<Label>("Box/NameT").Text = item.GetDisplayName();
        Find<Label>("Box/NameT/tagT").Text = $"({item.TagData.Name})";
        Find<Image>("Box/NameT/itemIcon").SetSpriteWithAtlas(ResourcePaths.ItemAtlas, item.GetUIIconName());
        Find<Label>("Box/Layout/DescT").Text = Indent + item.GetDisplayDesc();
        Find("Box/Layout/FoodT").Active = item.ItemData.Tag == ItemData.ItemTagType.Food;
    }

    // The box has its height only once it is shown, and the slot may be sliding.
    protected override void OnLateUpdate()
    {
        if (skinActive && Args.Slot.Alive()) UpdateBoxPosition(Args.Slot.Rect().BoundsIn(skin));
    }

    /// <summary>It opens towards the middle of the screen.</summary>
    void UpdateBoxPosition(Rect slot)
    {
        Layout.Update(skin);
        var arrow = Find("arrow").Rect();
        var box = Find("Box").Rect();
        float side = slot.Center.X < 0 ? 1 : -1, mostY = (skin.Rect().Size.Y - box.Size.Y) / 2;
        var point = slot.Center + side * (new Vector2(slot.Width / 2, 0) + Args.Gap);
        arrow.AnchoredPosition = point + new Vector2(side * arrow.Size.X, 0);
        box.AnchoredPosition = new(point.X + side * (arrow.Size.X + box.Size.X / 2), Math.Max(-mostY, Math.Min(mostY, point.Y)));
    }
}
