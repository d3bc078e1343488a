using Engine.Interface;
using Engine.Scene;
using ThornveilPlayerSystem;

namespace Thornveil;

/// <summary>The player from close by: how warm and how strong he is, and what he wears. A click takes a piece off.</summary>
public sealed class PanelHeadDetails : ViewBase
{
    /// <summary>The gauge goes from this many degrees below zero to as many above.</summary>
    const float GaugeDegrees = 30;

    static EntityManager Entities => World.Default!.Entities;
    static Entity Player => UnitManager.Instance.GetLocalPlayer();
    static PlayerDataSystem Data => World.Default!.GetSystem<PlayerDataSystem>();

    /// <summary>In the order of <see cref="EquipmentIndex"/>.</summary>
    IReadOnlyList<SceneObject> Slots => Find("Top/Equipment").Children;

    // The cells for buffs have no code behind them.
    protected override void OnInitDone() => Find("Top/Buff").Active = false;

    // A piece changes his values two frames after it has gone, so they are read in every frame.
    protected override void OnLateUpdate()
    {
        if (!skinActive || Data.PlayerModel is not { } model || !Entities.Exists(Player)) return;
        UpdateTemp(model.Temperature, Entities.Get<TemperatureResistComponent>(Player));
        UpdateAttributeGroup(Entities.Get<PlayerInfomationComponent>(Player));
        UpdateMagicGroup(Entities.Get<UnitElementFactorCpt>(Player));
        foreach (var (index, slot) in Slots.Index()) ShowPiece(slot.Children[0], model[(EquipmentIndex)index]);
    }

    protected override void OnCLK(SceneObject target)
    {
        if (!Slots.Contains(target)) return;
        var index = (EquipmentIndex)target.SiblingIndex;
        Data.SetEquipment(index, null);
        World.Default!.GetSystem<EquipEventSystem>().Equipment(Player, itemId: 0, index.ToItemTag());
    }

    void UpdateTemp(float temperature, TemperatureResistComponent bears)
    {
        float perDegree = Find("Top/Temp").Rect().Size.Y / 2 / GaugeDegrees;
        Mark("HotIcon", bears.resistHeat);
        Mark("ColdIcon", -MathF.Abs(bears.resistCold));
        Mark("TempSign", temperature);

        void Mark(string name, float degrees) =>
            Find($"Top/Temp/{name}").Rect().SetAnchoredPosY(Math.Clamp(degrees, -GaugeDegrees, GaugeDegrees) * perDegree);
    }

    void UpdateAttributeGroup(PlayerInfomationComponent vitals) => ShowValues("Top/Attribute",
    [
        $"{Round.Down(vitals.atk * Entities.Get<UnitAttackFactorCpt>(Player).value)}",
        $"{Round.HalfToEven(vitals.def * Entities.Get<UnitDefendFactorCpt>(Player).value * 100)}%",
    ]);

    void UpdateMagicGroup(UnitElementFactorCpt of) =>
        ShowValues("Top/Magic", new[] { of.fire, of.water, of.earth, of.wind }.Select(factor => $"{Round.Down(factor * 100)}%"));

    void ShowValues(string group, IEnumerable<string> values)
    {
        foreach (var (cell, value) in Find(group).Children.Zip(values)) cell.Find("Value")!.Get<Label>()!.Text = value;
    }

    static void ShowPiece(SceneObject icon, ItemModel? piece)
    {
        icon.Active = piece is { IsEmpty: false };
        if (icon.Active) icon.Get<Image>()!.SetSpriteWithAtlas(ResourcePaths.ItemAtlas, piece!.GetUIIconName());
    }
}
