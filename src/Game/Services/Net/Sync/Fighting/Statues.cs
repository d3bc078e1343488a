using ThornveilPlayerSystem;
using ThornveilUnitSystem;

namespace Thornveil.Network;

/// <summary>Only the host turns a creature to stone. For the guests it ends, and its statue appears under the same id.</summary>
public sealed class Statues : RoomSubject
{
    /// <summary>The beam, and how far either may have moved meanwhile.</summary>
    const float Reach = 26;

    /// <summary>A guest's beam is a message to the creature, of this one byte. A host who does not know it drops it.</summary>
    const byte TurnToStone = 12;

    protected internal override void Begin()
    {
        OnReport<UnitReport.Petrified>(stone =>
        {
            if (IsHost) Publish(stone.UnitId);
            else Room.SendToHost(new C2H_EntityMessage(stone.UnitId, [TurnToStone]));
        });
        FromGuest<C2H_EntityMessage>((guest, beam) =>
        {
            var creature = Units.GetEntity(beam.TargetUnitId);
            if (beam.Bytes is not [TurnToStone] || !MayPetrify(guest.Player, creature)) return;
            if (!Room.Accounts.TryCountPermanent()) return;
            PetrificationTypeCasting.Petrify(World, creature, buffs: []);
            Room.Accounts.CountBirths();
        });
    }

    static bool MayPetrify(Entity caster, Entity creature) =>
        UnitAllegiance.CanTarget(caster, creature, Entities) && Entities.Has<CreatureUnitComponent>(creature)
        && !Entities.Has<FortressGuardianComponent>(creature) && !Entities.Has<PetrifiedStatueComponent>(creature)
        && Vector2.Distance(Entities.Get<Position>(caster).XY, Entities.Get<Position>(creature).XY) <= Reach;

    void Publish(uint id)
    {
        var creature = Units.GetEntity(id);
        var statue = Entities.Get<PetrifiedStatueComponent>(creature);
        Room.SendToRoom(new H2R_EntityDespawn([id]));
        Room.SendToRoom(new H2R_EntitySpawn(new(
            id, UnitType.CREATURE, statue.creatureKind, Entities.Get<Position>(creature).XY, Angle: 0, Velocity: 0,
            CreatorUnitId: 0, CreateType.None, UnitManager.GetCreatureStatueCreateInfo(statue.loopAnima, statue.faceLeft))));
        if (Riding.RecordOf(creature) is { } mount) Room.Subject<Mounts>().TellSaddle(id, mount.saddleId);
    }
}
