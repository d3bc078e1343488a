using System.Buffers.Binary;

namespace Thornveil.Network;

/// <summary>The players, piles and creatures in a copy of the world. Bullets are gone before it would matter.</summary>
static class UnitSnapshot
{
    /// <summary>A creature's info ends in its hit points, as a little-endian IEEE float unlike any other on the wire.</summary>
    const int HpAt = 60, CreatureInfoBytes = HpAt + sizeof(float);

    static EntityManager Entities => World.Default!.Entities;

    /// <summary>Including those that are only ordered: the room has been told of them already.</summary>
    /// <remarks>Without LINQ, whose generic code for structs would be compiled mid-frame.</remarks>
    public static List<EntitySpawnEntry> Take()
    {
        List<EntitySpawnEntry> entries = [];
        foreach (var unit in UnitManager.Instance.Units.Values)
            if (!Entities.Has<UnitDestroyComponent>(unit)) entries.Add(Of(unit));
        foreach (var record in UnitManager.Instance.Unborn) entries.Add(Of(record));
        entries.RemoveAll(entry => entry.UnitType == UnitType.BULLET);
        return entries;
    }

    public static C2H_EntitySpawn ToSpawn(EntitySpawnEntry entry) => new(
        entry.UnitId, entry.UnitType, entry.UnitKind, entry.Place, Angle: 0, Velocity: 0, CreatorUnitId: 0, entry.CreateType,
        entry is { UnitType: UnitType.CREATURE, Info.Length: CreatureInfoBytes } ? ReadCreature(entry) : entry.Info);

    public static EntitySpawnEntry Of(Entity unit)
    {
        int type = Entities.Get<UnitTypeComponent>(unit).type;
        uint id = Entities.Get<UnitIDComponent>(unit).id;
        var place = Entities.Get<Position>(unit).XY;
        var mount = Entities.GetOrDefault<MountableCreatureComponent>(unit);
        if (type == UnitType.PLAYER)
            Debug.Log($"[NetWorldInitSender] EntitySnapshot PLAYER uid-in-snapshot unitId={id} pos=({place.X:F2},{place.Y:F2})");
        return new(
            id, type, Entities.Get<UnitKindComponent>(unit).kind, place,
            Entities.Has<NatureCreatureComponent>(unit) ? CreateType.NatureCreate : CreateType.None,
            mount.isSaddled != 0 ? mount.saddleId : 0,
            type switch
            {
                UnitType.PLAYER => PlayerSpawnSnapshot.Of(Entities, unit).Write(),
                UnitType.ITEM => ItemBlob.Write(Entities.Get<ItemUnitComponent>(unit)),
                UnitType.CREATURE => WriteCreature(Entities.Get<CreatureInfomationComponent>(unit).hp, StatueOf(unit)),
                _ => default,
            });
    }

    static EntitySpawnEntry Of(UnitCreateBufferData record)
    {
        var entry = new EntitySpawnEntry(
            record.unitId, record.unitType, record.unitKind, record.unitPos,
            record.createType == CreateType.NatureCreate ? CreateType.NatureCreate : CreateType.None, SaddleId: 0, record.info);
        if (record.unitType != UnitType.CREATURE) return entry;

        var blob = CreatureBlob.Read(record.info);
        float hp = blob.Hp ?? ConfigManager.Instance.CreatureDataMap[UnitType.CREATURE + record.unitKind].Hp;
        return entry with { SaddleId = blob.SaddleId, Info = WriteCreature(hp, blob.Statue) };
    }

    static (byte, bool)? StatueOf(Entity creature) =>
        Entities.Has<PetrifiedStatueComponent>(creature) && Entities.TryGet(creature, out CreatureSpineComponent figure)
            ? ((byte)figure.loopAnima, figure.faceLeft)
            : null;

    static InfoBlob WriteCreature(float hp, (byte Pose, bool FaceLeft)? statue)
    {
        var bytes = new byte[CreatureInfoBytes];
        if (statue is (var pose, var faceLeft)) UnitManager.GetCreatureStatueCreateInfo(pose, faceLeft).Span.CopyTo(bytes);
        BinaryPrimitives.WriteSingleLittleEndian(bytes.AsSpan(HpAt), hp);
        return bytes;
    }

    static InfoBlob ReadCreature(EntitySpawnEntry entry)
    {
        float hp = BinaryPrimitives.ReadSingleLittleEndian(entry.Info.Span[HpAt..]);
        return new([.. entry.Info.Span[..HpAt], .. CreatureBlob.Write(hp, saddleId: entry.SaddleId).Span[HpAt..]]);
    }
}
