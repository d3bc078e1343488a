using Engine.Physics;
using ThornveilCreatureSystem;

namespace ThornveilPlayerSystem;

/// <summary>One bullet that stays under the caster's hand while he holds the stick. Every tick uses a charge.</summary>
abstract class ChannelCasting : Casting
{
    float workTimer;

    protected abstract void Guide(Entity bullet);

    /// <summary>False when the mana has run out.</summary>
    protected abstract bool TryPay(bool isTick);

    protected sealed override bool Cast()
    {
        if (!(IsUnderWay ? TryGoOn() : TryBegin())) return false;
        if (Bullets.Count == 0) Bullets.RequestFire(Row);
        else if (Bullets[0] is { IsNone: false } bullet) Guide(bullet);
        workTimer += Delta;
        return true;
    }

    /// <summary>A channel has no other end. Its sound and its effect come only now.</summary>
    protected sealed override void OnBrokenOff()
    {
        StartCooldown();
        Caster.Show.Start(Row);
        Caster.Show.Complete(Row);
        Caster.GatherTimer = 0;
    }

    protected bool TryPay(float mana)
    {
        if (!Caster.CanPay(mana)) return false;
        Caster.Pay(mana);
        return true;
    }

    bool TryBegin()
    {
        if (!MayBegin) return false;
        Begin();
        Caster.Pay(Row.MpCost);
        Magic.OnUse();
        workTimer = 0;
        return true;
    }

    bool TryGoOn()
    {
        bool isTick = workTimer >= Row.ContinuouCD;
        if (!IsHeld || !IsReady || !TryPay(isTick)) return false;
        if (!isTick) return true;
        workTimer -= Row.ContinuouCD;
        Magic.OnUse();
        return true;
    }
}

/// <summary>A bullet that is steered: the way of the stick, or to the pointer. Its mana is paid by the second.</summary>
sealed class RemoteTypeCasting : ChannelCasting
{
    protected override bool TryPay(bool isTick) => TryPay(Row.MpCostContinuous * Delta);

    protected override void Guide(Entity bullet)
    {
        var wanted = new Velocity(Caster.PointedAt - Entities.Get<Position>(bullet).XY ?? Caster.Direction);
        float heading = Entities.Get<Velocity>(bullet).Degrees, most = ConfigManager.BULLET_REMOTE_ROTATION_SPEED * Delta;
        heading += Math.Clamp(MathF.IEEERemainder(wanted.Degrees - heading, 360), -most, most);
        Entities.Add(bullet, Velocity.Along(heading, BulletRow.Velocity));
        Entities.Add(bullet, new EffectSurfaceComponent { rotationAngle = new(0, 0, heading) });
    }
}

/// <summary>A stream from the tip of the weapon. Its mana is paid by the tick.</summary>
sealed class JetTypeCasting : ChannelCasting
{
    /// <summary>As far and as wide as its effect is drawn.</summary>
    const float Length = 2.2f, HalfWidth = 0.35f;

    protected override bool TryPay(bool isTick) => !isTick || TryPay(Row.MpCostContinuous);

    protected override void Guide(Entity bullet)
    {
        var tip = Caster.WeaponTip + CastBullets.OffsetOf(Row, 0);
        Bullets.Hold(bullet, tip);
        var jet = new LineOfFire(new(tip, tip + Caster.Direction * Length), Radius: 0) { PassesPlatforms = true };
        var toMiddle = Caster.Direction * (jet.DistanceToTile(TileManager.Instance.Grid) ?? Length) / 2;
        Entities.Add(bullet, new UnitColliderBounds2DComponent(toMiddle, Vector2.Max(Vector2.Abs(toMiddle), new(HalfWidth))));
    }
}
