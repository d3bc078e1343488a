namespace ThornveilCreatureSystem;

/// <summary>Its shot leaves in the next frame.</summary>
public struct BulletAttackComponent : IComponent;

/// <summary>A ghost stops once its target is in reach, and shoots over three frames: it arms, it wails, it fires.</summary>
public sealed record GhostShot : Attack
{
    const int Bullet = 300001;

    /// <summary>If its table row gives it a skill, that takes the place of the shot.</summary>
    public bool YieldsToSkill { get; init; }

    public override void Continue(Creature me)
    {
        if (me.Remove<BulletAttackComponent>()) Fire(me);
        if (!me.Has<EasyAttackComponent>()) return;
        if (me.Target.IsNone) me.Remove<EasyAttackComponent>();
        if (!ReachesTarget(me)) return;

        me.Remove<EasyAttackComponent>();
        me.Sound(me.Row.AttackAudio);
        me.Add<BulletAttackComponent>();
    }

    public override bool Begin(Creature me)
    {
        if (!ReachesTarget(me)) return false;
        me.Velocity = default;
        if (me.State != CreatureAIStateType.PositiveAttack || me.Timers.attackTimer > 0 || me.Has<EasyAttackComponent>())
            return false;
        if (YieldsToSkill && me.Has<CreatureSkillRuntimeComponent>()) return false;

        me.Timers.attackTimer += me.Row.AttackCD;
        me.Add<EasyAttackComponent>();
        return true;
    }

    static bool ReachesTarget(Creature me) =>
        me.TargetBox is { } target && Rect.FromCenter(me.Box.Center, me.Row.AttackRectSize).Touches(target);

    static void Fire(Creature me)
    {
        if (me.TargetBox is not { } target) return;
        var bullet = ConfigManager.Instance.BulletDataMap[Bullet];
        me.Shoot(bullet, me.Box.Center, target.Center, bullet.Damage, DamageType.Magic, TargetType.PlayerTeamAndHaveThreat);
    }
}
