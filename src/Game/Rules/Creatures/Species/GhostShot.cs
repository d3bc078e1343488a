namespace ThornveilCreatureSystem;

/// <summary>Its shot leaves in the next frame.</summary>
public struct BulletAttackComponent : IComponent;

/// <summary>A ghost stops once it can hit its target, and shoots over three frames: it arms, it wails, it fires.</summary>
public sealed record GhostShot : Attack
{
    const int BulletId = 300001;

    static BulletData Bullet => ConfigManager.Instance.BulletDataMap[BulletId];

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
        me.TargetBox is { } target && Rect.FromCenter(me.Box.Center, me.Row.AttackRectSize).Touches(target)
        && LineOfFire.Of(Bullet, me.Box.Center, target.Center).Reaches(target, me.Scene.Grid);

    static void Fire(Creature me)
    {
        if (me.TargetBox is not { } target) return;
        me.Shoot(Bullet, me.Box.Center, target.Center, Bullet.Damage, DamageType.Magic, TargetType.PlayerTeamAndHaveThreat);
    }
}
