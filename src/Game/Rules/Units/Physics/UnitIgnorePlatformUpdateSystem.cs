namespace ThornveilUnitSystem;

/// <summary>Lets platforms hold again, a moment after a unit has dropped through one.</summary>
[In<FixedStepGroup>, After<UnitPhysicSystem>]
public sealed class UnitIgnorePlatformUpdateSystem : EntitySystem
{
    [Gate] readonly Query dropping = new Query().All<UnitIgnorePlatform>();

    protected override void OnUpdate()
    {
        foreach (var unit in dropping.Snapshot())
            if ((Entities.Get<UnitIgnorePlatform>(unit).timer -= Time.Delta) <= 0) Entities.Remove<UnitIgnorePlatform>(unit);
    }
}
