using Thornveil.Network;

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
            var (id, type) = (Entities.Get<UnitIDComponent>(unit).id, Entities.Get<UnitTypeComponent>(unit).type);
            if (IsNewsForTheRoom(unit, type)) NetGameManager.Instance?.AnnounceDespawn(id, type);
            Commands.Destroy(unit);
            units.RemoveGameObject(id);
            units.RemoveEntity(id);
        }
    }

    bool IsNewsForTheRoom(Entity unit, int type) => type switch
    {
        UnitType.ITEM => Entities.Has<NetAuthorityItemConsumedByLocalPlayer>(unit),
        UnitType.BULLET => !Entities.Has<UnLocalUnitComponent>(unit),
        _ => type == UnitType.CREATURE,
    };
}
