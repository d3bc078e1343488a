namespace Thornveil.MapEditor;

/// <summary>"objects.bin": a header, then the lists of extras, multi-cell objects, entities and markers. Little-endian.</summary>
static class ObjectsFile
{
    const int Version = 1;

    static ReadOnlySpan<byte> Magic => "TCO1"u8;

    public static byte[] Write(MapDocument document) => PackageFields.Write(writer =>
    {
        writer.Write(Magic);
        writer.Write(Version);
        WriteList(writer, document.Extras.Values, extra =>
        {
            writer.Write(extra.cellIndex);
            writer.WriteText(extra.extraType);
            writer.WriteBlock(extra.payload);
        });
        WriteList(writer, document.MultiTiles.Values, multi =>
        {
            writer.Write(multi.rootCellIndex);
            writer.Write(multi.itemId);
            writer.Write(multi.width);
            writer.Write(multi.height);
            writer.Write(multi.shape);
            writer.Write(multi.flipX);
            WriteList(writer, multi.occupiedCellIndices, writer.Write);
        });
        WriteList(writer, document.Entities, entity =>
        {
            writer.WriteText(entity.guid);
            writer.Write((byte)entity.kind);
            writer.Write(entity.typeId);
            writer.Write(entity.x);
            writer.Write(entity.y);
            writer.Write(entity.flipX);
            writer.WriteBlock(entity.payload);
        });
        WriteList(writer, document.Markers, marker =>
        {
            writer.WriteText(marker.guid);
            writer.Write((byte)marker.type);
            writer.Write(marker.i);
            writer.Write(marker.j);
            writer.WriteText(marker.name);
            writer.WriteBlock(marker.payload);
        });
    });

    public static void Read(byte[] bytes, MapDocument document)
    {
        var reader = new BinaryReader(new MemoryStream(bytes));
        if (!reader.ReadMagic(Magic) || reader.ReadInt32() != Version) throw new InvalidDataException("objects.bin 头信息错误");

        int maxPieces = document.CellCount, cellsLeft = document.CellCount;
        var extras = ReadList(reader, maxPieces, "附加数据", () => new TileExtraSnapshot
        {
            cellIndex = reader.ReadInt32(),
            extraType = reader.ReadText(),
            payload = reader.ReadBlock(),
        });
        var multiTiles = ReadList(reader, maxPieces, "跨格物件", () => new MultiTileSnapshot
        {
            rootCellIndex = reader.ReadInt32(),
            itemId = reader.ReadInt32(),
            width = reader.ReadInt16(),
            height = reader.ReadInt16(),
            shape = reader.ReadByte(),
            flipX = reader.ReadBoolean(),
            occupiedCellIndices = ReadOccupied(),
        });
        var entities = ReadList(reader, Math.Min(maxPieces, MapEditorConstants.MaxEntities), "实体", () => new MapEntitySnapshot
        {
            guid = reader.ReadText(),
            kind = (MapEntityKind)reader.ReadByte(),
            typeId = reader.ReadInt32(),
            x = reader.ReadSingle(),
            y = reader.ReadSingle(),
            flipX = reader.ReadBoolean(),
            payload = reader.ReadBlock(),
        });
        var markers = ReadList(reader, MapEditorConstants.MaxMarkers, "标记", () => new MapMarker
        {
            guid = reader.ReadText(),
            type = (MapMarkerType)reader.ReadByte(),
            i = reader.ReadInt32(),
            j = reader.ReadInt32(),
            name = reader.ReadText(),
            payload = reader.ReadBlock(),
        });

        if (reader.BytesLeft > 0) throw new InvalidDataException("objects.bin 存在未识别的尾部数据");
        document.ReplaceSparseData(extras, multiTiles, entities, markers);

        // Objects do not overlap, so all of them together cover no more cells than there are.
        List<int> ReadOccupied()
        {
            var occupied = ReadList(reader, cellsLeft, "占位格", reader.ReadInt32);
            cellsLeft -= occupied.Count;
            return occupied;
        }
    }

    static void WriteList<T>(BinaryWriter writer, IReadOnlyCollection<T> records, Action<T> writeRecord)
    {
        writer.Write(records.Count);
        foreach (var record in records) writeRecord(record);
    }

    /// <param name="most">A map of its size cannot hold more than this.</param>
    static List<T> ReadList<T>(BinaryReader reader, int most, string name, Func<T> readRecord)
    {
        // The list grows with the records that are really there, not by what the count promises.
        var records = new List<T>();
        int count = reader.ReadCount(MapPackageCodec.MaxSparseRecordCount, "objects.bin 记录数量非法");
        if (count > most) throw new InvalidDataException($"这张地图放不下 {count} 个{name}");
        while (records.Count < count) records.Add(readRecord());
        return records;
    }
}
