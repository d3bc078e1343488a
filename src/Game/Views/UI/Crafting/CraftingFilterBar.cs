using Engine.Interface;
using Engine.Scene;
using Vesk.Utils.Components;

namespace Thornveil;

/// <summary>
/// A column of options under a switch for "only what can be made now". No panel has one: the crafting panel uses
/// <see cref="CraftingTagGrid"/>.
/// </summary>
public sealed class CraftingFilterBar : Behaviour
{
    public readonly record struct Option(int Id, string Name);

    const float OptionsTop = -52, OptionPitch = 48;

    static readonly Vector2 UpperLeft = new(0, 1);
    static readonly Color TipColor = new(0.82f, 0.78f, 0.68f);

    readonly List<(SceneObject Button, int Id)> options = [];
    SceneObject? template;
    SceneObject craftableToggle = null!, emptyTip = null!;
    Action<int>? onOptionChanged;
    Action<bool>? onCraftableChanged;

    public int SelectedId { get; private set; }
    public bool CraftableOnly { get; private set; }

    /// <param name="styleTemplate">A button with a "NameText"; without one the buttons are plain and dark.</param>
    public static CraftingFilterBar Create(
        SceneObject parent, SceneObject? styleTemplate, Vector2 position,
        Action<int>? optionChanged, Action<bool>? craftableChanged)
    {
        var node = Place(new(nameof(CraftingFilterBar), parent), new(0.5f), position, new(220, 450));
        var bar = node.Add(new CraftingFilterBar
        {
            template = styleTemplate,
            onOptionChanged = optionChanged,
            onCraftableChanged = craftableChanged,
        });
        bar.craftableToggle = bar.AddButton("Craftable", "当前可制作", 0, 48, () => bar.SetCraftableOnly(!bar.CraftableOnly, true));
        bar.emptyTip = Place(new("EmptyTip", node), new(0.5f, 0), Vector2.Zero, new(180, 38));
        bar.emptyTip.Add(new Label { Text = "暂无可制作物品", FontSize = 18, Alignment = Alignment.Center, Color = TipColor });
        bar.emptyTip.Active = false;
        bar.Refresh();
        return bar;
    }

    /// <summary>Selects the preferred one, or else the first, and tells nobody.</summary>
    public void SetOptions(IReadOnlyList<Option> all, int preferredId)
    {
        foreach (var (button, _) in options) button.DestroyNow();
        options.Clear();
        foreach (var (row, (id, name)) in all.Index())
        {
            var button = AddButton($"Sub{id}", name, OptionsTop - OptionPitch * row, 44, () => SelectOption(id, true));
            options.Add((button, id));
        }
        SelectOption(all.Any(option => option.Id == preferredId) ? preferredId : all.ElementAtOrDefault(0).Id, notify: false);
    }

    public void SelectOption(int id, bool notify)
    {
        SelectedId = id;
        Refresh();
        if (notify) onOptionChanged?.Invoke(id);
    }

    public void SetCraftableOnly(bool value, bool notify)
    {
        CraftableOnly = value;
        Refresh();
        if (notify) onCraftableChanged?.Invoke(value);
    }

    public void SetEmptyTipVisible(bool visible) => emptyTip.Active = visible && Object.Active;

    public void SetVisible(bool visible)
    {
        Object.Active = visible;
        emptyTip.Active = false;
    }

    static SceneObject Place(SceneObject node, Vector2 anchor, Vector2 position, Vector2 size)
    {
        var box = node.Box();
        box.AnchorMin = box.AnchorMax = box.Pivot = anchor;
        box.AnchoredPosition = position;
        box.SizeDelta = size;
        node.SetLayer(node.Parent!.Layer);
        return node;
    }

    SceneObject AddButton(string name, string label, float y, float height, Action clicked)
    {
        var button = Place(template?.Instantiate(Object) ?? PlainButton(), UpperLeft, new(0, y), new(150, height));
        button.Name = $"[CraftingFilter]{name}";
        button.Active = true;
        button.Find("NameText")!.Get<Label>()!.Text = label;
        EventTriggerListener.Get(button).onClick = _ => clicked();
        return button;
    }

    SceneObject PlainButton()
    {
        var button = new SceneObject("button", Object).Box().Object;
        button.Add(new Image { Color = new(0.08f, 0.08f, 0.08f, 0.86f), TakesPointers = true });
        new SceneObject("NameText", button).Box().Stretch().Object.Add(new Label { Alignment = Alignment.Center });
        return button;
    }

    void Refresh()
    {
        CraftingTagGrid.Mark(craftableToggle, CraftableOnly);
        foreach (var (button, id) in options) CraftingTagGrid.Mark(button, id == SelectedId);
    }
}
