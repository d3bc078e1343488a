using Engine.Physics;

namespace ThornveilPlayerSystem;

/// <summary>Shots, volleys and bursts: at once, after charging, or held in the hand until the stick is let go.</summary>
sealed class NormalTypeCasting : Casting
{
    public override bool IsInstant => Row.GatherTime == 0;

    protected override bool Cast()
    {
        if (IsUnderWay && !IsHeld) return Release();
        if (!IsUnderWay)
        {
            if (!MayBegin) return false;
            BeginWithCastFX();
            Caster.Pay(Row.MpCost);
        }

        if (IsInstant) CastAtOnce();
        else Charge();
        return true;
    }

    void CastAtOnce()
    {
        if (Row.BulletId < 0) GrantBuffsToCaster();
        else if (Row.BulletCreateInterval > 0 && Row.BulletCount > Row.BulletCreateCountOneTime) Bullets.StartBurst(Row);
        else Bullets.RequestFire(Row);
        Finish();
    }

    void Charge()
    {
        if (Row.CreateBulletWhenAccum) Bullets.RequestFire(Row, standing: true);
        if (Row.GatherTime < 0) HoldBullets();
        else if (Gathered >= Row.GatherTime)
        {
            if (!Row.CreateBulletWhenAccum) Bullets.RequestFire(Row);
            Finish();
        }
    }

    void HoldBullets()
    {
        var tip = Caster.WeaponTip;
        for (int index = 0; index < Bullets.Count; index++)
            if (Bullets[index] is { IsNone: false } bullet) Bullets.Hold(bullet, tip + CastBullets.OffsetOf(Row, index));
        if (Entities.TryGet(Bullets[0], out Position first)) Caster.Show.Beam(Row, tip, first.XY, Caster.Angle);
    }

    /// <summary>The stick was let go while he charged.</summary>
    bool Release()
    {
        if (!Row.CastWhenAccumBreak) return false;
        if (!Row.CreateBulletWhenAccum) Bullets.RequestFire(Row);
        for (int index = 0; index < Bullets.Count; index++)
        {
            if (!Entities.TryGet(Bullets[index], out EffectSurfaceComponent look)) continue;
            float heading = look.rotationAngle.Z;
            Entities.Add(Bullets[index], Velocity.Along(heading, BulletRow.Velocity));
            Caster.Show.Fire(Row, Entities.Get<Position>(Bullets[index]).XY, heading);
        }
        if (Bullets.Count > 0 || !Row.CreateBulletWhenAccum) Magic.OnUse();
        BreakOff();
        return true;
    }
}
