namespace ThornveilUnitSystem;

/// <summary>Lets platforms hold again, a moment after a unit has dropped through one.</summary>
[In<FixedStepGroup>, After<UnitPhysicSystem>]
public sealed class UnitIgnorePlatformUpdateSystem : EntitySystem
{
    [Gate] readonly Query dropping = new Query().All<UnitIgnorePlatform>();

    protected override void OnUpdate()
    {
        foreach (var unit in dropping.Snapshot())
        {
            ref var drop = ref Entities.Get<UnitIgnorePlatform>(unit);
            drop.timer -= Time.Delta;
            if (drop.timer <= 0) Entities.Remove<UnitIgnorePlatform>(unit);
        }
    }
}
