using Engine.Physics;

namespace ThornveilUnitSystem;

/// <summary>After each physics step, corrects dropped items against the tile grid. They neither bounce nor climb.</summary>
[In<FixedStepGroup>, After<UnitPhysicSystem>]
public sealed class ItemUnitPhysicSystem : TilePhysicsSystem
{
    /// <summary>A shallow puddle is enough to slow an item.</summary>
    const float InLiquidFromDepth = 0.18f;

    [Gate] readonly Query items = FreeUnits().All<ItemUnitComponent>().None<ItemPickUpVisualComponent>();

    protected override void Update(TileGrid grid)
    {
        foreach (var item in items)
        {
            ref var velocity = ref Entities.Get<Velocity>(item).Linear;
            float impact = velocity.Y;

            var body = new TileBody(grid, Entities.Get<Position>(item).XY, Entities.Get<Collider>(item).Bounds);
            body.Collide(velocity * Time.Delta, Entities.Get<UnitLastPosCpt>(item).value.Y, dropsThroughPlatforms: false);
            StayIfPushedIntoRock(item, ref body);
            StopAtFloorAndCeiling(body, ref velocity);

            var (water, lava) = Immersion.Of(body, InLiquidFromDepth);
            Wet(item, water, lava, canFloat: false);
            BrakeOnGround(body, ref velocity);
            if (Settle(item, body)) ReportHardLanding(item, impact);
        }
    }
}
