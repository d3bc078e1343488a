using Engine.Scene;
using ThornveilPlayerSystem;
using static Thornveil.GuideStep;
using static Thornveil.ItemSourceInfo;

namespace Thornveil;

/// <summary>What can be made by hand or at a crafting table, by category. What can be made right now stands first.</summary>
public sealed partial class PanelCrafting : RecipePanel<CraftingArgs>
{
    RecipeBook book = null!;
    CraftingTagGrid tags = null!;

    protected override CraftingArgs DefaultArgs => new();

    protected override int MaxRows => 9;

    bool IsAtTable => Args.Table is not null;

    protected override IEnumerable<Recipe> Recipes() => book.List(tags.Category, tags.SubCategory, IsAtTable);

    /// <summary>At a table one can also make whatever one makes by hand.</summary>
    protected override bool IsMadeHere(SourceType source) =>
        source == SourceType.Crafting || (IsAtTable && source == SourceType.CraftingTable);

    protected override void OnInitDone()
    {
        base.OnInitDone();
        bool isFemale = World.Default!.GetSystem<PlayerDataSystem>().PlayerModel?.GenderType == GenderType.F;
        book = new(isFemale ? CraftingGender.F : CraftingGender.M);
        tags = new(Find("TagGrid"), RebuildList);
    }

    protected override void OnAppearStart()
    {
        if (Args.Table is { } table) Own(TileLeash.Tie(this, table));
        base.OnAppearStart();
        QuestTaskProxy.Report(TaskType.Open_HeCheng);
        FollowQuest();
    }

    // Also by Esc.
    protected override void OnDisappearStart() => Complete(MAIN_GUIDE_CRAFTING_CLS);

    protected override void OnCLK(SceneObject target)
    {
        base.OnCLK(target);
        if (target.Name == "[CLK]task") ScrollToQuestItem();
        else if (target.Name.StartsWith("[CLK]tag", StringComparison.Ordinal)) Complete(MAIN_GUIDE_CRAFTING_TAG);
    }

    protected override void OnSelected() => Complete(MAIN_GUIDE_CRAFTING_ITEM);

    protected override void OnMade() => TipsManager.GetInstance().AddTips("合成成功", blur: true);

    protected override void ShowDetails()
    {
        base.ShowDetails();
        Find($"{Details}/EmptyHint").Active = Current is null;
    }

    protected override void GoToSource(int itemId)
    {
        base.GoToSource(itemId);
        Complete(MAIN_GUIDE_CRAFTING_MAT);
    }

    protected override void ScrollToItemId(int itemId)
    {
        if (TryTurnToPageOf(itemId)) base.ScrollToItemId(book.ForPlayer(itemId).Id);
    }

    /// <summary>The category in which this panel offers the item now; null if it does not.</summary>
    int? CategoryOffering(int itemId)
    {
        var item = book.ForPlayer(itemId);
        if (item.IsEmpty) Debug.LogError($"无法定位无效道具的来源，itemId = {itemId}");
        return RecipeBook.CategoryOf(item) is { } category && Makes(book.List(category, 0, IsAtTable), item.Id) ? category : null;
    }

    bool TryTurnToPageOf(int itemId)
    {
        if (CategoryOffering(itemId) is not { } category) return false;
        if (Makes(Recipes(), book.ForPlayer(itemId).Id)) return true;
        tags.SetTagId(category);
        RebuildList();
        return true;
    }

    static bool Makes(IEnumerable<Recipe> recipes, int itemId) => recipes.Any(recipe => recipe.Output.ItemId == itemId);
}
