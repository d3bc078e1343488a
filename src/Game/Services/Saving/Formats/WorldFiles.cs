using static Thornveil.SaveConst;

namespace Thornveil;

/// <summary>The small files of a world: its record, the spawn points and the ground line.</summary>
static class WorldFiles
{
    /// <summary>Stamped with the present time.</summary>
    public static byte[] EncodeInfo(WorldInfo info) => BytePackage.Encode(file =>
    {
        file.WriteUInt(info.seed);
        file.WriteByte(info.difficult);
        file.WriteUInt(info.mapType);
        file.WriteFloat(info.worldTime);
        file.WriteShort(info.worldGroundI);
        file.WriteInt(DateTimeUtils.DateTimeToTimestampReturnInt(DateTime.UtcNow));
    });

    public static WorldInfo DecodeInfo(BytePackage file, string worldName) => new()
    {
        worldName = worldName,
        seed = file.ReadUInt(),
        difficult = file.ReadByte(),
        mapType = file.ReadUInt(),
        worldTime = file.ReadFloat(),
        worldGroundI = file.ReadShort(),
        saveTime = file.ReadInt(),
    };

    public static byte[] EncodeSpawnPoints(SortedDictionary<long, Vector2> tiles) =>
        SaveFile.FromRecords(tiles, BIRTHPOS_EACH_BYTE_COUNT, (file, entry) =>
        {
            file.WriteLong(entry.Key);
            file.WriteFloat(entry.Value.X);
            file.WriteFloat(entry.Value.Y);
        });

    public static SortedDictionary<long, Vector2> DecodeSpawnPoints(byte[] file)
    {
        var tiles = new SortedDictionary<long, Vector2>();
        foreach (var record in SaveFile.Records(file, BIRTHPOS_EACH_BYTE_COUNT))
            tiles[record.ReadLong()] = new(record.ReadFloat(), record.ReadFloat());
        return tiles;
    }

    public static byte[] EncodeGroundHeights(ushort[] rows) =>
        SaveFile.FromRecords(rows, GROUND_HEIGHT_EACH_BYTE_COUNT, (file, row) => file.WriteShort((short)row));

    public static void DecodeGroundHeights(byte[] bytes, ushort[] rows)
    {
        var file = new BytePackage(bytes);
        foreach (ref ushort row in rows.AsSpan()) row = (ushort)file.ReadShort();
    }
}
