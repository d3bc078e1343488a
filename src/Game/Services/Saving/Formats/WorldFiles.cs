using static Thornveil.SaveConst;

namespace Thornveil;

/// <summary>The small files of a world: its record, the spawn points and the ground line.</summary>
static class WorldFiles
{
    /// <summary>A world time of 0 says "not generated yet".</summary>
    public const float MinPlayedTime = 0.001f;

    /// <summary>Thirty years; more is a number that was damaged.</summary>
    const float LongestPlayedTime = 1e9f;

    const int InfoLength = 19;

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

    /// <summary>The record of a world that has yet to be generated knows no ground.</summary>
    public static bool IsOfSave(string folder)
    {
        using var file = ArchiveFile.TryOpen(Path.Combine(folder, worldSavName));
        var bytes = new byte[InfoLength + 1];
        return ArchiveFile.Read(file, bytes, offset: 0) == InfoLength && DecodeInfo(new(bytes), "").worldGroundI > 0;
    }

    /// <summary>A world that has cells has been played, whatever this file says.</summary>
    public static WorldInfo ReadInfo(string folder, bool hasBeenPlayed, out bool isDamaged)
    {
        string path = Path.Combine(folder, worldSavName);
        byte[] bytes = ArchiveFile.ReadRequired(path, most: InfoLength + 1);
        var info = DecodeInfo(new(bytes), Path.GetFileName(folder));
        bool hasSoundTime = info.worldTime is > 0 and < LongestPlayedTime || (info.worldTime == 0 && !hasBeenPlayed);
        isDamaged = bytes.Length != InfoLength || !hasSoundTime;
        if (!isDamaged) return info;

        SaveDamage.Note(path);
        float played = Math.Abs(info.worldTime) < LongestPlayedTime ? Math.Abs(info.worldTime) : 0;
        return info with
        {
            worldTime = hasBeenPlayed ? Math.Max(played, MinPlayedTime) : 0,
            saveTime = ArchiveFile.LastWrittenIn(folder),
        };
    }

    static WorldInfo DecodeInfo(BytePackage file, string worldName) => new()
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
        ArchiveFile.FromRecords(tiles, BIRTHPOS_EACH_BYTE_COUNT, (file, entry) =>
        {
            file.WriteLong(entry.Key);
            file.WriteFloat(entry.Value.X);
            file.WriteFloat(entry.Value.Y);
        });

    public static SortedDictionary<long, Vector2> ReadSpawnPoints(string path, TileGrid grid)
    {
        var tiles = new SortedDictionary<long, Vector2>();
        var records = ArchiveFile.ReadRecords(
            path, BIRTHPOS_EACH_BYTE_COUNT,
            record => (Player: record.ReadLong(), Tile: new Vector2(record.ReadFloat(), record.ReadFloat())),
            isSound: entry => IsNear(grid, entry.Tile) && entry.Tile == Vector2.Round(entry.Tile) && entry.Tile.Y >= 0);
        foreach (var (player, tile) in records) tiles[player] = tile;
        return tiles;
    }

    /// <summary>Things do fly over the world's edge, but not far.</summary>
    public static bool IsNear(TileGrid grid, Vector2 place) => place.Length() < 2 * (grid.Width + grid.Height);

    public static byte[] EncodeGroundHeights(ushort[] rows) =>
        ArchiveFile.FromRecords(rows, GROUND_HEIGHT_EACH_BYTE_COUNT, (file, row) => file.WriteShort((short)row));

    /// <summary>What the file lacks is taken from the cells.</summary>
    public static void ReadGroundHeights(string path, TileGrid grid, ushort[] rows)
    {
        byte[] bytes = ArchiveFile.ReadRequired(path);
        if (bytes.Length != rows.Length * GROUND_HEIGHT_EACH_BYTE_COUNT) SaveDamage.Note(path);
        var file = new BytePackage(bytes);
        for (int column = 0; column < rows.Length; column++)
        {
            rows[column] = (ushort)file.ReadShort();
            if (!file.Failed && rows[column] < grid.Height) continue;
            SaveDamage.Note(path);
            rows[column] = Mending.GroundRowOf(grid, column);
        }
    }
}
