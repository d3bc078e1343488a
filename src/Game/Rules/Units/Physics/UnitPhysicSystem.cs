using Engine.Physics;

namespace ThornveilUnitSystem;

/// <summary>After each physics step, corrects players, creatures and bullets against the tile grid.</summary>
[In<FixedStepGroup>, After<PhysicsStepGroup>]
public sealed class UnitPhysicSystem : TilePhysicsSystem
{
    /// <summary>The bullet that stays where it hits.</summary>
    public const int PersistentTopazBulletId = 300055;

    const float BouncesAbove = 7, Bounce = -0.9f, LiftOfASideBounce = 7;

    /// <summary>How far beyond an edge of the box the slime block is looked for.</summary>
    const float IntoTheBlock = 0.1f;

    [Gate] readonly Query units = FreeUnits().None<UnitSummonRising, ItemUnitComponent>();

    /// <summary>The slime blocks that threw a unit back since the last picture, and which way.</summary>
    internal List<(Cell Block, Vector2 Direction)> Bounces { get; } = [];

    protected override void Update(TileGrid grid)
    {
        foreach (var unit in units)
        {
            ref var collider = ref Entities.Get<Collider>(unit);
            if (collider.Layer < UnitLayers.Phantom) Step(unit, grid, collider.Bounds);
        }
    }

    void Step(Entity unit, TileGrid grid, Rect shape)
    {
        ref var position = ref Entities.Get<Position>(unit);
        ref var velocity = ref Entities.Get<Velocity>(unit).Linear;
        float impact = velocity.Y;
        bool isPlayer = Entities.Has<PlayerUnitComponent>(unit), isBullet = Entities.Has<BulletUnitComponent>(unit);

        // A late frame has several steps, and only at its end is a bullet asked what it has met.
        bool rests = isBullet && velocity == Vector2.Zero && Entities.Get<UnitColliderStatusComponent>(unit).colliderStatus != 0;
        if (rests) return;

        bool hovers = !isPlayer && Entities.GetOrDefault<GravityFactor>(unit).Value == 0;
        bool dropsThrough = Entities.Has<UnitIgnorePlatform>(unit) || (hovers && !isBullet);

        TileBody body;
        if (Entities.TryGet(unit, out InteractivingComponent seat))
        {
            position.Value = seat.lockPos;
            velocity = Vector2.Zero;
            body = new(grid, position.XY, shape);
        }
        else
        {
            body = new(grid, position.XY, shape);
            if (isPlayer && Entities.Has<UnitInvincibleComponent>(unit))
            {
                Fly(unit, ref body);
                return;
            }
            if (isPlayer) body.KeepInWorld(hasRoof: true);
            body.Collide(velocity * Time.Delta, Entities.Get<UnitLastPosCpt>(unit).value.Y, dropsThrough, isShot: isBullet);
            if (!isBullet) StayIfPushedIntoRock(unit, ref body);
        }
        if (isBullet && body.Blocked != Sides.None && EndsFlight(unit, body)) return;

        // The guardian weighs nothing: thrown up, it would stay there.
        if (!Entities.Has<FortressGuardianComponent>(unit)) BounceOffSlime(body, ref velocity);
        StopAtFloorAndCeiling(body, ref velocity);

        var (water, lava) = Immersion.Of(body, inDepth: shape.Height / 2);
        bool rides = isPlayer && Entities.IsRiding(unit);
        if (rides && BreathesAbove(body, unit)) water = water with { IsUnder = false };
        bool treads = isPlayer && !rides && !Entities.Has<BuffWindBlessCpt>(unit) && water.Surface is { } surface
            && PlayerFooting.TreadWater(ref body, ref velocity, surface, Time.Delta);
        Wet(unit, water, lava, canFloat: treads || (rides && (water.IsIn || lava.IsIn)));

        bool isWet = water.Touches || lava.Touches;
        if (isPlayer && !dropsThrough)
            PlayerFooting.Help(ref body, ref velocity, ref Entities.Get<PlayerTimerComponent>(unit), isWet, Time.Delta);
        body.StandOnWorldFloor();
        if (!isBullet && !hovers) BrakeOnGround(body, ref velocity);

        if (!Settle(unit, body)) return;
        if (isPlayer) PlayerFooting.SoundLanding(Commands, body, impact);
        ReportHardLanding(unit, impact);
    }

    /// <summary>The box is that of his mount, and his own head is above it. In a ceiling it finds no air.</summary>
    bool BreathesAbove(in TileBody mount, Entity rider)
    {
        if (!Entities.TryGet(rider, out OwnColliderComponent own)) return false;
        var head = mount.Position + new Vector2(0, Riding.SeatHeight + own.collider.Bounds.Top);
        return !mount.Grid.At(head).IsFullBlock && !Immersion.Covers(head, mount.Grid);
    }

    /// <summary>An invincible player passes through everything but the sides and the floor of the world.</summary>
    void Fly(Entity player, ref TileBody body)
    {
        body.KeepInWorld(hasRoof: false);
        Entities.Get<Damping>(player).Linear = 0;
        Settle(player, body);
    }

    /// <summary>
    /// A bullet that bursts or sticks stops at the tile that it has met, and weighs nothing then; false for those that go on.
    /// It ends only once it has been asked whom it met before.
    /// </summary>
    bool EndsFlight(Entity bullet, in TileBody body)
    {
        bool bursts = Entities.GetOrDefault<BulletInfomationComponent>(bullet).collideDestroy;
        bool sticks = Entities.Has<ArrowBulletComponent>(bullet) || Entities.UnitIndex(bullet) == PersistentTopazBulletId;
        if (!bursts && !sticks) return false;

        Entities.Get<Velocity>(bullet) = default;
        Entities.Add(bullet, new GravityFactor(0));
        Settle(bullet, body);
        return true;
    }

    void BounceOffSlime(in TileBody body, ref Vector2 velocity)
    {
        if (body.Bouncy == Sides.None) return;

        if (body.IsBouncy(Sides.Bottom | Sides.Top) && MathF.Abs(velocity.Y) > BouncesAbove)
        {
            velocity.Y *= Bounce;
            NoteBounce(body, new(0, MathF.Sign(velocity.Y)));
        }
        else StopAtFloorAndCeiling(body, ref velocity);

        if (body.IsBouncy(Sides.Left | Sides.Right) && velocity.X != 0)
        {
            velocity = new(velocity.X * Bounce, velocity.Y == 0 ? LiftOfASideBounce : velocity.Y);
            NoteBounce(body, new(MathF.Sign(velocity.X), 0));
        }
    }

    void NoteBounce(in TileBody body, Vector2 direction)
    {
        var struck = body.Center - direction * (body.Size / 2 + new Vector2(IntoTheBlock));
        Bounces.Add((body.Grid.At(struck), direction));
    }
}
