using Engine.Interface;
using Engine.Scene;
using ThornveilPlayerSystem;
using Vesk.Utils.Components;

namespace Thornveil;

/// <summary>The player up close: how warm and strong he is, his buffs, what he wears. A click takes a piece off.</summary>
public sealed class PanelHeadDetails : ViewBase
{
    /// <summary>The gauge goes from this many degrees below zero to as many above.</summary>
    const float GaugeDegrees = 30;

    /// <summary>In the order of their cells.</summary>
    readonly List<BuffData> buffs = [];

    /// <summary>The one that the info panel describes.</summary>
    BuffData? toldBuff;

    static EntityManager Entities => World.Default!.Entities;
    static Entity Player => UnitManager.Instance.GetLocalPlayer();
    static PlayerDataSystem Data => World.Default!.GetSystem<PlayerDataSystem>();

    /// <summary>In the order of <see cref="EquipmentIndex"/>.</summary>
    IReadOnlyList<SceneObject> Slots => Find("Top/Equipment").Children;

    IReadOnlyList<SceneObject> BuffCells => Find("Top/Buff").Children;

    protected override void OnInitDone()
    {
        Find("Top").Box().AnchoredPosition -= new Vector2(0, ScreenAdapt.Instance.topOffset);
        foreach (var cell in BuffCells) EventTriggerListener.Get(cell).onClick = OnClickBuffIcon;
    }

    protected override void OnAppearStart()
    {
        Defer(HideBuffInfo);
    }

    // A piece changes his values two frames after it has gone, so they are read in every frame.
    protected override void OnLateUpdate()
    {
        if (!skinActive || Data.PlayerModel is not { } model || !Entities.Exists(Player)) return;
        UpdateTemp(model.Temperature, Entities.Get<TemperatureResistComponent>(Player));
        UpdateAttributeGroup(Entities.Get<PlayerInfomationComponent>(Player));
        UpdateMagicGroup(Entities.Get<UnitElementFactorCpt>(Player));
        UpdateBuffGroup();
        foreach (var (index, slot) in Slots.Index()) ShowPiece(slot.Children[0], model[(EquipmentIndex)index]);
    }

    protected override void OnCLK(SceneObject target)
    {
        HideBuffInfo();
        if (!Slots.Contains(target)) return;
        var index = (EquipmentIndex)target.SiblingIndex;
        Data.SetEquipment(index, null);
        World.Default!.GetSystem<EquipEventSystem>().Equipment(Player, itemId: 0, index.ToItemTag());
    }

    void UpdateTemp(float temperature, TemperatureResistComponent bears)
    {
        float perDegree = Find("Top/Temp").Box().Size.Y / 2 / GaugeDegrees;
        Mark("HotIcon", bears.resistHeat);
        Mark("ColdIcon", -MathF.Abs(bears.resistCold));
        Mark("TempSign", temperature);

        void Mark(string name, float degrees) =>
            Find($"Top/Temp/{name}").Box().SetAnchoredPosY(Math.Clamp(degrees, -GaugeDegrees, GaugeDegrees) * perDegree);
    }

    void UpdateAttributeGroup(PlayerInfomationComponent vitals) => ShowValues("Top/Attribute",
    [
        $"{Round.Down(vitals.atk * Entities.Get<UnitAttackFactorCpt>(Player).value)}",
        $"{Round.HalfToEven(vitals.def * Entities.Get<UnitDefendFactorCpt>(Player).value * 100)}%",
    ]);

    void UpdateMagicGroup(UnitElementFactorCpt of) =>
        ShowValues("Top/Magic", new[] { of.fire, of.water, of.earth, of.wind }.Select(factor => $"{Round.Down(factor * 100)}%"));

    void UpdateBuffGroup()
    {
        buffs.Clear();
        if (Entities.TryGetList<BuffComponent_Local>(Player, out var active))
            foreach (var buff in active) buffs.Add(ConfigManager.Instance.GetBuffDataByBuffId((int)buff.id));
        foreach (var (index, cell) in BuffCells.Index())
        {
            cell.Active = index < buffs.Count;
            if (cell.Active) cell.Find("Icon")!.Get<Image>()!.SetItemIcon(buffs[index].IconUrl);
        }
        if (toldBuff is not null && !buffs.Contains(toldBuff)) HideBuffInfo();
    }

    void OnClickBuffIcon(SceneObject cell)
    {
        var buff = buffs[cell.SiblingIndex];
        bool wasTold = buff == toldBuff;
        HideBuffInfo();
        if (wasTold) return;
        toldBuff = buff;
        string name = buff.Name == "" ? $"{(BuffId)buff.Id}" : buff.Name;
        new ItemInfoArgs(cell, new PanelItemInfo.CustomDisplay(name, "状态", buff.IconUrl, buff.Desc)).Show();
    }

    void HideBuffInfo()
    {
        toldBuff = null;
        HideView(nameof(PanelItemInfo));
    }

    void ShowValues(string group, IEnumerable<string> values)
    {
        foreach (var (cell, value) in Find(group).Children.Zip(values)) cell.Find("Value")!.Get<Label>()!.Text = value;
    }

    static void ShowPiece(SceneObject icon, ItemModel? piece)
    {
        icon.Active = piece is { IsEmpty: false };
        if (icon.Active) icon.Get<Image>()!.SetSpriteWithAtlas(AtlasName.Item, piece!.GetUIIconName());
    }
}
