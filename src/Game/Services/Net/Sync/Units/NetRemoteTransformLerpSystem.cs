using Engine.Physics;

namespace Thornveil.Network;

/// <summary>
/// Eases the units of other games towards where they were last said to be. Between two ticks that place moves on with the
/// unit's speed, or a walker would hurry in one frame and dawdle in the next.
/// </summary>
[In<NetSyncGroup>, After<NetGameSyncSystem>]
public sealed class NetRemoteTransformLerpSystem : EntitySystem
{
    /// <summary>The share of the way that is covered in a frame.</summary>
    public const float NetworkEntityLerpRate = 0.45f;

    /// <summary>A unit that is further off than this jumps.</summary>
    const float PlayerSnapDistance = 1.5f, SnapDistance = 0.5f;

    /// <summary>When no news comes, the guessing ends.</summary>
    const float LongestGuessSeconds = 0.1f;

    const float MostSpeed = 200;

    [Gate] readonly Query remote = new Query().All<UnLocalUnitComponent, RemoteNetTransformSync, Position, Velocity>();

    /// <summary>News of where another game's unit is.</summary>
    public static void Aim(EntityManager entities, Entity unit, Vector2 place, Vector2 velocity)
    {
        place = Hearsay.NearTheWorld(place);
        entities.Add(unit, new RemoteNetTransformSync(place, Vector2.Clamp(velocity, new(-MostSpeed), new(MostSpeed))));

        ref var position = ref entities.Get<Position>(unit);
        float reach = entities.Has<PlayerUnitComponent>(unit) ? PlayerSnapDistance : SnapDistance;
        if (Vector2.DistanceSquared(position.XY, place) > reach * reach) position.XY = place;
    }

    protected override void OnUpdate()
    {
        foreach (var unit in remote)
        {
            ref var told = ref Entities.Get<RemoteNetTransformSync>(unit);
            ref var position = ref Entities.Get<Position>(unit);
            var eased = Vector2.Lerp(position.XY, told.TargetPos, NetworkEntityLerpRate);
            if (Entities.GetOrDefault<SkeletonArcherUnitComponent>(unit).isPointingAtTarget != 0) eased.X = told.TargetPos.X;
            position.XY = eased;

            told.Age += Time.Delta;
            bool isGuessing = told.Age <= LongestGuessSeconds;
            if (isGuessing) told.TargetPos += told.TargetVel * Time.Delta;
            Entities.Get<Velocity>(unit).Linear = isGuessing ? told.TargetVel : Vector2.Zero;
        }
    }
}
