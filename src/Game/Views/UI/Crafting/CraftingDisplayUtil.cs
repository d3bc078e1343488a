using Engine.Interface;
using Engine.Scene;
using Vesk.Utils.Components;

namespace Thornveil;

/// <summary>How the recipe panels show a product and what it takes.</summary>
public static class CraftingDisplayUtil
{
    const string MaterialButton = "[CLK]Mat";
    const float OutputCountVerticalOffsetRatio = 0.25f;

    static readonly Color ShortColor = Color.FromBytes(177, 26, 26), EnoughColor = Color.FromBytes(61, 183, 44);

    /// <summary>So bright a green is hard to read on paper without a rim.</summary>
    static readonly TextOutline EnoughRim = new(1.8f, Color.Parse("#143A11"));

    /// <summary>Fills the cells of the grid with picture, name, and how many the bag holds of how many are needed.</summary>
    public static void ShowMaterials(SceneObject grid, IReadOnlyList<ItemAmount> materials)
    {
        foreach (var (index, cell) in grid.Children.Index())
        {
            var material = materials.ElementAtOrDefault(index);
            cell.Active = !material.Item.IsEmpty;
            if (!cell.Active) continue;

            int held = ItemProxy.Instance.GetItemCount(material.ItemId);
            cell.Find("MatImage")!.Get<Image>()!.SetItemIcon(material.Item.Icon);
            cell.Find("MatName")!.Get<Label>()!.Text = material.Item.NameKey;
            var count = cell.Find("MatNum")!.Get<Label>()!;
            count.Text = $"{held}/{material.Count}";
            bool isShort = held < material.Count;
            count.Color = isShort ? ShortColor : EnoughColor;
            count.Outline = isShort ? null : EnoughRim;
        }
    }

    /// <summary>The item of the material whose cell was clicked; null for a click on anything else.</summary>
    public static int? ClickedMaterial(SceneObject target, IReadOnlyList<ItemAmount>? materials) =>
        target.Name.StartsWith(MaterialButton, StringComparison.Ordinal) && target.SiblingIndex < materials?.Count
            ? materials[target.SiblingIndex].ItemId
            : null;

    /// <summary>The count of gear is its durability, so there it says one.</summary>
    public static void SetItemNameWithOutputCount(Label name, ItemAmount product)
    {
        name.Text = product.Item.NameKey;
        var count = name.Object.Parent!.Find("ItemNameCount")?.Get<Label>() ?? AddCountText(name);
        count.Text = $"X{(product.Item.IsEquipment ? 1 : product.Count)}";
        count.Box.AnchoredPosition =
            name.Box.AnchoredPosition + new Vector2(name.PreferredWidth + 2, name.FontSize * OutputCountVerticalOffsetRatio);
    }

    public static void SetAvailable(SceneObject button, bool isAvailable) => GraphicGray.Gray(button, !isAvailable);

    static Label AddCountText(Label name)
    {
        var node = name.Object.Instantiate(name.Object.Parent);
        node.Name = "ItemNameCount";
        var count = node.Get<Label>()!;
        count.Color = EnoughColor;
        count.Outline = EnoughRim;
        return count;
    }
}

public static class CraftMakeButtonUtil
{
    public const float HoldRepeatInterval = 0.4f;

    /// <summary>A short press makes one as it ends; a long one makes one at every interval, and none as it ends.</summary>
    /// <param name="hurry">The share by which each interval is shorter than the one before.</param>
    public static void BindHoldRepeat(SceneObject button, Action make, float hurry = 0)
    {
        bool hasRepeated = false;
        var listener = EventTriggerListener.Get(button);
        listener.longPressInterval = HoldRepeatInterval;
        listener.longPressIntervalAcc = hurry;
        listener.onDown = _ => hasRepeated = false;
        listener.onLongPress = (_, isHeld) =>
        {
            hasRepeated |= isHeld;
            if (isHeld) make();
        };
        listener.onClick = _ =>
        {
            if (!hasRepeated) make();
        };
    }
}
