using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>The small things that every panel does with an item.</summary>
public static class ItemDisplay
{
    /// <summary>What opens beside a slot leaves this much free at the upper edge, for health and mana.</summary>
    const float VitalsHeight = 60;

    public static void SetItemIcon(this Image image, string icon) =>
        image.SetSpriteWithAtlas(AtlasName.Item, icon == "" ? "Empty" : icon);

    /// <summary>Fills a node that has an "IconImage" and a "CountText".</summary>
    public static void ShowItem(this SceneObject slot, ItemModel? item)
    {
        var icon = slot.Find("IconImage")!;
        var count = slot.Find("CountText")!;
        icon.Active = count.Active = item is { IsEmpty: false };
        if (item is not { IsEmpty: false }) return;
        icon.Get<Image>()!.SetItemIcon(item.GetUIIconName());
        count.Get<Label>()!.Text = NormalUIItem.CountText(item);
    }

    /// <summary>One row for each; the first child is the template.</summary>
    public static void ShowFacts(this SceneObject list, IReadOnlyList<ItemFact> facts)
    {
        list.Active = facts.Count > 0;
        while (list.Children.Count < facts.Count) list.Children[0].Instantiate(list);
        foreach (var (index, row) in list.Children.Index())
        {
            row.Active = index < facts.Count;
            if (!row.Active) continue;
            row.Find("Label")!.Get<Label>()!.Text = facts[index].Label;
            row.Find("Value")!.Get<Label>()!.Text = facts[index].Value;
        }
    }

    /// <summary>Shows one of its children for each step of heat.</summary>
    public static void ShowFlames(this SceneObject row, int temperature)
    {
        for (int index = 0; index < row.Children.Count; index++) row.Children[index].Active = index < temperature;
    }

    public static ItemSourceInfo SourceOf(int itemId) => XmlFacade.Instance.Get<ItemSourceInfoProvider>().Get(itemId);

    /// <summary>Says where it can be had, if that is known.</summary>
    public static void TellSource(int itemId, bool overBlur)
    {
        if (SourceOf(itemId) is { Id: > 0 } source && ConfigSafe.TryGetValidItem(itemId, out var item))
            TipsManager.GetInstance().AddTips(item.NameKey + source.Arg, overBlur);
    }

    /// <summary>Puts the "arrow" and the "Box" of a skin beside a slot, on the side of the screen's middle.</summary>
    public static void PlaceBoxBeside(SceneObject skin, SceneObject target, Vector2 gap)
    {
        Layout.Update(skin);
        var slot = target.Box().BoundsIn(skin);
        var arrow = skin.Find("arrow")!.Box();
        var box = skin.Find("Box")!.Box();
        float side = slot.Center.X < 0 ? 1 : -1;
        var point = slot.Center + side * (new Vector2(slot.Width / 2, 0) + gap);
        arrow.AnchoredPosition = point + new Vector2(side * arrow.Size.X, 0);

        float maxY = (skin.Box().Size.Y - box.Size.Y) / 2;
        float boxY = Math.Max(-maxY, Math.Min(maxY - VitalsHeight, point.Y));
        box.AnchoredPosition = new(point.X + side * (arrow.Size.X + box.Size.X / 2), boxY);
    }
}
