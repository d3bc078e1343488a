using Thornveil.Network;

namespace ThornveilUnitSystem;

/// <summary>
/// Ends the marked units: view and registry entry go now, the entity at the start of the next frame, so that every
/// system sees the tag for one whole frame.
/// </summary>
[In<UnitLifeGroup>, After<UnitDestroyDelaySystem>, After<UnitInitedSystem>]
public sealed class UnitDestroySystem : EntitySystem
{
    [Gate] readonly Query ending = new Query().All<UnitIDComponent, UnitDestroyComponent, UnitInitedComponent>();

    protected override void OnUpdate()
    {
        var units = UnitManager.Instance;
        foreach (var unit in ending.Snapshot())
        {
            uint id = Entities.Get<UnitIDComponent>(unit).id;
            if (NetGameManager.Instance is { } room) Tell(room, unit, id);
            Commands.Destroy(unit);
            units.RemoveGameObject(id);
            units.RemoveEntity(id);
        }
    }

    void Tell(NetGameManager room, Entity unit, uint id)
    {
        if (Entities.Has<CreatureUnitComponent>(unit)) room.BroadcastHostCreatureDespawnToRoom(id);
        else if (Entities.Has<ItemUnitComponent>(unit)) room.RelayAuthorityItemPickupDespawn(id);
        else if (Entities.Has<BulletUnitComponent>(unit) && !Entities.Has<UnLocalUnitComponent>(unit))
            room.RelayLocalBulletDespawnIfInRoom(id);
    }
}
