using Engine.Input;
using ThornveilPlayerSystem;
using static Thornveil.MagicKinkConst;

namespace Thornveil;

/// <summary>One thing that an item does, such as "防御" and "+13%".</summary>
public readonly record struct ItemFact(string Label, string Value);

/// <summary>
/// What an item does, in the words of its card. The order is always the same, so that two items can be compared at a
/// glance, and every figure is that of the rules: none is written down again here.
/// </summary>
public static class ItemFacts
{
    static ConfigManager Tables => ConfigManager.Instance;

    /// <summary>A stick has to be pushed: a mere tap has no direction.</summary>
    static string Once => Touches.AreInUse ? "推一下" : "按一下";

    static string Held => Touches.AreInUse ? "推住" : "按住";

    public static IReadOnlyList<ItemFact> Of(ItemModel item) =>
        Of(item is ItemBoundMagicModel bound ? bound.BoundMagicId : item.ItemId);

    public static IReadOnlyList<ItemFact> Of(int itemId)
    {
        var item = Tables.ItemDataMap[itemId];
        var facts = item switch
        {
            { Tag: ItemData.ItemTagType.Weapon } => OfWeapon(item, Tables.EquipmentDataMap[itemId]),
            { IsEquipment: true } => OfClothes(Tables.EquipmentDataMap[itemId]),
            { IsConsumable: true } => OfFood(Tables.ConsumableDataMap[itemId]),
            { IsMagic: true } => OfSpell(item, Tables.MagicDataMap[itemId]),
            _ => [],
        };
        return [.. facts];
    }

    /// <summary>How a spell is cast, and for how many seconds the button must be held for anything to come.</summary>
    public static (float Seconds, string Words) HoldOf(MagicData spell) => spell switch
    {
        { Kind: DragonsBreath or WindBreath or Flame or WaterSteam } => (spell.CastTime, $"{Held}不放"),
        { Kind: SummonUndead } => (spell.CastTime + SummonUndeadCasting.SecondsToTheFirst, $"{Held}不放"),
        { Kind: WindRotatePill } => (spell.CastTime, $"{Held}变大，松手扔"),
        { Kind: Recall } => (0, $"{Once}，等 {Seconds(spell.GatherTime)}"),
        { GatherTime: > 0 } => (spell.CastTime + spell.GatherTime, $"{Held} {Seconds(spell.CastTime + spell.GatherTime)}"),
        _ => (0, Once),
    };

    static IEnumerable<ItemFact> OfWeapon(ItemData item, EquipmentData weapon)
    {
        var shot = Tables.BulletDataMap[weapon.BulletId];
        bool shoots = weapon.BulletId > 0;
        yield return new("攻击", $"{(shoots ? shot.Damage : Tables.PlayerData.Damage + weapon.Atk):0.#}");
        yield return new("出手", $"每 {Seconds(shoots ? shot.AttackCD : item.CD)}一下");
        if (weapon.StaffMpCost > 0) yield return new("魔力", $"每下 {weapon.StaffMpCost:0.#}");
        if (weapon.Id == EquipmentData.LifeBranchId)
            yield return new("生命", $"每下 +{PlayerControllerSystem.LifeBranchSwingHeal:0.#}");
        if (weapon.DigSpeedMultiplier > 1) yield return new("挖掘", $"空手的 {weapon.DigSpeedMultiplier:0.#} 倍");
    }

    static IEnumerable<ItemFact> OfClothes(EquipmentData piece)
    {
        if (piece.Atk > 0) yield return new("攻击", $"+{piece.Atk:0.#}");
        if (piece.Def > 0) yield return new("防御", $"{piece.Def:+0.##%}");
        if (piece.HeatResisting > 0) yield return new("耐热", $"{piece.HeatResisting:+0.##} 度");
        if (piece.ColdResistant < 0) yield return new("耐寒", $"{-piece.ColdResistant:+0.##} 度");
        foreach (var (buffId, _) in Tables.CoordinateDataMap[piece.CoordinateId].Buffs)
            yield return new("套装", Tables.BuffDataMap[buffId].Desc.TrimEnd('。'));
    }

    static IEnumerable<ItemFact> OfFood(ConsumableData food)
    {
        foreach (var grant in food.Buffs) yield return OfBuff(grant);
        if (food.Buffs.Any(Lasts))
            yield return new(food.Anima == ConsumableData.AnimaType.Eat ? "再吃" : "再喝", "只算最后一口，不叠加");
    }

    static IEnumerable<ItemFact> OfSpell(ItemData item, MagicData spell)
    {
        var shot = Tables.BulletDataMap[spell.BulletId];
        string volley = spell.BulletCount > 1 ? $" × {spell.BulletCount}" : "";
        if (shot.Damage > 0) yield return new("攻击", $"{shot.Damage:0.#}{volley}");
        foreach (var grant in spell.Buffs) yield return OfBuff(grant);
        yield return new("魔力", ManaOf(spell));
        yield return new("冷却", Seconds(item.CD));
        yield return new("施法", HoldOf(spell).Words);
    }

    static string ManaOf(MagicData spell) => spell.Kind switch
    {
        Flame or WaterSteam => $"每秒 {spell.MpCostContinuous / spell.ContinuouCD:0.#}",
        DragonsBreath or WindBreath => $"{spell.MpCost:0.#}，再每秒 {spell.MpCostContinuous:0.#}",
        SummonUndead => $"每个 {spell.MpCost:0.#}",
        _ => $"{spell.MpCost:0.#}",
    };

    static ItemFact OfBuff(BuffGrant grant)
    {
        float value = Tables.GetBuffLevelData(grant.BuffId, grant.Level).Value0;
        string time = Seconds(grant.Seconds);
        return (BuffId)grant.BuffId switch
        {
            BuffId.InstantHeal => new("生命", $"{value:+0.#}"),
            BuffId.InstantMana => new("魔力", $"{value:+0.#}"),
            BuffId.HP_Regen => new("生命", $"每秒 {value:+0.#}，{time}"),
            BuffId.MP_Regen => new("魔力", $"每秒 {value:+0.#}，{time}"),
            BuffId.HPMax => new("生命", $"上限 {value:+0.#}，{time}"),
            BuffId.MPMax => new("魔力", $"上限 {value:+0.#}，{time}"),
            BuffId.SpeedAdd => new("速度", $"{value:+0.#%}，{time}"),
            BuffId.Poisoned when value == 0 => new("解毒", "马上见效"),
            BuffId.Poisoned => new("中毒", $"每秒 {value:0.#} 生命，{time}"),
            BuffId.Water => new("灭火", "马上见效"),
            BuffId.WindBless => new("飞行", time),
            BuffId.EarthBless => new("冷热", $"都不怕，{time}"),
            BuffId.Petrification => new("石化", "再也不动"),
            _ => new("状态", $"{Tables.BuffDataMap[grant.BuffId].Name}，{time}"),
        };
    }

    /// <summary>Others act once, at the moment they are granted.</summary>
    static bool Lasts(BuffGrant grant) => grant.Seconds > 1;

    static string Seconds(float seconds) => seconds >= 120 && seconds % 60 == 0 ? $"{seconds / 60} 分钟" : $"{seconds:0.##} 秒";
}
