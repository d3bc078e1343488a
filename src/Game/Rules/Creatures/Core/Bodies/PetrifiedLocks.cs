using Engine.Physics;
using ThornveilUnitSystem;

namespace ThornveilCreatureSystem;

/// <summary>
/// A creature of stone does nothing and feels nothing. It is anchored where it turned, until it is flesh again.
/// </summary>
[In<CreatureGroup>, After<CreatureControlGroup>]
public sealed class CreaturePetrifiedLockSystem : EntitySystem
{
    [Gate] readonly Query petrified = new Query().All<CreatureUnitComponent, BuffPetrificationCpt>();
    [Gate] readonly Query released = new Query().All<PetrifiedAnchorCpt>().None<BuffPetrificationCpt>();

    internal static void Hold(EntityManager entities, Entity creature)
    {
        entities.Get<Velocity>(creature) = default;
        entities.Get<CreatureAIState>(creature).aiState = CreatureAIStateType.Idle;
        ref var stuns = ref entities.Get<UnitStunCounterCpt>(creature);
        stuns.count = Math.Max(stuns.count, 1);
        ref var timers = ref entities.Get<CreatureTimerComponent>(creature);
        timers.beStunTimer = MathF.Max(timers.beStunTimer, 1);
    }

    protected override void OnUpdate()
    {
        foreach (var creature in petrified)
        {
            Hold(Entities, creature);
            Entities.GetList<UnitBeAttackBufferData>(creature).Clear();
            Entities.Remove<EasyAttackComponent>(creature);
            Entities.Remove<SpineAnimaOnAttack>(creature);
            if (!Entities.Has<PetrifiedAnchorCpt>(creature))
                Entities.Add(creature, new PetrifiedAnchorCpt(Entities.Get<Position>(creature).Value));
        }

        foreach (var creature in released.Snapshot()) Entities.Remove<PetrifiedAnchorCpt>(creature);
    }
}

/// <summary>Puts it back on its anchor after every step of the physics, in mid-air too.</summary>
[In<FixedStepGroup>, After<UnitPhysicSystem>]
public sealed class CreaturePetrifiedFixedLockSystem : EntitySystem
{
    [Gate] readonly Query anchored = new Query().All<CreatureUnitComponent, BuffPetrificationCpt, PetrifiedAnchorCpt>();

    protected override void OnUpdate()
    {
        foreach (var creature in anchored)
        {
            var anchor = Entities.Get<PetrifiedAnchorCpt>(creature).pos;
            Entities.PlaceUnit(creature, new(anchor.X, anchor.Y));
            CreaturePetrifiedLockSystem.Hold(Entities, creature);
        }
    }
}
