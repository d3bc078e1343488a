using Engine.Physics;

namespace Thornveil.Network;

/// <summary>Something that happened to a unit here, which the others in a room must hear of.</summary>
public abstract record UnitReport : RoomReport
{
    /// <summary>A guest wants an item or a creature; the host makes it and gives it its id.</summary>
    public sealed record SpawnWanted(UnitCreateBufferData Record) : UnitReport;

    /// <summary>A guest has touched a pile or broken a statue. The host gives each to the first who says so.</summary>
    public sealed record Claimed(uint UnitId) : UnitReport;

    /// <summary>The host's pile has taken in another.</summary>
    public sealed record PileGrew(Entity Pile) : UnitReport;

    public sealed record Spawned(UnitCreateBufferData Record) : UnitReport;

    public sealed record Saddled(uint UnitId, int SaddleId) : UnitReport;

    /// <summary>The host has turned a creature to stone, or a guest's beam has struck one.</summary>
    public sealed record Petrified(uint UnitId) : UnitReport;

    /// <summary>A hit has cost a unit of the host this much; its health before tells who has killed it.</summary>
    public sealed record Struck(Entity Victim, UnitBeAttackBufferData Hit, float Damage, float HpBefore) : UnitReport;

    public sealed record Despawned(uint UnitId, int UnitType) : UnitReport;
}

public sealed partial class NetGameManager
{
    readonly HashSet<uint> announcedUnits = [];

    /// <summary>The id that the host gave this peer's player; 0 until then.</summary>
    public uint LocalUnitId { get; internal set; }

    static EntityManager Units => World.Default!.Entities;

    /// <summary>Whose name this peer's requests bear; 0 while it has no player and the host has named none.</summary>
    public uint GetReportingUnitId() =>
        Units.TryGet(UnitManager.Instance.GetLocalPlayer(), out UnitIDComponent player) ? player.id : LocalUnitId;

    public void SendClientEntitySpawnRequestForWorldEntity(in UnitCreateBufferData record)
    {
        if (!IsHost) Report(new UnitReport.SpawnWanted(record));
    }

    public void BroadcastHostAuthoritativeEntitySpawnIfNeeded(in UnitCreateBufferData record)
    {
        if (IsHost) AnnounceOnce(record);
    }

    /// <summary>For the piles that bypassed the unit manager, such as what falls out of a tile.</summary>
    public void TryBroadcastHosttemSpawnIfMissed(Entity entity, uint unitId)
    {
        if (!Units.TryGet(entity, out ItemUnitComponent pile) || Units.Has<UnLocalUnitComponent>(entity)) return;

        var motion = Units.GetOrDefault<Velocity>(entity);
        BroadcastHostAuthoritativeEntitySpawnIfNeeded(new()
        {
            unitId = unitId,
            unitType = UnitType.ITEM,
            unitPos = Units.Get<Position>(entity).XY,
            info = ItemBlob.Write(pile),
            angle = motion.Degrees,
            velocity = motion.Linear.Length(),
            local = true,
        });
    }

    public void RelayLocalBulletSpawnAfterCreateLocal(in UnitCreateBufferData record)
    {
        if (HasWorld) AnnounceOnce(record);
    }

    /// <summary>For a creature's shot that bypassed the unit manager; today none does. Any other record is ignored.</summary>
    public void TryRelayHostCreatureBulletCreate(in UnitCreateBufferData record)
    {
        if (!IsHost || record is not { unitType: UnitType.BULLET, local: true }) return;
        if (!Units.Has<CreatureUnitComponent>(record.creatorEntity)) return;

        float speed = record.velocity > 0 ? record.velocity : UnitManager.TryReadMagicStyleBulletVelocityFromInfo(record.info);
        AnnounceOnce(record with { velocity = speed });
    }

    public void RelayLocalBulletDespawnIfInRoom(uint bulletUnitId)
    {
        if (HasWorld) Report(new UnitReport.Despawned(bulletUnitId, UnitType.BULLET));
    }

    public void RelayAuthorityItemPickupDespawn(uint unitId)
    {
        if (IsHost) Report(new UnitReport.Despawned(unitId, UnitType.ITEM));
    }

    public void BroadcastHostCreatureDespawnToRoom(uint unitId)
    {
        if (IsHost) Report(new UnitReport.Despawned(unitId, UnitType.CREATURE));
    }

    public void UnregisterHostSpawnBroadcastUnit(uint unitId) => announcedUnits.Remove(unitId);

    void AnnounceOnce(in UnitCreateBufferData record)
    {
        if (announcedUnits.Add(record.unitId)) Report(new UnitReport.Spawned(record));
    }
}
