namespace ThornveilPlayerSystem;

/// <summary>What a piece adds to its wearer. Granting and withdrawing are one rule, so that they always cancel out.</summary>
static class EquipmentBonus
{
    public static void Grant(EntityManager entities, Entity unit, int equipmentId) => Add(entities, unit, equipmentId, +1);

    public static void Withdraw(EntityManager entities, Entity unit, int equipmentId) => Add(entities, unit, equipmentId, -1);

    static void Add(EntityManager entities, Entity unit, int equipmentId, int sign)
    {
        // A piece without attack and defence is only for looks: it keeps off neither heat nor cold.
        var piece = ConfigManager.Instance.GetEquipmentDataByEquipmentId(equipmentId);
        if (piece is { Atk: 0, Def: 0 }) return;

        if (entities.Has<CreatureInfomationComponent>(unit))
        {
            ref var creature = ref entities.Get<CreatureInfomationComponent>(unit);
            creature.atk += sign * piece.Atk;
            creature.def += sign * piece.Def;
        }
        else if (entities.Has<PlayerInfomationComponent>(unit))
        {
            ref var player = ref entities.Get<PlayerInfomationComponent>(unit);
            player.atk += sign * piece.Atk;
            player.def += sign * piece.Def;
            ref var resistance = ref entities.Get<TemperatureResistComponent>(unit);
            resistance.resistHeat += sign * piece.HeatResisting;
            resistance.resistCold += sign * piece.ColdResistant;
        }
    }
}
