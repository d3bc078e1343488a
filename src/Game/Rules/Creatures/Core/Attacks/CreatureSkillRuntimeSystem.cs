using ThornveilBuffSystem;

namespace ThornveilCreatureSystem;

/// <summary>Casts the skill of a creature's table row whenever it has cooled down and its conditions hold.</summary>
[In<CreatureControlGroup>, After<CreatureControllerSystem>]
public sealed class CreatureSkillRuntimeSystem : CreatureSystem
{
    const float ShortestCooldown = 0.01f, ShortestBuff = 0.1f, SmallestCircle = 0.5f, AboutEqual = 0.05f;
    const int MaxSummons = 10;

    protected override void OnUpdate()
    {
        foreach (var me in Scene.Acting)
        {
            if (me.Row.SkillId <= 0 || me.Has<BuffPetrificationCpt>()) continue;
            ref var runtime = ref me.Get<CreatureSkillRuntimeComponent>();
            runtime.cooldownTimer = MathF.Max(0, runtime.cooldownTimer - Time.Delta);
            if (runtime.cooldownTimer > 0 || runtime.triggered != 0 || me.Vitals.hp <= 0) continue;
            if (!ConfigManager.Instance.CreatureSkillDataMap.TryGetValue(runtime.skillId, out var skill)) continue;
            if (!CheckTriggerCondition(me, skill) || !ExecuteSkill(me, skill)) continue;

            me.ShowEffect(skill.EffectID);
            runtime.cooldownTimer = MathF.Max(skill.Cooldown, ShortestCooldown);
            if (skill.OnlyOnce) runtime.triggered = 1;
        }
    }

    bool CheckTriggerCondition(Creature me, CreatureSkillData skill) =>
        (!skill.CheckHealth || (me.Vitals.hpMax > 0 && HealthFits(me.Vitals.hp / me.Vitals.hpMax, skill)))
        && (!skill.CheckDistance || DistanceFits(me.DistanceTo(me.Target), skill))
        && (!skill.RandomTrigger || Scene.Random.NextFloat() <= skill.TriggerProbability);

    static bool HealthFits(float share, CreatureSkillData skill) => skill.HealthCondition switch
    {
        HealthConditionType.LessThan => share < skill.HealthThreshold,
        HealthConditionType.GreaterThan => share > skill.HealthThreshold,
        HealthConditionType.Equal => MathF.Abs(share - skill.HealthThreshold) <= AboutEqual,
        _ => true,
    };

    static bool DistanceFits(float distance, CreatureSkillData skill) =>
        float.IsFinite(distance) && distance >= skill.DistanceMin && (skill.DistanceMax <= 0 || distance <= skill.DistanceMax);

    bool ExecuteSkill(Creature me, CreatureSkillData skill) => skill.SkillType switch
    {
        CreatureSkillType.Buff or CreatureSkillType.Heal => TryBuff(me, skill),
        CreatureSkillType.Summon or CreatureSkillType.WindSummon => TrySummon(me, skill),
        _ when !Entities.Has<PlayerUnitComponent>(me.Target) => false,
        CreatureSkillType.BulletAttack or CreatureSkillType.IceArrow or CreatureSkillType.FireBall
            or CreatureSkillType.WindBreath =>
            TryShoot(me, skill),
        CreatureSkillType.Blink => Blink.TryBegin(me),
        _ => false,
    };

    static bool TryShoot(Creature me, CreatureSkillData skill)
    {
        if (!ConfigManager.Instance.BulletDataMap.TryGetValue(skill.BulletID, out var bullet) || me.TargetPlace is not { } target)
            return false;
        var lift = skill.BulletOffsetY * Vector2.UnitY;
        me.Shoot(bullet, me.Place + lift, target + lift, bullet.Damage, DamageType.Magic, TargetType.PlayerTeamAndHaveThreat);
        return true;
    }

    bool TryBuff(Creature me, CreatureSkillData skill)
    {
        if (skill.BuffID < 1) return false;
        float seconds = MathF.Max(skill.BuffDuration, ShortestBuff);
        World.GetSystem<BuffCreateSystem>().AddBuffToUnit(me.Entity, (uint)skill.BuffID, Math.Max(skill.BuffLevel, 1), seconds);
        return true;
    }

    bool TrySummon(Creature me, CreatureSkillData skill)
    {
        if (skill.SummonCreatureID < 1 || skill.SummonCount < 1) return false;
        for (int count = 0; count < Math.Min(skill.SummonCount, MaxSummons); count++)
        {
            float distance = MathF.Max(skill.SummonRadius, SmallestCircle) * MathF.Sqrt(Scene.Random.NextFloat());
            var (sin, cos) = MathF.SinCos(Scene.Random.NextFloat(0, MathF.Tau));
            var place = CreatureSummonUtil.Reachable(me.Place + distance * new Vector2(cos, sin), me.Place);

            // Whatever has an owner is on the players' side, so the helpers of a wild one must have none.
            var owner = me.IsOwned ? me.Entity : Entity.None;
            CreatureSummonUtil.Spawn(skill.SummonCreatureID, place, riseFromGround: false, owner, me.UnitId);
        }

        return true;
    }
}
