using Engine.Physics;
using ThornveilUnitSystem;

namespace ThornveilPlayerSystem;

/// <summary>A ball of wind hovers over the weapon and grows while the stick is held. Letting go throws it.</summary>
sealed class WindRotatePillCasting : Casting
{
    public const byte PHASE_ACCUM = 1, PHASE_LAUNCH = 2;

    /// <summary>A factor without any build-up, and with all of it.</summary>
    static readonly (float Least, float Most) Strength = (0.1f, 1), Lift = (0.1f, 6), Stun = (0.5f, 2.5f), Height = (1.5f, 2.25f);

    float buildup;
    bool wasBorn;

    static TileGrid Grid => TileManager.Instance.Grid;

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
        Bullets.Hold(pill, WaitingPlace(pill), new(default, buildup, PHASE_ACCUM));
        ref var info = ref Entities.Get<BulletInfomationComponent>(pill);
        info.damage = BulletRow.Damage * Built(Strength);
        info.force = BulletRow.AttackForce * new Vector2(Built(Strength), Built(Lift));
        info.stunTime = BulletRow.StunTime * Built(Stun);
        info.attackRect = Vector2.Zero;
        info.collideDestroy = false;
        Entities.Get<BulletTimerComponent>(pill).attackTimer = float.PositiveInfinity;
    }

    /// <summary>Over the weapon, as high as the ceiling lets it: in the rock it would burst as soon as he lets go.</summary>
    Vector2 WaitingPlace(Entity pill)
    {
        var half = Entities.UnitBox(pill).Size / 2;
        var place = Caster.WeaponTip + new Vector2(0, Built(Height));
        for (int row = Round.Down(Caster.Shoulder.Y) + 1; row < place.Y + half.Y; row++)
            for (int column = Round.Down(place.X - half.X); column < place.X + half.X; column++)
                if (IsCeiling(Grid[row, column])) return place with { Y = row - half.Y };
        return place;
    }

    /// <summary>The pointer, or as near to it as so large a ball has room between floor and ceiling.</summary>
    Vector2? Target(Entity pill)
    {
        if (Caster.PointedAt is not { } point) return null;
        var cell = Grid.At(point);
        float radius = Entities.UnitBox(pill).Height / 2;
        if (IsInTheWay(cell.Above)) point.Y = MathF.Min(point.Y, cell.I + 1 - radius);
        if (IsInTheWay(cell.Below)) point.Y = MathF.Max(point.Y, cell.I + radius);
        return point;
    }

    void Launch(Entity pill)
    {
        // From above his head, the direction of his arm would take it over the pointer.
        float angle = new Velocity(Target(pill) - Entities.Get<Position>(pill).XY ?? Caster.Direction).Degrees;
        Entities.Add(pill, Velocity.Along(angle, BulletRow.Velocity * Built(Strength)));
        Entities.Add(pill, new EffectSurfaceComponent(new(0, 0, angle), buildup, PHASE_LAUNCH));
        ref var info = ref Entities.Get<BulletInfomationComponent>(pill);
        info.attackRect = BulletRow.AttackRectSize;
        info.collideDestroy = true;
        Entities.Get<BulletTimerComponent>(pill).attackTimer = 0;
    }

    static bool IsInTheWay(Cell cell) => Obstacle.At(cell).Kind != ObstacleKind.None;

    /// <summary>A wall goes on below.</summary>
    static bool IsCeiling(Cell cell) => IsInTheWay(cell) && !IsInTheWay(cell.Below);
}
