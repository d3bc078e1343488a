namespace ThornveilBuffSystem;

public enum BuffStat : byte { Attack, Defence, Fire, Earth, Water, Wind, HPMax, MPMax, MoveSpeed, Stun }

/// <summary>What a buff has added to a stat of this unit, so that exactly that is taken back.</summary>
public record struct BuffStatModifier(uint buffId, BuffStat stat, float value) : IListElement;

/// <summary>Changes the stats of units for as long as a buff lasts.</summary>
public static class BuffStats
{
    /// <summary>The tables' numbers have fewer. Rounding to these keeps sums of floats from drifting.</summary>
    const int Decimals = 4;

    /// <summary>How much of the stat the unit owes to its buffs.</summary>
    public static float Bonus(EntityManager entities, Entity unit, BuffStat stat)
    {
        if (!entities.TryGetList<BuffStatModifier>(unit, out var modifiers)) return 0;
        float sum = 0;
        foreach (var modifier in modifiers)
            if (modifier.stat == stat) sum += modifier.value;
        return sum;
    }

    internal static void Add(EntityManager entities, Entity unit, uint buffId, BuffStat stat, float value)
    {
        entities.EnsureList<BuffStatModifier>(unit).Add(new(buffId, stat, value));
        Shift(entities, unit, stat, value);
    }

    internal static void Change(EntityManager entities, Entity unit, uint buffId, BuffStat stat, float value)
    {
        if (TakeBack(entities, unit, buffId, stat)) Add(entities, unit, buffId, stat, value);
    }

    /// <summary>False when the buff has added nothing to the stat.</summary>
    internal static bool TakeBack(EntityManager entities, Entity unit, uint buffId, BuffStat stat)
    {
        if (!entities.TryGetList<BuffStatModifier>(unit, out var modifiers)) return false;
        for (int index = 0; index < modifiers.Count; index++)
        {
            if (modifiers[index].buffId != buffId || modifiers[index].stat != stat) continue;
            Shift(entities, unit, stat, -modifiers[index].value);
            modifiers.RemoveAt(index);
            return true;
        }
        return false;
    }

    /// <summary>A unit that does not have the stat stays as it is.</summary>
    static void Shift(EntityManager entities, Entity unit, BuffStat stat, float amount)
    {
        switch (stat)
        {
            case BuffStat.Attack when entities.TryGet(unit, out UnitAttackFactorCpt attack):
                entities.Add(unit, new UnitAttackFactorCpt(Shifted(attack.value)));
                break;
            case BuffStat.MoveSpeed when entities.TryGet(unit, out UnitMoveSpeedFactorCpt speed):
                entities.Add(unit, new UnitMoveSpeedFactorCpt(Shifted(speed.value)));
                break;
            case BuffStat.Stun when entities.TryGet(unit, out UnitStunCounterCpt stuns):
                entities.Add(unit, new UnitStunCounterCpt(stuns.count + (int)amount));
                break;
            case BuffStat.Defence or BuffStat.HPMax or BuffStat.MPMax
                when entities.TryGet(unit, out PlayerInfomationComponent player):
                entities.Add(unit, stat switch
                {
                    BuffStat.Defence => player with { def = Shifted(player.def) },
                    BuffStat.HPMax => player with { hpMax = Shifted(player.hpMax) },
                    _ => player with { mpMax = Shifted(player.mpMax) },
                });
                break;
            case BuffStat.Defence when entities.TryGet(unit, out CreatureInfomationComponent creature):
                entities.Add(unit, creature with { def = Shifted(creature.def) });
                break;
            case >= BuffStat.Fire and <= BuffStat.Wind when entities.TryGet(unit, out UnitElementFactorCpt elements):
                entities.Add(unit, stat switch
                {
                    BuffStat.Fire => elements with { fire = Shifted(elements.fire) },
                    BuffStat.Earth => elements with { earth = Shifted(elements.earth) },
                    BuffStat.Water => elements with { water = Shifted(elements.water) },
                    _ => elements with { wind = Shifted(elements.wind) },
                });
                break;
        }

        float Shifted(float value) => (float)Math.Round((double)value + amount, Decimals);
    }
}
