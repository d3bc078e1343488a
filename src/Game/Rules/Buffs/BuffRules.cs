using static Thornveil.BuffId;

namespace ThornveilBuffSystem;

/// <summary>A buff at the moment it acts, with the two numbers of its level.</summary>
readonly record struct ActingBuff(World World, Entity Unit, uint Id, float Value0, float Value1)
{
    public EntityManager Entities => World.Entities;

    public void End(uint buffId) => World.GetSystem<BuffDestroySystem>().AddBuffToUnit(Unit, buffId);
}

sealed class BuffRule
{
    /// <summary>Put on while the buff lasts.</summary>
    public Action<EntityManager, Entity, bool>[] Tags { get; init; } = [];

    /// <summary>Raised by the amount while the buff lasts.</summary>
    public (BuffStat Stat, Func<ActingBuff, float> Amount)[] Stats { get; init; } = [];

    public Action<ActingBuff>? OnCreate { get; init; }
    public Action<ActingBuff>? OnReset { get; init; }
    public Action<ActingBuff>? EverySecond { get; init; }
}

/// <summary>What each buff does. The buffs of the suits are not here: other systems look for them on the unit.</summary>
static class BuffRules
{
    const float ImpenetrableDefence = 99;

    static readonly Dictionary<BuffId, BuffRule> Table = new()
    {
        [Burn] = new() { Tags = [Tag<BuffBurnCpt>], EverySecond = Health(PlayerDeathCause.Burn) },
        [Cold] = new() { Tags = [Tag<BuffFrostCpt>], Stats = [(BuffStat.MoveSpeed, Value0), (BuffStat.Attack, Value1)] },
        [AttriEarth] = new() { Stats = [(BuffStat.Earth, Value0)] },
        [AttriFire] = new() { Stats = [(BuffStat.Fire, Value0)] },
        [AttriWater] = new() { Stats = [(BuffStat.Water, Value0)] },
        [AttriWind] = new() { Stats = [(BuffStat.Wind, Value0)] },
        [HPMax] = new() { Stats = [(BuffStat.HPMax, Value0)] },
        [MPMax] = new() { Stats = [(BuffStat.MPMax, Value0)] },
        [MP_Regen] = new() { EverySecond = buff => buff.Entities.ChangeMana(buff.Unit, buff.Value0) },
        [Poisoned] = new() { EverySecond = Health(PlayerDeathCause.Poison) },
        [HP_Regen] = new() { EverySecond = Health(PlayerDeathCause.Normal) },
        [Stun] = new() { Stats = [(BuffStat.Stun, _ => 1)] },
        [Stifle] = new() { EverySecond = Health(PlayerDeathCause.Drown) },
        [Sunstroke] = new() { EverySecond = Parch },
        [LowFever] = new() { Stats = [(BuffStat.MoveSpeed, Value0)], EverySecond = Health(PlayerDeathCause.Normal) },
        [SpeedSub] = new() { Stats = [(BuffStat.MoveSpeed, Value0)] },
        [SpeedAdd] = new() { Stats = [(BuffStat.MoveSpeed, Value0)] },
        [Water] = new() { OnCreate = Quench },
        [Invincible] = new() { Stats = [(BuffStat.Defence, _ => ImpenetrableDefence)] },
        [InstantHeal] = Potion(UnitVitals.Heal),
        [InstantMana] = Potion(UnitVitals.ChangeMana),
        [Petrification] = new()
        {
            Tags = [Tag<BuffPetrificationCpt>, Tag<UnitInvincibleComponent>],
            Stats = [(BuffStat.Stun, _ => 1)],
        },
        [WindBless] = new() { Tags = [Tag<BuffWindBlessCpt>] },
        [EarthBless] = new() { Tags = [Tag<BuffEarthBlessCpt>] },
        [DarkAlpacaRide] = new() { Tags = [Tag<BuffDarkAlpacaRideCpt>] },
    };

    /// <summary>The low byte of an id chooses the rule, so the table may hold several buffs that act alike.</summary>
    public static BuffRule? Of(uint buffId) => Table.GetValueOrDefault((BuffId)(byte)buffId);

    static float Value0(ActingBuff buff) => buff.Value0;

    static float Value1(ActingBuff buff) => buff.Value1;

    static void Tag<T>(EntityManager entities, Entity unit, bool isOn) where T : struct, IComponent =>
        entities.Mark<T>(unit, isOn);

    /// <summary>A positive value heals. A negative one is a hit that no armour softens.</summary>
    static Action<ActingBuff> Health(PlayerDeathCause cause) => buff =>
    {
        if (buff.Value0 >= 0) buff.Entities.Heal(buff.Unit, buff.Value0);
        else buff.Entities.Harm(buff.Unit, -buff.Value0, DamageType.Fixed, cause);
    };

    /// <summary>Acts once, each time it is granted, and then ends itself.</summary>
    static BuffRule Potion(Action<EntityManager, Entity, float> restore)
    {
        return new() { OnCreate = Drink, OnReset = Drink };

        void Drink(ActingBuff buff)
        {
            if (buff.Value0 <= 0) return;
            restore(buff.Entities, buff.Unit, buff.Value0);
            buff.End(buff.Id);
        }
    }

    /// <summary>A body that stayed hot would catch fire again at once.</summary>
    static void Quench(ActingBuff buff)
    {
        buff.End((uint)Burn);
        if (!buff.Entities.Has<TemperatureComponent>(buff.Unit)) return;
        ref var body = ref buff.Entities.Get<TemperatureComponent>(buff.Unit);
        body.temperature = MathF.Min(body.temperature, ConfigManager.WATER_TEMPERATURE_VALUE);
    }

    /// <summary>Health and mana drain away without a hit, so nobody flinches or wakes.</summary>
    static void Parch(ActingBuff buff)
    {
        var entities = buff.Entities;
        if (entities.Has<PlayerInfomationComponent>(buff.Unit))
        {
            ref var player = ref entities.Get<PlayerInfomationComponent>(buff.Unit);
            if (buff.Value0 > 0 && player.hp > 0)
                entities.Add(buff.Unit, new PlayerLastDamageSourceComponent { deathCause = PlayerDeathCause.Burn });
            player.hp = MathF.Max(0, player.hp - buff.Value0);
            player.mp = MathF.Max(0, player.mp - buff.Value1);
        }
        else if (entities.Has<CreatureInfomationComponent>(buff.Unit))
        {
            ref var creature = ref entities.Get<CreatureInfomationComponent>(buff.Unit);
            creature.hp = MathF.Max(0, creature.hp - buff.Value0);
        }
    }
}
