using Engine.Scene;
using Vesk.Utils.Components;

namespace Thornveil;

/// <summary>All that a furnace can make, and at which heat. A click on a source says where to find it.</summary>
public sealed class PanelFurnaceGuide : ViewBase
{
    static IReadOnlyList<FurnaceInfo> Recipes => FurnaceInfoProvider.Instance.GetWholeList();

    protected override void OnAppearStart()
    {
        var list = Find<ScrollView>("PivotR/ScrollView");
        list.onItemUpdate = OnItemUpdate;
        list.New(Recipes.Count);
    }

    protected override void OnCLK(SceneObject target)
    {
        if (target.Name == "[CLK]Cls") HideSelf();
    }

    static void OnItemUpdate(SceneObject row, int index)
    {
        row.Name = $"{index}";
        if (index == ScrollView.None) return;
        var recipe = Recipes[index];
        ShowSide(row.Find("inputItem")!, new(recipe.InputItemId, 1));
        ShowSide(row.Find("outputItem")!, recipe.Output);
        row.Find("starGrid")!.ShowFlames(recipe.Temperature);
        row.Find("temperatureDescT")!.Active = recipe.Temperature == 0;
        UIPointerUtil.Get(row.Find("inputItem/IconImage")!).onPointerClick =
            _ => ItemDisplay.TellSource(recipe.InputItemId, overBlur: false);
    }

    static void ShowSide(SceneObject slot, ItemAmount stack)
    {
        if (stack.Item.IsEmpty) Debug.LogError($"FurnaceData中Id错误，id={stack.ItemId}");
        slot.ShowItem(stack.ToModel());
    }
}
