namespace ThornveilUnitSystem;

/// <summary>Registers the units that were born at the start of this frame.</summary>
[In<UnitLifeGroup>, After<UnitCreateSystem>]
public sealed class UnitInitedSystem : EntitySystem
{
    [Gate] readonly Query newborns = new Query().All<UnitIDComponent>().None<UnitInitedComponent>();

    protected override void OnUpdate()
    {
        foreach (var unit in newborns.Snapshot())
        {
            Entities.Add<UnitInitedComponent>(unit);
            UnitColliderBounds2DUtility.Sync(Entities, unit);
            UnitManager.Instance.AddEntity(Entities.Get<UnitIDComponent>(unit).id, unit);
        }
    }
}
