using Thornveil.Network;
using static Thornveil.CreatureFigure;

namespace ThornveilCreatureSystem;

/// <summary>What a creature makes of an attacker, after the hit has cost it that much health.</summary>
public delegate void Grudge(Creature me, Entity attacker, float dealt);

public enum DamageFormula
{
    /// <summary>Defence can bring a hit down to nothing; the number may show less than that.</summary>
    Plain,

    /// <summary>The same, and the number shows what was lost.</summary>
    Floored,

    /// <summary>No buff changes its defence, and every hit counts as a wound.</summary>
    Raw,
}

/// <summary>How a species takes hits.</summary>
public sealed record HurtRule
{
    const float NumberHeight = 2, StrongestKnock = ConfigManager.UNIT_MAX_VELOCITY;

    public DamageFormula Damage { get; init; }

    /// <summary>In place of its defence: what is left of that much damage. Null leaves it to the defence.</summary>
    public Func<Creature, float, float?>? Armor { get; init; }

    /// <summary>While this holds, it shows no wound.</summary>
    public Func<Creature, bool>? ShrugsOff { get; init; }

    public Grudge Grudge { get; init; } = Grudges.Anger;

    /// <summary>It plays a hurt clip.</summary>
    public bool Flinches { get; init; } = true;

    /// <summary>It cries out when it is hit.</summary>
    public bool Cries { get; init; } = true;

    /// <summary>It calls now and then, and once more as it dies.</summary>
    public bool HasVoice { get; init; } = true;

    /// <summary>Only blows stun it, buffs do not.</summary>
    public bool IgnoresHolds { get; init; }

    /// <summary>Hits are lost on it while a buff stuns it.</summary>
    public bool IsSafeWhileHeld { get; init; }

    public static void ShowDamage(EntityManager entities, Entity creature, float damage) =>
        entities.Create(new DamageTextCreateCpt(damage, entities.Get<Position>(creature).Value + NumberHeight * Vector3.UnitY));

    public void TakeHits(Creature me)
    {
        if (Waiting(me) is not { } hits) return;
        foreach (var hit in hits)
        {
            bool wasAlive = me.Vitals.hp > 0;
            float dealt = Suffer(me, hit, Damage, Flinches);
            Grudge(me, hit.attackerEntity, dealt);
            if (wasAlive && me.Vitals.hp <= 0 && !hit.attackerEntity.IsNone
                && hit.attackerEntity == UnitManager.Instance.GetLocalPlayer())
                me.Entities.Create(new TaskKillCreatureCpt(me.Row.Id));
        }

        Finish(me, hits);
        me.WantsPath = true;
        if (Cries) me.Sound(me.Row.BeAttackAudio);
    }

    /// <summary>Without a sound, a second thought or credit for the kill.</summary>
    public void TakeHitsInLiquid(Creature me, bool flinches)
    {
        if (Waiting(me) is not { } hits) return;
        foreach (var hit in hits)
        {
            Suffer(me, hit, DamageFormula.Raw, flinches);
            me.AddThreat(hit.attackerEntity);
        }

        Finish(me, hits);
    }

    EntityList<UnitBeAttackBufferData>? Waiting(Creature me)
    {
        var hits = me.Entities.GetList<UnitBeAttackBufferData>(me.Entity);
        if (IsSafeWhileHeld && me.IsHeld) hits.Clear();
        return hits.Count > 0 ? hits : null;
    }

    float Suffer(Creature me, in UnitBeAttackBufferData hit, DamageFormula formula, bool flinches)
    {
        float defence = me.Vitals.def * (formula == DamageFormula.Raw ? 1 : me.Get<UnitDefendFactorCpt>().value);
        float reduced = Armor?.Invoke(me, hit.damage) ?? hit.damage * (1 - defence);
        float dealt = formula == DamageFormula.Raw ? reduced : MathF.Max(reduced, 0);
        ShowDamage(me.Entities, me.Entity, formula == DamageFormula.Floored ? dealt : reduced);

        float hpBefore = me.Vitals.hp;
        me.Vitals.hp = MathF.Max(0, hpBefore - dealt);
        NetGameManager.Instance?.Report(new UnitReport.Struck(me.Entity, hit, dealt, hpBefore));
        if (hit.stunTime > me.Timers.beStunTimer) me.Timers.beStunTimer = hit.stunTime;
        me.Velocity -= hit.force * hit.direction;

        if ((dealt <= 0 && formula != DamageFormula.Raw) || ShrugsOff?.Invoke(me) == true) return dealt;
        me.Figure.injured = true;
        bool isFromTheFront = (me.Figure.faceLeft ? -hit.direction.X : hit.direction.X) >= 0;
        if (flinches) me.Act(isFromTheFront ? AnimationType.Injure_Front : AnimationType.Injure_Back);
        return dealt;
    }

    static void Finish(Creature me, EntityList<UnitBeAttackBufferData> hits)
    {
        hits.Clear();
        me.Velocity = Vector2.Clamp(me.Velocity, new(-StrongestKnock), new(StrongestKnock));
    }
}

public static class Grudges
{
    const float LowHealth = 0.3f, HeavyBlow = 0.1f;

    public static void Anger(Creature me, Entity attacker, float dealt) => me.AddThreat(attacker);

    /// <summary>Fights back, until it is badly hurt or takes a heavy blow.</summary>
    public static void AngerOrFlight(Creature me, Entity attacker, float dealt)
    {
        bool isBadlyHurt = me.Vitals.hp / me.Row.Hp < LowHealth, wasHeavy = dealt / me.Row.Hp > HeavyBlow;
        if (isBadlyHurt || wasHeavy) me.MindOnly(attacker, -Creature.FreshThreat);
        else me.AddThreat(attacker);
    }

    /// <summary>Fears these creatures and fights all other units.</summary>
    public static Grudge Fearing(params int[] creatureIds) => (me, attacker, _) =>
    {
        if (me.Entities.Has<UnitTypeComponent>(attacker))
            me.AddThreat(attacker, creatureIds.Contains(me.Entities.UnitIndex(attacker)) ? -1 : 1);
    };
}
