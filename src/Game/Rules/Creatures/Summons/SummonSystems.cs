using Engine.Physics;
using ThornveilBuffSystem;
using ThornveilUnitSystem;

namespace ThornveilCreatureSystem;

/// <summary>Summons go for whomever their owner fights, and draw that enemy's anger onto themselves.</summary>
[In<CreatureAIGroup>, Before<CreatureThreatSystem>]
public sealed class SummonOwnerIntentThreatSystem : EntitySystem
{
    public const float OwnerIntentThreatValue = 4000, HostileSummonThreatValue = 3500;

    [Gate]
    readonly Query summons = new Query().All<CreatureThreatData>().Any<SuitSummonOwner, UnitOwnerComponent>()
        .None<UnLocalUnitComponent, UnitDisappearComponent, UnitDestroyComponent>();

    protected override void OnUpdate()
    {
        foreach (var summon in summons)
        {
            if (!Entities.TryGet(UnitAllegiance.GetOwnerEntity(summon, Entities), out OwnerCombatIntent intent)) continue;
            ForgetFriends(summon);
            var enemy = EnemyOf(summon, intent);
            if (enemy.IsNone) continue;

            Threaten(summon, enemy, OwnerIntentThreatValue);
            if (!Entities.Has<CreatureThreatData>(enemy)) continue;
            ForgetFriends(enemy);
            Threaten(enemy, summon, HostileSummonThreatValue);
        }
    }

    /// <summary>Not a statue, nor the guardian while nothing can hurt it.</summary>
    Entity EnemyOf(Entity summon, OwnerCombatIntent intent)
    {
        foreach (var unit in (ReadOnlySpan<Entity>)[intent.activeAttackTarget, intent.attackingMeTarget, intent.lastCombatTarget])
            if (UnitAllegiance.CanTarget(summon, unit, Entities) && !IsSaddled(unit)
                && !CreatureThreatUtil.IsSpared(Entities, unit)) return unit;
        return Entity.None;
    }

    void ForgetFriends(Entity creature)
    {
        var threats = Entities.GetList<CreatureThreatData>(creature);
        for (int index = threats.Count - 1; index >= 0; index--)
            if (!Entities.Exists(threats[index].entity) || IsSaddled(threats[index].entity)
                || UnitAllegiance.IsFriendly(creature, threats[index].entity, Entities))
                threats.RemoveAt(index);
    }

    /// <summary>It may be the owner's own mount, only grazed by a stray blow.</summary>
    bool IsSaddled(Entity unit) => Entities.GetOrDefault<MountableCreatureComponent>(unit).isSaddled == 1;

    void Threaten(Entity creature, Entity foe, float value)
    {
        Entities.Get<CreatureShouldSearchPathComponent>(creature).should = true;
        var threats = Entities.GetList<CreatureThreatData>(creature);
        foreach (ref var threat in threats)
        {
            if (threat.entity != foe) continue;
            threat.value = value;
            return;
        }
        threats.Add(new(foe, value));
    }
}

/// <summary>Lifts the undead who were called out of the ground, and hands them to the physics.</summary>
[In<CreatureControlGroup>, Before<CreatureControllerSystem>]
public sealed class CreatureSummonRiseSystem : EntitySystem
{
    const float RiseSpeed = 500;

    [Gate] readonly Query ghouls = new Query().All<GhoulUnitComponent, Position, Velocity>();
    [Gate] readonly Query skeletons = new Query().All<SkeletonUnitComponent, Position, Velocity>();
    [Gate] readonly Query archers = new Query().All<SkeletonArcherUnitComponent, Position, Velocity>();

    protected override void OnUpdate()
    {
        foreach (var ghoul in ghouls) Raise<GhoulUnitComponent>(ghoul);
        foreach (var skeleton in skeletons) Raise<SkeletonUnitComponent>(skeleton);
        foreach (var archer in archers) Raise<SkeletonArcherUnitComponent>(archer);
    }

    void Raise<TUndead>(Entity creature) where TUndead : struct, IRisingUndead
    {
        ref var undead = ref Entities.Get<TUndead>(creature);
        undead.callRecoverTimer = MathF.Max(0, undead.callRecoverTimer - Time.Delta);
        if (undead.onCall == 0) return;

        var place = Entities.Get<Position>(creature).XY;
        place.Y = MathF.Min(place.Y + RiseSpeed * Time.Delta, undead.callEndY);
        Entities.PlaceUnit(creature, place);
        if (place.Y < undead.callEndY) return;

        undead.onCall = 0;
        Entities.Remove<UnitSummonRising>(creature);
        Entities.Add(creature, new GravityFactor(ConfigManager.Instance.CreatureDataMap[Entities.UnitIndex(creature)].Gravity));
    }
}

/// <summary>A summon goes when its owner dies or is gone.</summary>
[In<BuffGroup>, Before<BuffRootSystemGroup>]
public sealed class SummonedUnitOwnerLifecycleSystem : EntitySystem
{
    [Gate]
    readonly Query summons = new Query().All<UnitOwnerComponent>()
        .None<UnLocalUnitComponent, UnitDieComponent, UnitDisappearComponent, UnitDestroyComponent>();

    protected override void OnUpdate()
    {
        foreach (var summon in summons.Snapshot())
        {
            var owner = Entities.Get<UnitOwnerComponent>(summon).ownerEntity;
            if (!Entities.Exists(owner) || Entities.Has<UnitDieComponent>(owner) || Entities.Has<UnitDestroyComponent>(owner))
                Entities.Add<UnitDestroyComponent>(summon);
        }
    }
}
