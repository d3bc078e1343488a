using static Thornveil.CreatureFigure;

namespace ThornveilCreatureSystem;

/// <summary>Its hook is out, or not yet ready again.</summary>
public record struct OnionMonsterHookAttackComponent(float hookTimer, Vector2 hookPos) : IComponent;

/// <summary>On a grabbed unit: whose hook it hangs on.</summary>
public record struct HookedComponent(Entity holder) : IComponent;

/// <summary>Strikes what stands in front of it, and hooks what stands further off and drags it in.</summary>
public sealed record OnionHook : Lash
{
    public const float HOOK_DISTANCE = 10, HOOK_CD = 10, HOOK_SPEED = 25;
    const float Arrived = 0.1f;

    /// <summary>It is hardly wider than a player, and would vanish behind him.</summary>
    public override bool ClosesIn => true;

    /// <summary>Who hangs on its hook, if anybody does.</summary>
    public static Entity VictimOf(EntityManager entities, Entity onion)
    {
        var victim = entities.GetOrDefault<CreatureTargetComponent>(onion).entity;
        return entities.GetOrDefault<HookedComponent>(victim).holder == onion ? victim : default;
    }

    /// <summary>The hook of another game's onion monster, as that game reports it.</summary>
    public static void Mirror(EntityManager entities, Entity onion, Vector2 hook, Entity victim)
    {
        entities.Add(onion, new OnionMonsterHookAttackComponent(hookTimer: 0, hook));
        entities.Get<CreatureTargetComponent>(onion).entity = victim;
        if (victim.IsNone) return;
        entities.Add(victim, new HookedComponent(onion));
        entities.Add(victim, new UnitBeGrabComponent(hook, entities.Get<Position>(onion).XY));
    }

    public static void LetGo(EntityManager entities, Entity victim)
    {
        entities.Remove<UnitBeGrabComponent>(victim);
        entities.Remove<HookedComponent>(victim);
    }

    public override void Continue(Creature me)
    {
        if (me.Has<OnionMonsterHookAttackComponent>()) Pull(me);
        if (me.Remove<SpineAnimaOnSkill>() && me.DistanceTo(me.Target) < HOOK_DISTANCE) Seize(me);
        base.Continue(me);
    }

    public override bool Begin(Creature me)
    {
        base.Begin(me);
        if (me.IsGrounded && IsFreeToAttack(me) && !me.Has<OnionMonsterHookAttackComponent>()
            && me.DistanceTo(me.Target) < HOOK_DISTANCE)
        {
            me.Add(new OnionMonsterHookAttackComponent(HOOK_CD, me.TargetPlace!.Value));
            me.Act(AnimationType.Skill_1);
        }

        return me.Figure.actAnima != AnimationType.None;
    }

    static void Seize(Creature me)
    {
        me.Entities.Add(me.Target, new UnitBeGrabComponent(me.TargetPlace!.Value, me.Place));
        me.Entities.Add(me.Target, new HookedComponent(me.Entity));
        me.Sound(me.Row.AttackAudio);
    }

    static void Pull(Creature me)
    {
        ref var hook = ref me.Get<OnionMonsterHookAttackComponent>();
        hook.hookTimer -= me.Delta;
        if (me.Target.IsNone || hook.hookTimer <= 0) me.Remove<OnionMonsterHookAttackComponent>();
        else if (me.Entities.Has<UnitBeGrabComponent>(me.Target)
                 && me.Entities.GetOrDefault<HookedComponent>(me.Target).holder == me.Entity)
        {
            var rest = me.Place - hook.hookPos;
            float step = HOOK_SPEED * me.Delta;
            hook.hookPos += rest.Length() <= step ? rest : step * Vector2.Normalize(rest);
            me.Entities.Get<UnitBeGrabComponent>(me.Target) = new(hook.hookPos, me.Place);
            if (Vector2.Distance(hook.hookPos, me.Place) < Arrived) me.Entities.Remove<UnitBeGrabComponent>(me.Target);
        }
    }
}

/// <summary>Lets go of whoever hangs on a hook that nobody pulls any more.</summary>
[In<CreatureControlGroup>, After<CreatureControllerSystem>]
public sealed class HookReleaseSystem : EntitySystem
{
    [Gate] readonly Query hooked = new Query().All<HookedComponent>();
    readonly Query pulling = new Query().All<OnionMonsterHookAttackComponent>()
        .None<UnitDisappearComponent, UnitInWaterComponent, UnitInLavaComponent, BuffPetrificationCpt>();

    protected override void OnUpdate()
    {
        foreach (var victim in hooked.Snapshot())
        {
            var holder = Entities.Get<HookedComponent>(victim).holder;
            bool isPulled = pulling.Matches(holder) && Entities.Get<CreatureTargetComponent>(holder).entity == victim;
            if (!isPulled || !Entities.Has<UnitBeGrabComponent>(victim)) OnionHook.LetGo(Entities, victim);
        }
    }
}
