using Engine.Interface;
using Engine.Scene;
using Engine.Storage;
using Vesk.Utils.Components;

namespace Thornveil;

/// <summary>
/// The left column of the crafting panel: five categories, each of which unfolds into its sub-categories. The category is
/// remembered from one run to the next.
/// </summary>
public sealed class CraftingTagGrid
{
    public const string CraftingPrimaryTagPref = "CraftingTable.PrimaryTag";

    const int Categories = 5;

    static readonly Color TagSelectedNameColor = Color.FromBytes(254, 251, 172);
    static readonly Color TagNormalNameColor = Color.FromBytes(123, 117, 107);

    readonly List<(SceneObject Button, int Category, int SubCategory)> buttons = [];
    readonly List<SceneObject> subLists = [];
    readonly Action onChosen;
    bool isExpanded;

    public CraftingTagGrid(SceneObject grid, Action onChosen)
    {
        this.onChosen = onChosen;
        var subTags = XmlFacade.Instance.Get<CraftingSubTagInfoProvider>();
        var column = grid.Find("TagScroll/Viewport/Content")
            ?? throw SkinFault("找不到 TagGrid/TagScroll/Viewport/Content，无法初始化左侧分类");
        var template = grid.Find("SubBtnTemplate") ?? throw SkinFault("找不到 TagGrid/SubBtnTemplate，无法生成二级按钮");
        for (int category = 1; category <= Categories; category++)
        {
            var group = column.Find($"Item_Tag{category}") ?? throw SkinFault($"找不到 Item_Tag{category}");
            Add(group.Find($"[CLK]tag{category}") ?? throw SkinFault($"找不到 [CLK]tag{category}"), category, 0);
            subLists.Add(group.Find("SubList") ?? throw SkinFault($"找不到 Item_Tag{category}/SubList"));
            foreach (var sub in subTags.GetByTagId(category))
            {
                var button = template.Instantiate(subLists[^1]);
                button.Name = $"[CLK]sub_{category}_{sub.SubId}";
                button.Active = true;
                button.Find("NameText")!.Get<Label>()!.Text = sub.Name;
                Add(button, category, sub.SubId);
            }
        }
        SetTagId(Math.Clamp(Preferences.GetInt(CraftingPrimaryTagPref, 1), 1, Categories));
    }

    public int Category { get; private set; }

    /// <summary>0 for all.</summary>
    public int SubCategory { get; private set; }

    public static void Mark(SceneObject button, bool isSelected)
    {
        button.Find("SelectedImage")?.Active = isSelected;
        button.Find("NameText")!.Get<Label>()!.Color = isSelected ? TagSelectedNameColor : TagNormalNameColor;
    }

    /// <summary>Selects all of a category, folded, and tells nobody.</summary>
    public void SetTagId(int category) => Select(category, 0, expand: false);

    static InvalidOperationException SkinFault(string message) => new(message);

    void Add(SceneObject button, int category, int subCategory)
    {
        buttons.Add((button, category, subCategory));
        var listener = EventTriggerListener.Get(button);

        // Before the panel hears of the click, so that the tutorial moves on with the new list in place.
        listener.onClick = (_ => OnClicked(category, subCategory)) + listener.onClick;
    }

    void OnClicked(int category, int subCategory)
    {
        bool foldsUp = isExpanded && category == Category && subCategory == 0;
        Select(category, subCategory, expand: !foldsUp);
        onChosen();
    }

    void Select(int category, int subCategory, bool expand)
    {
        Category = category;
        SubCategory = subCategory;
        isExpanded = expand;
        foreach (var (index, list) in subLists.Index()) list.Active = expand && index + 1 == category;
        foreach (var (button, ofCategory, ofSub) in buttons)
            Mark(button, ofCategory == category && (ofSub == 0 || ofSub == subCategory));
        Preferences.SetInt(CraftingPrimaryTagPref, category);
        Preferences.Flush();
    }
}
