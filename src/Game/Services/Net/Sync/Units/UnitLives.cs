using ThornveilUnitSystem;

namespace Thornveil.Network;

/// <summary>The host tells of the players, piles and creatures that come and go; guests make and end their copies.</summary>
public sealed class UnitLives : RoomSubject
{
    readonly Query summons = Entities.Query().All<UnitOwnerComponent, UnitIDComponent>().None<UnitDestroyComponent>();

    /// <summary>On the host: ends a unit here and for all.</summary>
    public void Despawn(uint unitId)
    {
        End(unitId);
        Room.SendToRoom(new H2R_EntityDespawn([unitId]));
    }

    /// <summary>Ends a unit in this game alone, be it born or only ordered.</summary>
    public static void End(uint unitId)
    {
        if (!Units.TryGetEntityByUnitId(unitId, out var unit)) Units.RemoveAtOnce(unitId);
        else if (!IsFlyingToBag(unit)) Entities.Add<UnitDestroyComponent>(unit);
    }

    /// <summary>A pile that this game's player has taken. It ends by itself when it gets there.</summary>
    public static bool IsFlyingToBag(Entity unit) => Entities.TryGet(unit, out ItemUnitComponent pile) && pile.count == 0
        && Entities.Has<ItemPickUpVisualComponent>(unit);

    /// <summary>On a guest: makes the copy of a unit, unless he has it, and gives a summon to its owner.</summary>
    public void Mirror(C2H_EntitySpawn unit)
    {
        uint id = unit.UnitId;
        if (Entities.Has<UnitDestroyComponent>(Units.GetEntity(id))) Units.RemoveAtOnce(id);
        if (id == 0 || id == Room.Manager.LocalUnitId) return;

        if (!Units.Units.ContainsKey(id) && !Units.IsUnborn(id)) MakeCopy(unit);
        if (unit.CreatorUnitId == 0) return;
        Room.WithUnit(unit.CreatorUnitId, owner => Room.WithUnit(id, summon => Entrust(summon, owner)));
    }

    /// <summary>A copy of the world doesn't say who summoned a creature, and its owner may be born after it.</summary>
    protected internal override void OnGuestReady(Guest guest)
    {
        foreach (var summon in summons)
            Room.SendToRoom(new H2R_EntitySpawn(
                UnitSnapshot.ToSpawn(UnitSnapshot.Of(summon)) with
                {
                    CreatorUnitId = Entities.Get<UnitOwnerComponent>(summon).ownerUnitId,
                }));
    }

    static void Entrust(Entity summon, Entity owner)
    {
        if (!Entities.Has<CreatureUnitComponent>(summon) || Entities.Has<PetrifiedStatueComponent>(summon)) return;
        Entities.Add(summon, new UnitOwnerComponent(owner, Entities.Get<UnitIDComponent>(owner).id));
        Entities.Add(summon, new UnitFactionComponent(UnitAllegiance.PlayerTeamFactionId));
    }

    static void MakeCopy(C2H_EntitySpawn unit)
    {
        uint id = unit.UnitId;
        var place = Sanitizer.NearTheWorld(unit.Place);
        switch (UnitManager.GetUnitType(unit.UnitType))
        {
            case UnitType.PLAYER:
                Units.CreateRemotePlayer(id, place, PlayerSpawnSnapshot.Possible(PlayerBlob.Read(unit.Info)).Write());
                break;
            case UnitType.ITEM:
                Units.CreateRemoteItem(id, place, unit.Info, unit.UnitKind);
                break;
            case UnitType.CREATURE:
                Units.CreateRemoteCreature(id, unit.UnitKind, place, unit.Info, unit.CreateType, unit.CreatorUnitId);
                break;
        }
    }

    protected internal override void Begin()
    {
        FromHost<H2R_EntitySpawn>(spawn => Mirror(spawn.Unit));
        FromHost<H2R_EntityDespawn>(despawn =>
        {
            foreach (uint id in despawn.UnitIds.Where(id => id != Room.Manager.LocalUnitId)) End(id);
        });
        if (!IsHost) return;

        OnReport<UnitReport.Spawned>(born =>
        {
            if (born.Record.unitType != UnitType.BULLET) Room.SendToRoom(new H2R_EntitySpawn(C2H_EntitySpawn.Of(born.Record)));
        });
        OnReport<UnitReport.Despawned>(gone =>
        {
            if (gone.UnitType != UnitType.BULLET) Room.SendToRoom(new H2R_EntityDespawn([gone.UnitId]));
        });
    }
}
