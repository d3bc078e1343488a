using Engine.Physics;

namespace ThornveilUnitSystem;

/// <summary>Gives units their hit box before anything in their first frame asks for it.</summary>
[In<InitializationGroup>]
public sealed class UnitColliderBounds2DBakeSystem : EntitySystem
{
    [Gate]
    readonly Query boxless = new Query().Any<Collider, BulletInfomationComponent>()
        .None<UnitColliderBounds2DComponent, UnitDestroyComponent>();

    protected override void OnUpdate()
    {
        foreach (var unit in boxless.Snapshot()) UnitColliderBounds2DUtility.Sync(Entities, unit);
    }
}
