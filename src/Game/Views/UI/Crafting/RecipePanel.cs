using Engine.Input;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>A list of recipes, what the selected one makes and takes, and the button that makes it.</summary>
public abstract class RecipePanel<TArgs> : ViewBase<TArgs> where TArgs : ViewArgs
{
    protected const string Details = "ScorllRect/Viewport/Content";

    ThingList list = null!;
    List<Recipe> displayList = [];

    /// <summary>One craft changes several slots; the list follows once they all have.</summary>
    bool hasBagChanged;

    /// <summary>Null while the list is empty.</summary>
    public Recipe? Current { get; private set; }

    protected abstract int MaxRows { get; }

    /// <summary>In the order of the list. It is asked again when the bag has changed, and may then only reorder them.</summary>
    protected abstract IEnumerable<Recipe> Recipes();

    /// <summary>Whether materials from this source are made in this very panel.</summary>
    protected abstract bool IsMadeHere(ItemSourceInfo.SourceType source);

    protected virtual void OnSelected() { }

    protected virtual void OnMade() { }

    protected override void OnInitDone()
    {
        list = new(skin, MaxRows, index => RowOf(displayList[index]));
        list.Selected += index =>
        {
            Current = displayList[index];
            ShowDetails();
            OnSelected();
        };
        CraftMakeButtonUtil.BindHoldRepeat(Find("[CLK]make"), Make);
    }

    protected override void OnAppearStart()
    {
        Listen(ItemProxy.Instance, nameof(ItemProxy.onItemChanged), OnItemChanged);
        RebuildList();
    }

    protected override void OnLateUpdate()
    {
        if (!hasBagChanged) return;

        // The new order waits: it would stop a moving list short of its goal, or take a row from under a finger.
        if (!list.IsMoving && Touches.All.IsEmpty)
        {
            hasBagChanged = false;
            displayList = [.. Recipes()];
            if (Current is not null) list.JumpTo(displayList.IndexOf(Current));
        }
        list.Refresh();
        ShowDetails();
    }

    protected override void OnCLK(SceneObject target)
    {
        if (target.Name == "[CLK]Cls") HideSelf();
        else if (CraftingDisplayUtil.ClickedMaterial(target, Current?.Inputs) is { } itemId) GoToSource(itemId);
    }

    /// <summary>The first recipe becomes the current one.</summary>
    protected void RebuildList()
    {
        displayList = [.. Recipes()];
        Current = null;
        list.Rebuild(displayList.Count);
        ShowDetails();
    }

    /// <summary>Glides to the recipe that makes this item, if the list has one.</summary>
    protected virtual void ScrollToItemId(int itemId)
    {
        int index = displayList.FindIndex(recipe => recipe.Output.ItemId == itemId);
        if (index >= 0) list.GlideTo(index);
    }

    /// <summary>Goes to the recipe if there is one here, and tells of the other ways: most wool comes from no recipe.</summary>
    protected virtual void GoToSource(int itemId)
    {
        var ways = ItemDisplay.SourceOf(itemId).ItemSourceTypes;
        if (ways.Any(IsMadeHere)) ScrollToItemId(itemId);
        if (!ways.All(IsMadeHere)) ItemDisplay.TellSource(itemId, overBlur: true);
    }

    protected virtual void ShowDetails()
    {
        foreach (var part in Find(Details).Children) part.Active = Current is not null;
        CraftingDisplayUtil.SetAvailable(Find("[CLK]make"), Current is not null && Crafting.CanPay(Current.Inputs));
        if (Current is not { Output: var product }) return;

        Find<Image>($"{Details}/ItemImage").SetItemIcon(product.Item.Icon);
        CraftingDisplayUtil.SetItemNameWithOutputCount(Find<Label>($"{Details}/ItemImage/ItemName"), product);
        Find<Label>($"{Details}/ItemDesc").Text = product.Item.Desc;
        CraftingDisplayUtil.ShowMaterials(Find($"{Details}/Materias/Grid"), Current.Inputs);
        Find($"{Details}/Facts").ShowFacts(ItemFacts.Of(product.ItemId));
    }

    ThingList.Row RowOf(Recipe recipe) => new(recipe.Output.Item, Crafting.CanPay(recipe.Inputs)) { Remark = WayOf(recipe) };

    /// <summary>Where the list has several ways to one thing, each names a material that is its own.</summary>
    string WayOf(Recipe recipe)
    {
        var others = displayList.Where(other => other != recipe && other.Output.ItemId == recipe.Output.ItemId).ToList();
        if (others.Count == 0) return "";
        var theirs = others.SelectMany(other => other.Inputs).Select(input => input.ItemId).ToHashSet();
        return "用" + recipe.Inputs.FirstOrDefault(input => !theirs.Contains(input.ItemId), recipe.Inputs[0]).Item.NameKey;
    }

    void OnItemChanged(int code, int slot, int itemId) => hasBagChanged = true;

    void Make()
    {
        if (Current is null || !Crafting.TryMake(Current)) return;

        // Stops the list: a held button would go on with whatever glides past.
        list.JumpTo(displayList.IndexOf(Current));
        ThingList.Click();
        OnMade();
    }
}
