using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <param name="Gap">Between the slot's edge and the arrow.</param>
public sealed record ItemInfoArgs(SceneObject Slot, PanelItemInfo.CustomDisplay Display, Vector2 Gap = default)
    : ViewArgs(nameof(PanelItemInfo))
{
    public ItemInfoArgs(SceneObject slot, ItemModel item, Vector2 gap = default)
        : this(slot, PanelItemInfo.CustomDisplay.Of(item), gap) =>
        (Item, Facts) = (item.ItemData, ItemFacts.Of(item));

    /// <summary>Null when it describes something else, such as a buff.</summary>
    public ItemData? Item { get; }

    public IReadOnlyList<ItemFact> Facts { get; } = [];
}

/// <summary>Describes, beside a slot, what lies in it.</summary>
public sealed class PanelItemInfo : ViewBase<ItemInfoArgs>
{
    public sealed record CustomDisplay(string Name, string TagLabel, string IconName, string Description)
    {
        public static CustomDisplay Of(ItemModel item) =>
            new(item.GetDisplayName(), item.TagData.Name, item.GetUIIconName(), item.GetDisplayDesc());
    }

    const string Indent = "　";

    protected override void OnInitDone()
    {
        Find<Label>("Box/Layout/FoodT").Text = $"{Indent}可食用";
        Find<Label>("Box/Layout/FuelT").Text = $"{Indent}可作为燃料";
    }

    protected override void OnAppearStart()
    {
        var (name, tag, icon, description) = Args.Display;
        Find<Label>("Box/NameT").Text = name;
        Find<Label>("Box/NameT/tagT").Text = tag == "" ? "" : $"({tag})";
        Find<Image>("Box/NameT/itemIcon").SetItemIcon(icon);
        Find<Label>("Box/Layout/DescT").Text = description == "" ? "" : Indent + description;
        Find("Box/Layout/Facts").ShowFacts(Args.Facts);
        Find("Box/Layout/FoodT").Active = Args.Item?.Tag == ItemData.ItemTagType.Food;

        var fuel = FuelInfoProvider.Instance.Get(Args.Item?.Id ?? 0);
        Find("Box/Layout/FuelT").Active = fuel.Id != 0;
        Find("Box/Layout/FuelT").Children[0].ShowFlames(fuel.Temperature);
    }

    // The box has its height only once it is shown, and the slot may be sliding.
    protected override void OnLateUpdate()
    {
        if (skinActive && Args.Slot.Alive()) ItemDisplay.PlaceBoxBeside(skin, Args.Slot, Args.Gap);
    }
}
