using Engine.Physics;
using Thornveil.Network;

namespace ThornveilUnitSystem;

/// <summary>The units of other games have no physics here, but they splash like any other when they fall into a liquid.</summary>
[In<FixedStepGroup>, After<UnitPhysicSystem>]
public sealed class RemoteSplashSystem : TilePhysicsSystem
{
    [Gate] readonly Query remote = new Query().All<UnLocalUnitComponent, RemoteNetTransformSync, Position, Collider>();

    protected override void Update(TileGrid grid)
    {
        foreach (var unit in remote)
        {
            var told = Entities.Get<RemoteNetTransformSync>(unit);
            bool wasDiving = Entities.TryGet(unit, out Dive dive);
            bool isFast = told.TargetVel.Y < ConfigManager.UNIT_CREATE_LIQUID_SPLASH_SMALL;
            if (!wasDiving && !isFast) continue;

            var (water, lava) = Immersion.Of(new(grid, told.TargetPos, Entities.Get<Collider>(unit).Bounds), inDepth: 0);
            bool isWet = water.Touches || lava.Touches;
            var place = new Vector3(told.TargetPos, Entities.Get<Position>(unit).Value.Z);
            if (wasDiving && isWet) MakeSplash(place, dive.VelocityY, lava.Touches ? Lava : Water);

            if (isFast && !isWet) Entities.Add(unit, new Dive(told.TargetVel.Y));
            else Entities.Remove<Dive>(unit);
        }
    }

    /// <summary>Its last speed in the air. By the time it is reported in the liquid, that has slowed it.</summary>
    record struct Dive(float VelocityY) : IComponent;
}
