using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>The magics that the player has learned. He refills one from materials, or takes its charges out as an item.</summary>
public sealed class PanelMagic : ViewBase
{
    const string Details = "ScorllRect/Viewport/Content";
    const int MaxRows = 9;

    ThingList list = null!;
    ItemMagicModel? current;

    /// <summary>As they were when the list was built; a pick-up may teach another one meanwhile.</summary>
    ItemMagicModel[] magics = [];

    static TipsManager Tips => TipsManager.GetInstance();

    protected override void OnInitDone()
    {
        list = new(skin, MaxRows, index => new(magics[index].ItemData, magics[index].ItemCount > 0));
        list.Selected += index =>
        {
            current = magics[index];
            ShowDetails();
        };
    }

    protected override void OnAppearStart()
    {
        Listen(ItemProxy.Instance, nameof(ItemProxy.onItemChanged), (int _, int _, int _) => ShowDetails());
        AddObserver(MagicProxy.NOTI_RECHARGE_MAGIC, _ => Refresh());
        AddObserver(MagicProxy.NOTI_UPGRADE_MAGIC, _ => Tips.AddTips("魔法升级", blur: true));
        magics = [.. MagicProxy.Instance.itemMagicModelList];
        current = null;
        list.Rebuild(magics.Length);
        ShowDetails();
    }

    protected override void OnCLK(SceneObject target)
    {
        if (target.Name == "[CLK]Cls") HideSelf();
        else if (current is null) return;
        else if (target.Name == "[CLK]make") Recharge(current);
        else if (target.Name == "[CLK]get") Extract(current);
        else if (CraftingDisplayUtil.ClickedMaterial(target, current.MagicData.RechargeInput) is { } itemId)
            ItemDisplay.TellSource(itemId, overBlur: true);
    }

    static void Recharge(ItemMagicModel magic)
    {
        if (Crafting.TryRecharge(magic)) Tips.AddTips("充能成功", blur: true);
    }

    void Extract(ItemMagicModel magic)
    {
        if (magic.ItemCount < 1) Tips.AddTips("暂无可提取的魔法", blur: true);
        else if (Crafting.TryExtract(magic)) Refresh();
    }

    void Refresh()
    {
        list.Refresh();
        ShowDetails();
    }

    void ShowDetails()
    {
        Find(Details).Active = current is not null;
        CraftingDisplayUtil.SetAvailable(Find("[CLK]make"), Crafting.CanPay(current?.MagicData.RechargeInput ?? []));
        CraftingDisplayUtil.SetAvailable(Find("[CLK]get"), current?.ItemCount > 0);
        if (current is not { ItemData: var item, MagicData: var level }) return;

        var icon = Find<Image>($"{Details}/Item/ItemImage");
        icon.SetItemIcon(item.Icon);
        icon.Grey = current.ItemCount < 1;
        Find<Label>($"{Details}/Item/ItemName").Text = item.NameKey;
        Find<Label>($"{Details}/Item/ItemName/lvT").Text = $"{level.Lv}";
        Find<Label>($"{Details}/ItemDesc").Text = item.Desc;
        Find($"{Details}/Facts").ShowFacts(ItemFacts.Of(current));
        Find($"{Details}/Materias/Time").Active = level.UpgradeMagicId > 0;
        Find<Label>($"{Details}/Materias/Time/valueT").Text = $"{level.UpgradeNeed - current.RechargeTime}";
        CraftingDisplayUtil.ShowMaterials(Find($"{Details}/Materias/Grid"), level.RechargeInput);
    }
}
