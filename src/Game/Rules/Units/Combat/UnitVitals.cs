namespace Thornveil;

/// <summary>Health and mana, for anything but another unit's blow. A unit that has neither is left alone.</summary>
public static class UnitVitals
{
    /// <summary>The unit of another game is healed there, and the dead are not healed at all.</summary>
    public static void Heal(this EntityManager entities, Entity unit, float amount)
    {
        if (entities.Has<UnLocalUnitComponent>(unit) || entities.Has<UnitDieComponent>(unit)) return;
        if (entities.TryGet(unit, out PlayerInfomationComponent player))
            entities.Get<PlayerInfomationComponent>(unit).hp = Shift(player.hp, amount, player.hpMax);
        else if (entities.TryGet(unit, out CreatureInfomationComponent creature))
            entities.Get<CreatureInfomationComponent>(unit).hp = Shift(creature.hp, amount, creature.hpMax);
    }

    public static void ChangeMana(this EntityManager entities, Entity unit, float amount)
    {
        if (entities.TryGet(unit, out PlayerInfomationComponent player))
            entities.Get<PlayerInfomationComponent>(unit).mp = Shift(player.mp, amount, player.mpMax);
    }

    /// <summary>A hit by nobody, without push or stun. The unit's controller takes it like any other.</summary>
    public static void Harm(this EntityManager entities, Entity unit, float damage, DamageType type, PlayerDeathCause cause)
    {
        if (entities.Has<UnitDisappearComponent>(unit)) return;
        if (!entities.TryGetList<UnitBeAttackBufferData>(unit, out var hits)) return;
        hits.Add(new() { damage = damage, damageType = type, deathCause = cause, direction = Vector2.UnitY });
    }

    /// <summary>Whoever has more than his maximum, since a potion has worn off, keeps it: no apple may cost him health.</summary>
    internal static float Shift(float now, float amount, float most) => Math.Clamp(now + amount, 0, MathF.Max(now, most));
}
