using Engine.Interface;
using Engine.Scene;
using Vesk.Utils.Components;

namespace Thornveil;

/// <summary>All that there is to find, by category, the finds first. This file: tabs, entries and details.</summary>
public sealed partial class PanelEncyclopedia : ViewBase
{
    const int MaxVisibleItemCount = 9;
    const float CategoryCellSizeY = 50;
    const string Details = "ScorllRect/Viewport/Content";

    readonly Dictionary<SceneObject, CollectionCategory> tabs = [];

    ThingList itemList = null!;
    List<CollectionDefinition> currentItems = [];
    CollectionCategory currentCategory;
    CollectionDefinition? current;

    static CollectionService Service => CollectionService.Instance;

    protected override void OnInitDone()
    {
        itemList = new(skin, MaxVisibleItemCount, index => RowOf(currentItems[index]));
        itemList.Selected += index =>
        {
            current = currentItems[index];
            RefreshDetail();
        };
        InitTabs();
        InitRewards();
    }

    protected override void OnAppearStart()
    {
        Service.RecheckInventory(showSummary: true);
        Listen(Service, nameof(Service.Changed), OnChanged);
        ShowCategory(CollectionCategory.Tile);
        RebuildRewards();
    }

    protected override void OnCLK(SceneObject target)
    {
        if (target.Name == "[CLK]Cls") HideSelf();
        else if (target.Name == "[CLK]GetReward") ClaimSelectedReward();
        else if (tabs.TryGetValue(target, out var category) && category != currentCategory) ShowCategory(category);
    }

    static ThingList.Row RowOf(CollectionDefinition entry) =>
        !Service.IsUnlocked(entry.Id) && entry.LockedIcon != ""
            ? new(entry.Id, entry.DisplayName, entry.IconAtlas, entry.LockedIcon, IsAvailable: true)
            : new(entry.Id, entry.DisplayName, entry.IconAtlas, entry.Sprite, Service.IsUnlocked(entry.Id));

    static string SourceHintOf(CollectionDefinition entry)
    {
        if (!entry.ShowSource) return "";
        if (Service.IsUnlocked(entry.Id)) return "已解锁收集";
        if (entry.IsCreature) return CollectionDefinition.CreatureHint;
        return entry.ItemIds.Select(id => ItemDisplay.SourceOf(id).Arg).FirstOrDefault(hint => hint != "", "");
    }

    void InitTabs()
    {
        var template = Find("ScrollViewRight/Viewport/Content").Children[0];
        foreach (var category in Enum.GetValues<CollectionCategory>())
        {
            var tab = template.Instantiate(template.Parent);
            tab.Name = $"[CLK]tag{(int)category}";
            tab.Box().SetAnchoredPosY(-tabs.Count * CategoryCellSizeY);
            tab.Add<TouchArea>();
            EventTriggerListener.Get(tab).onClick = OnCLK;
            tabs[tab] = category;
        }
        template.Active = false;
    }

    void OnChanged()
    {
        ShowCategory(currentCategory, keep: current);
        RefreshRewards();
    }

    void ShowCategory(CollectionCategory category, CollectionDefinition? keep = null)
    {
        currentCategory = category;
        currentItems = [.. Service.GetCategoryItems(category).OrderByDescending(entry => Service.IsUnlocked(entry.Id))];
        current = null;
        itemList.Rebuild(currentItems.Count);
        if (keep is not null) itemList.JumpTo(currentItems.IndexOf(keep));
        RefreshDetail();
        RefreshTabs();
    }

    void RefreshTabs()
    {
        foreach (var (tab, category) in tabs)
        {
            string counts = $"{Service.GetCategoryUnlockedCount(category)}/{Service.GetCategoryItems(category).Count()}";
            tab.Find("NameText")!.Get<Label>()!.Text = $"{CollectionDefinition.GetCategoryName(category)} {counts}";
            ThingList.Mark(tab, category == currentCategory);
        }
    }

    void RefreshDetail()
    {
        Find<Label>($"{Details}/ItemImage/ItemName").Text = current?.DisplayName ?? "暂无图鉴";
        Find<Label>($"{Details}/ItemDesc").Text = current?.DisplayDesc ?? "";
        Find<Label>($"{Details}/Materias/Desc").Text = current is null ? "" : SourceHintOf(current);
        var icon = Find<Image>($"{Details}/ItemImage");
        icon.Enabled = current is not null;
        if (current is not null) RowOf(current).ShowIcon(icon);
    }
}
