using Engine.Physics;

namespace Thornveil.Network;

/// <summary>
/// Eases the units of other games towards where they were last said to be. Between two ticks that place moves on with the
/// unit's speed, or a walker would hurry in one frame and dawdle in the next. Players, who are watched more closely, follow a
/// <see cref="Trail"/>.
/// </summary>
[In<NetSyncGroup>, After<NetGameSyncSystem>]
public sealed class NetRemoteTransformLerpSystem : EntitySystem
{
    /// <summary>The share of the way that is covered in a frame.</summary>
    public const float NetworkEntityLerpRate = 0.45f;

    /// <summary>A unit that is further off than this jumps; for a player his speed is allowed for.</summary>
    const float PlayerSnapDistance = 1.5f, SnapDistance = 0.5f;

    /// <summary>When no news comes, the guessing ends.</summary>
    const float LongestGuessSeconds = 0.1f;

    const float MaxSpeed = 200;

    [Gate] readonly Query remote = new Query().All<UnLocalUnitComponent, RemoteNetTransformSync, Position, Velocity>();

    /// <summary>News of where another game's unit is.</summary>
    public static void Aim(EntityManager entities, Entity unit, Vector2 place, Vector2 velocity)
    {
        place = Sanitizer.NearTheWorld(place);
        velocity = Vector2.Clamp(velocity, new(-MaxSpeed), new(MaxSpeed));
        entities.Add(unit, new RemoteNetTransformSync(place, velocity));

        ref var position = ref entities.Get<Position>(unit);
        if (!entities.Has<PlayerUnitComponent>(unit))
        {
            if (Vector2.Distance(position.XY, place) > SnapDistance) position.XY = place;
            return;
        }

        if (!entities.Has<Trail>(unit)) entities.Add(unit, new Trail(position.XY));
        ref var trail = ref entities.Get<Trail>(unit);
        float stride = PlayerSnapDistance + velocity.Length() * RoomGame.SyncInterval;
        if (Vector2.Distance(trail.Newest, place) <= stride) trail.Extend(place);
        else trail = new(place);

        // After a stall his whole path arrives in one frame, and so does what he did at its end: that is judged by where he is.
        if (Vector2.Distance(position.XY, trail.Now) > stride) position.XY = trail.Now;
    }

    protected override void OnUpdate()
    {
        foreach (var unit in remote)
        {
            ref var told = ref Entities.Get<RemoteNetTransformSync>(unit);
            ref var position = ref Entities.Get<Position>(unit);
            var target = Entities.Has<Trail>(unit) ? Follow(ref Entities.Get<Trail>(unit), told.TargetVel) : told.TargetPos;
            var eased = Vector2.Lerp(position.XY, target, NetworkEntityLerpRate);
            if (Entities.GetOrDefault<SkeletonArcherUnitComponent>(unit).isPointingAtTarget != 0) eased.X = told.TargetPos.X;
            position.XY = eased;

            told.Age += Time.Delta;
            bool isGuessing = told.Age <= LongestGuessSeconds;
            if (isGuessing) told.TargetPos += told.TargetVel * Time.Delta;
            Entities.Get<Velocity>(unit).Linear = isGuessing ? told.TargetVel : Vector2.Zero;
        }
    }

    Vector2 Follow(ref Trail trail, Vector2 velocity)
    {
        var place = trail.Now + velocity * Math.Clamp(trail.SecondsOverdue, 0, LongestGuessSeconds);
        trail.Advance(Time.Delta);
        return place;
    }
}
