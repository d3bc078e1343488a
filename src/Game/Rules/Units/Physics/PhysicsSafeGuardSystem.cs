using Engine.Physics;

namespace ThornveilUnitSystem;

/// <summary>Switches the physics step off while the world has no bodies.</summary>
[In<FixedStepGroup>, Before<PhysicsStepGroup>]
public sealed class PhysicsSafeGuardSystem : EntitySystem
{
    readonly Query bodies = new Query().All<Position>().Any<Velocity, Collider>();

    protected override void OnUpdate() => World.GetSystem<PhysicsStepGroup>().Enabled = !bodies.IsEmpty;
}
