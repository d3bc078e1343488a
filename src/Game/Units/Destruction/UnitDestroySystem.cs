namespace ThornveilUnitSystem;

/// <summary>
/// Ends the marked units: view and registry entry go now, the entity at the start of the next frame, so that every
/// system sees the mark for one whole frame.
/// </summary>
[After<UnitDestroyDelaySystem>, After<UnitInitedSystem>]
public sealed class UnitDestroySystem : EntitySystem
{
    readonly Query ending = new Query().All<UnitIDComponent, UnitDestroyComponent, UnitInitedComponent>();

    protected override void OnUpdate()
    {
        var units = UnitManager.Instance;
        foreach (var unit in ending.Snapshot())
        {
            uint id = Entities.Get<UnitIDComponent>(unit).id;
            Commands.Destroy(unit);
            units.RemoveEntity(id);
        }
    }
}
