using Engine.Entities;

namespace Engine.Physics;

/// <summary>Moves the bodies and finds who touches whom. Systems that correct bodies against the scenery run after it.</summary>
[In<FixedStepGroup>]
public sealed class PhysicsStepGroup : SystemGroup;

/// <summary>Gravity, then damping, then the move. Bodies never push each other.</summary>
[In<PhysicsStepGroup>]
public sealed class MotionSystem : EntitySystem
{
    public const float Gravity = 9.8f;

    [Gate] readonly Query bodies = new Query().All<Position, Velocity>();

    protected override void OnUpdate()
    {
        var positions = Entities.Store<Position>();
        var velocities = Entities.Store<Velocity>();
        var gravities = Entities.Store<GravityFactor>();
        var dampings = Entities.Store<Damping>();
        float step = Time.Delta;

        foreach (var body in bodies)
        {
            ref var velocity = ref velocities[body].Linear;
            if (gravities.Has(body)) velocity.Y -= Gravity * gravities[body].Value * step;
            if (dampings.Has(body)) velocity *= MathF.Max(0, 1 - dampings[body].Linear * step);
            positions[body].XY += velocity * step;
        }
    }
}
