using static Thornveil.CreatureFigure;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

/// <summary>
/// With a clear shot the archer stands, draws, shoots and reloads. It is all kept in his component, which his view and the other
/// peers read.
/// </summary>
public sealed record Archery : Attack
{
    public const float AimTime = 1, ReloadTime = 0.8f, AimRange = 15, HoldShootMinDist = 2.5f;
    public const int ArrowBulletId = 300000;
    const float PreferredDistance = 4, OnTopOfEachOther = 0.1f;

    static readonly Vector2 ChestHeight = new(0, 1.2f);

    static BulletData Arrow => ConfigManager.Instance.BulletDataMap[ArrowBulletId];

    /// <summary>To a place a few steps from his target, on his own side of it.</summary>
    public static void KeepDistance(Creature me)
    {
        if (me.TargetPlace is not { } target) return;
        var away = me.Place - target;
        var stand = target + PreferredDistance * (away.Length() > OnTopOfEachOther ? Vector2.Normalize(away) : Vector2.UnitX);
        me.HeadFor(Spots.FloorBelow(me.Scene, new(Round.HalfToEven(stand.Y), Round.HalfToEven(stand.X))));
    }

    public override bool Begin(Creature me) => false;

    public override void Finish(Creature me)
    {
        ref var bow = ref me.Get<SkeletonArcherUnitComponent>();
        if (me.State is not (PassiveAttack or PositiveAttack) || me.TargetBox is not { } target)
        {
            Lower(ref bow);
            return;
        }

        var aim = AimAt(target);
        bow.aimTargetX = aim.X;
        bow.aimTargetY = aim.Y;
        me.Face(aim.X);

        // Stopped in mid-jump he would fall back, and never get over what he was jumping.
        bool canHold = me.IsGrounded || me.IsInLiquid || bow.isPointingAtTarget == 1 || bow.isReloading == 1;
        bool hasShot = canHold && me.DistanceTo(me.Target) is >= HoldShootMinDist and <= AimRange
            && CreatureTileRayUtil.HasClearLineOfSight(me.Place + ChestHeight, aim)
            && CanHit(me, me.Place + ChestHeight, target);
        if (hasShot) Hold(me, ref bow);
        else Lower(ref bow);

        if (bow.isReloading == 1) Reload(me, ref bow);
        else if (hasShot) Draw(me, ref bow, target);
        else me.Act(AnimationType.None);
    }

    /// <summary>At the chest, or at the middle of what is not that tall.</summary>
    static Vector2 AimAt(Rect target) =>
        target.Height > ChestHeight.Y ? new Vector2(target.Center.X, target.Bottom) + ChestHeight : target.Center;

    static bool CanHit(Creature me, Vector2 from, Rect target) =>
        LineOfFire.Of(Arrow, from, AimAt(target)).Reaches(target, me.Scene.Grid);

    static void Lower(ref SkeletonArcherUnitComponent bow)
    {
        bow.isAiming = 0;
        bow.isPointingAtTarget = 0;
    }

    static void Hold(Creature me, ref SkeletonArcherUnitComponent bow)
    {
        me.Path.Clear();
        me.WantsPath = false;
        me.Velocity.X = 0;
        me.Loop(AnimationType.Idle);
        bow.isPointingAtTarget = 1;
    }

    static void Reload(Creature me, ref SkeletonArcherUnitComponent bow)
    {
        bow.aimTimer = MathF.Max(bow.aimTimer - me.Delta, 0);
        if (bow.aimTimer == 0) bow.isReloading = 0;
        me.Act(bow.isReloading == 1 ? AnimationType.Reload : AnimationType.None);
    }

    static void Draw(Creature me, ref SkeletonArcherUnitComponent bow, Rect target)
    {
        if (bow.isAiming == 0)
        {
            bow.isAiming = 1;
            bow.aimTimer = AimTime;
            me.Sound(me.Row.AttackAudio);
        }

        // While he draws, his cooldown runs twice as fast.
        me.Timers.attackTimer = MathF.Max(me.Timers.attackTimer - me.Delta, 0);
        bow.aimTimer -= me.Delta;
        if (bow.aimTimer <= 0 && me.Timers.attackTimer == 0) Shoot(me, ref bow, target);
        else
        {
            me.Loop(AnimationType.Attack_Step_1);
            me.Act(AnimationType.None);
        }
    }

    static void Shoot(Creature me, ref SkeletonArcherUnitComponent bow, Rect target)
    {
        // Only a view tells where the arrow lies, and what it told is stale once he has walked out of the picture.
        // He holds the bow below his chest, so over a bump the arrow starts from there.
        var nock = new Vector2(bow.projectorPosX, bow.projectorPosY);
        var from = me.Box.Grow(1).Contains(nock) && CanHit(me, nock, target) ? nock : me.Place + ChestHeight;
        var targets = me.IsOwned ? TargetType.HaveThreat : TargetType.PlayerTeam;
        me.Shoot(Arrow, from, AimAt(target), me.Row.Damage, DamageType.Physical, targets);

        Lower(ref bow);
        bow.isReloading = 1;
        bow.aimTimer = ReloadTime;
        me.Timers.attackTimer = me.Row.AttackCD;
        me.Act(AnimationType.Attack_Step_End);
    }
}
