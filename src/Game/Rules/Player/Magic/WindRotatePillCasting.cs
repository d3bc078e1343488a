using Engine.Physics;

namespace ThornveilPlayerSystem;

/// <summary>A ball of wind hovers over the weapon and grows while the stick is held. Letting go throws it.</summary>
sealed class WindRotatePillCasting : Casting
{
    public const byte PHASE_ACCUM = 1, PHASE_LAUNCH = 2;

    /// <summary>A factor without any build-up, and with all of it.</summary>
    static readonly (float Least, float Most) Strength = (0.1f, 1), Lift = (0.1f, 6), Stun = (0.5f, 2.5f), Height = (1.5f, 2.25f);

    float buildup;
    bool wasBorn;

    protected override bool Cast()
    {
        if (!IsUnderWay)
        {
            if (!IsHeld || !IsReady || !Caster.CanPay(Row.MpCost)) return false;
            BeginWithCastFX();
            Caster.Pay(Row.MpCost);
            Bullets.CreateStanding(Row);
            wasBorn = false;
        }

        if (IsHeld) buildup = Scalar.Clamp01(Caster.GatherTimer / MinimumGatherTime);
        var pill = Bullets[0];
        if (!pill.IsNone) Hover(pill);
        wasBorn |= !pill.IsNone;

        // One that is let go in the frames of its birth is thrown as soon as it is there.
        if (IsHeld || !wasBorn) return true;
        if (!pill.IsNone) Launch(pill);
        Bullets.LetGo();
        Finish();
        return true;
    }

    float Built((float Least, float Most) factor) => float.Lerp(factor.Least, factor.Most, buildup);

    /// <summary>It strikes nobody yet, and does not burst.</summary>
    void Hover(Entity pill)
    {
        Bullets.Hold(pill, Caster.WeaponTip + new Vector2(0, Built(Height)), new(default, buildup, PHASE_ACCUM));
        ref var info = ref Entities.Get<BulletInfomationComponent>(pill);
        info.damage = BulletRow.Damage * Built(Strength);
        info.force = BulletRow.AttackForce * new Vector2(Built(Strength), Built(Lift));
        info.stunTime = BulletRow.StunTime * Built(Stun);
        info.attackRect = Vector2.Zero;
        info.collideDestroy = false;
        Entities.Get<BulletTimerComponent>(pill).attackTimer = float.PositiveInfinity;
    }

    void Launch(Entity pill)
    {
        // From above his head, the way of his arm would lead over the pointer.
        float angle = new Velocity(Caster.Mark - Entities.Get<Position>(pill).XY ?? Caster.Way).Degrees;
        Entities.Add(pill, Velocity.Along(angle, BulletRow.Velocity * Built(Strength)));
        Entities.Add(pill, new EffectSurfaceComponent(new(0, 0, angle), buildup, PHASE_LAUNCH));
        ref var info = ref Entities.Get<BulletInfomationComponent>(pill);
        info.attackRect = BulletRow.AttackRectSize;
        info.collideDestroy = true;
        Entities.Get<BulletTimerComponent>(pill).attackTimer = 0;
    }
}
