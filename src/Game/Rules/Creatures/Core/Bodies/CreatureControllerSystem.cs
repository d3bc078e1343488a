using ThornveilPlayerSystem;

namespace ThornveilCreatureSystem;

/// <summary>A creature's frame: it takes its hits, lands the blow it has begun, calls, begins a blow or moves.</summary>
[In<CreatureControlGroup>]
public sealed class CreatureControllerSystem : CreatureSystem
{
    protected override void OnUpdate()
    {
        foreach (var me in Scene.Acting)
        {
            me.Figure.injured = false;
            if (me.IsAsleep) StayUnharmed(me);
            if (me.IsAsleep || IsInOtherHands(me)) continue;
            if (me.Species.Liquid is { } liquid && liquid.Governs(me)) liquid.Control(me);
            else Control(me);
            me.Species.Attack?.Finish(me);
        }
    }

    /// <summary>It sinks in its sleep. It would wake out of breath, and all its hits would fall at once.</summary>
    static void StayUnharmed(Creature me)
    {
        me.Remove<OxygenCpt>();
        me.Entities.GetList<UnitBeAttackBufferData>(me.Entity).Clear();
    }

    static bool IsInOtherHands(Creature me) =>
        me.Has<BuffPetrificationCpt>() || me.Has<PrisonedInContainerComponent>() || me.Has<UnitSummonRising>()
        || me.Has<DarkAlpacaBlinkMotionComponent>();

    static void Control(Creature me)
    {
        var species = me.Species;
        if (!me.IsSeen) species.WhenUnseen?.Invoke(me);
        species.EachFrame?.Invoke(me);
        species.Hurt.TakeHits(me);
        if (species.Hurt.HasVoice) Call(me);
        if (species.Hides?.Invoke(me) == true) return;

        species.Attack?.Continue(me);
        if (me.IsStunned) species.Gait.Reel(me);
        else if (species.Attack?.Begin(me) != true) species.Gait.Move(me);
        species.Gait.Finish(me);
    }

    static void Call(Creature me)
    {
        var call = me.Row.WanderAudioFloat2;
        if (me.Vitals.hp <= 0) me.Sound(me.Row.DieAudio);
        else if (me.Timers.wanderAudioTimer <= 0 && call is { X: not 0, Y: not 0 })
        {
            me.Sound((int)call.X);
            me.Timers.wanderAudioTimer = call.Y;
        }
    }
}

/// <summary>What becomes of a creature far from all players.</summary>
public static class Unseen
{
    public static void Recover(Creature me)
    {
        me.Threats.Clear();
        me.Vitals.hp = me.Row.Hp;
    }

    public static void RecoverIfHurt(Creature me)
    {
        if (me.Vitals.hp < me.Row.Hp) Recover(me);
    }

    /// <summary>Health beyond the table's stays.</summary>
    public static void RecoverAndHide(Creature me)
    {
        me.Threats.Clear();
        me.Vitals.hp = MathF.Max(me.Vitals.hp, me.Row.Hp);
        me.Loop(CreatureFigure.AnimationType.Hided);
    }

    public static void RecoverAndStayIfWild(Creature me)
    {
        if (me.IsOwned) return;
        Recover(me);
        me.Path.Clear();
    }
}
