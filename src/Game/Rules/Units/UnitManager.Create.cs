using Engine.Physics;
using Thornveil.Network;

namespace Thornveil;

// Ordering units. Every operation only queues a record and returns the new unit's id, or 0 when nothing was queued:
// the unit itself exists from the frame after the create system has seen the record.
public sealed partial class UnitManager
{
    /// <summary>The last id that this peer handed out.</summary>
    public uint UnitCreateID { get; private set; }

    /// <summary>The records that wait for the create system.</summary>
    public EntityList<UnitCreateBufferData> PendingRecords => entityMgr.GetList<UnitCreateBufferData>(UnitEventBufferEntity);

    /// <summary>For those who fill in a record themselves.</summary>
    public uint NextUnitId()
    {
        do UnitCreateID = UnitIds.After(UnitCreateID);
        while (unitEntityDic.ContainsKey(UnitCreateID));
        return UnitCreateID;
    }

    public uint Enqueue(in UnitCreateBufferData record)
    {
        PendingRecords.Add(record);
        return record.unitId;
    }

    public uint CreateLocalPlayer(Vector2 pos, InfoBlob info, short kind = 0) =>
        Enqueue(Order(UnitType.PLAYER, kind, pos, info).ToRecord(NextUnitId()));

    /// <summary>The id that the host gave this peer's player also says in which block the peer goes on counting.</summary>
    public uint CreateLocalPlayerWithExplicitUnitId(uint explicitUnitId, Vector2 pos, InfoBlob info, short kind = 0)
    {
        if (UnitIds.OwnerOf(explicitUnitId) != UnitIds.OwnerOf(UnitCreateID)) UnitCreateID = explicitUnitId;
        return EnqueueExplicit(explicitUnitId, Order(UnitType.PLAYER, kind, pos, info));
    }

    public uint CreateRemotePlayer(uint unitId, Vector2 pos, InfoBlob info) =>
        EnqueueRemote(unitId, Order(UnitType.PLAYER, 0, pos, info));

    public uint CreateLocalItem(Vector2 pos, InfoBlob info, short kind = 0) =>
        CreateLocalItemWithVelocity(pos, info, Vector2.Zero, kind);

    public uint CreateLocalItemWithVelocity(Vector2 pos, InfoBlob info, Vector2 initialVelocity, short kind = 0) =>
        EnqueueOrAskHost(Order(UnitType.ITEM, kind, pos, info) with
        {
            angle = new Velocity(initialVelocity).Degrees,
            velocity = initialVelocity.Length(),
        });

    public uint CreateLocalItemWithExplicitUnitId(uint explicitUnitId, Vector2 pos, InfoBlob info, short kind = 0) =>
        EnqueueExplicit(explicitUnitId, Order(UnitType.ITEM, kind, pos, info));

    public uint CreateRemoteItem(uint unitId, Vector2 pos, InfoBlob info, short kind = 0) =>
        EnqueueRemote(unitId, Order(UnitType.ITEM, kind, pos, info));

    public uint CreateLocalCreature(
        Vector2 pos, InfoBlob info, short kind,
        Entity creatorEntity = default, CreateType ct = CreateType.None, uint creatorUnitId = 0, uint creatorBuffId = 0) =>
        EnqueueOrAskHost(CreatureOrder(kind, pos, info, ct, creatorEntity, creatorUnitId, creatorBuffId));

    public uint CreateLocalCreatureWithExplicitUnitId(
        uint explicitUnitId, Vector2 pos, InfoBlob info, short kind,
        Entity creatorEntity = default, CreateType ct = CreateType.None, uint creatorUnitId = 0, uint creatorBuffId = 0) =>
        IsGuest
            ? 0
            : EnqueueExplicit(explicitUnitId, CreatureOrder(kind, pos, info, ct, creatorEntity, creatorUnitId, creatorBuffId));

    public uint NatureCreateLocalCreature(Vector2 pos, short kind, CreateType createType, InfoBlob info = default) =>
        IsGuest ? 0 : EnqueueAndAnnounce(CreatureOrder(kind, pos, info, createType));

    public uint CreateRemoteCreature(
        uint unitId, short kind, Vector2 pos, InfoBlob info, CreateType createType, uint creatorUnitId) =>
        EnqueueRemote(unitId, CreatureOrder(kind, pos, info, createType, GetEntity(creatorUnitId), creatorUnitId));

    /// <summary>Every peer makes its own bullets and tells the others afterwards.</summary>
    public uint CreateLocalBullet(
        short kind, Vector2 pos, float angle, InfoBlob info, Entity creatorEntity, uint creatorUnitId,
        float? bulletWireVelocity = null)
    {
        float speed = bulletWireVelocity ?? TryReadMagicStyleBulletVelocityFromInfo(info);
        var record = BulletOrder(kind, pos, angle, speed, info, creatorEntity, creatorUnitId).ToRecord(NextUnitId());
        Enqueue(record);
        NetGameManager.Instance?.RelayLocalBulletSpawnAfterCreateLocal(record);
        return record.unitId;
    }

    public uint CreateRemoteBullet(
        uint unitId, short kind, Vector2 pos, float angle, float velocity, InfoBlob info, uint creatorUnitId)
    {
        float speed = velocity > 0 ? velocity : TryReadMagicStyleBulletVelocityFromInfo(info);
        var creator = entityMgr.Exists(GetEntity(creatorUnitId)) ? GetEntity(creatorUnitId) : Entity.None;
        return EnqueueRemote(unitId, BulletOrder(kind, pos, angle, speed, info, creator, creatorUnitId));
    }

    public uint CreateRemoteBullet(uint unitId, short kind, Vector2 pos, float angle, InfoBlob info, uint creatorUnitId) =>
        CreateRemoteBullet(unitId, kind, pos, angle, 0, info, creatorUnitId);

    /// <summary>An id from another peer's block must not move this peer's counter into that block.</summary>
    uint EnqueueExplicit(uint unitId, UnitCreateComponent order)
    {
        if (UnitIds.OwnerOf(unitId) == UnitIds.OwnerOf(UnitCreateID)) UnitCreateID = Math.Max(UnitCreateID, unitId);
        return Enqueue(order.ToRecord(unitId));
    }

    uint EnqueueRemote(uint unitId, UnitCreateComponent order) => Enqueue(order.ToRecord(unitId) with { local = false });

    static UnitCreateComponent Order(int type, short kind, Vector2 pos, InfoBlob info) =>
        new() { unitType = type, unitKind = kind, unitPos = pos, info = info, local = true };

    static UnitCreateComponent CreatureOrder(
        short kind, Vector2 pos, InfoBlob info, CreateType origin,
        Entity creator = default, uint creatorId = 0, uint buffId = 0) =>
        Order(UnitType.CREATURE, kind, pos, info) with
        {
            createType = origin,
            creatorEntity = creator,
            creatorUnitId = creatorId,
            creatorBuffId = buffId,
        };

    static UnitCreateComponent BulletOrder(
        short kind, Vector2 pos, float angle, float speed, InfoBlob info, Entity creator, uint creatorId) =>
        Order(UnitType.BULLET, kind, pos, info) with
        {
            angle = angle,
            velocity = speed,
            creatorEntity = creator,
            creatorUnitId = creatorId,
        };
}
