namespace Thornveil.Network;

/// <summary>
/// Writes and reads every message by its one layout, so the two cannot disagree. While writing, each operation takes the
/// value; while reading, it returns what the payload holds. No count is believed: a message that is short or breaks a rule
/// of its layout fails as a whole.
/// </summary>
public sealed class MessageCodec
{
    /// <summary>Of a field of bytes, whose length travels in one. What is longer is cut.</summary>
    public const int MaxBytes = byte.MaxValue;

    readonly BytePackage package = new();
    ArraySegment<byte> beingRead;
    bool isReading, isBroken;

    /// <summary>How long the rows of the list that is being read can be. Older games wrote shorter ones.</summary>
    public int RowBytes { get; private set; }

    /// <summary>Of the row that is being read.</summary>
    public int RowIndex { get; private set; }

    /// <summary>Of the payload that is being read.</summary>
    public int Length => beingRead.Count;

    /// <summary>The bytes that are not read yet; none while writing.</summary>
    public int Unread => isReading ? package.Remaining : 0;

    /// <summary>Rules need only be checked while this holds: a payload is being read, and is sound so far.</summary>
    public bool IsChecking => isReading && !isBroken && !package.Failed;

    /// <summary>Why the last payload was refused, if its layout has said so.</summary>
    public string? Fault { get; private set; }

    /// <summary>Valid until the next message is written.</summary>
    public ReadOnlySpan<byte> Write<T>(in T message) where T : struct, ILayout<T>
    {
        isReading = false;
        RowBytes = int.MaxValue;
        package.BeginWrite();
        package.WriteBytes(Catalogue.MarkOf<T>().Head);
        message.Layout(this);
        return package.Written;
    }

    public bool TryRead<T>(ArraySegment<byte> payload, out T message) where T : struct, ILayout<T>
    {
        var head = Catalogue.MarkOf<T>().Head;
        isReading = true;
        isBroken = !payload.AsSpan().StartsWith(head);
        RowBytes = int.MaxValue;
        Fault = null;
        beingRead = payload;
        package.BeginRead(payload, head.Length);
        message = default(T).Layout(this);
        if (isBroken || package.Failed) message = default;
        return !isBroken && !package.Failed;
    }

    public byte Field(byte value) => Pass(value, static p => p.ReadByte(), static (p, v) => p.WriteByte(v));
    public bool Field(bool value) => Pass(value, static p => p.ReadBool(), static (p, v) => p.WriteBool(v));
    public short Field(short value) => Pass(value, static p => p.ReadShort(), static (p, v) => p.WriteShort(v));
    public ushort Field(ushort value) => (ushort)Field((short)value);
    public int Field(int value) => Pass(value, static p => p.ReadInt(), static (p, v) => p.WriteInt(v));
    public uint Field(uint value) => (uint)Field((int)value);
    public long Field(long value) => Pass(value, static p => p.ReadLong(), static (p, v) => p.WriteLong(v));
    public float Field(float value) => Pass(value, static p => p.ReadFloat(), static (p, v) => p.WriteFloat(v));
    public Vector2 Field(Vector2 value) => new(Field(value.X), Field(value.Y));
    public string Field(string value) => Pass(value, static p => p.ReadString(), static (p, v) => p.WriteString(v));
    public byte[] Field(byte[] value) => Field(value, LengthOf(value));
    public InfoBlob Field(InfoBlob value) => Field(value, LengthOf(value.Span));

    // The two halves of a field of bytes, for a layout that has a rule about its length.
    public int LengthOf(ReadOnlySpan<byte> bytes) => Field((byte)Math.Min(bytes.Length, MaxBytes));

    public byte[] Field(byte[] value, int length)
    {
        if (isReading) return package.ReadBytes(length).ToArray();
        package.WriteBytes(value.AsSpan(0, length));
        return value;
    }

    public InfoBlob Field(InfoBlob value, int length)
    {
        if (isReading) return new(package.ReadBytes(length));
        package.WriteBytes(value.Span[..length]);
        return value;
    }

    /// <summary>An unsigned count of two bytes, for a layout that has a rule about it.</summary>
    public int CountOf<T>(IReadOnlyList<T>? rows) => Field(checked((ushort)(rows?.Count ?? 0)));

    /// <summary>A count of two bytes, and that many rows.</summary>
    public IReadOnlyList<T> Rows<T>(IReadOnlyList<T> rows) where T : struct, ILayout<T> => Rows(rows, Count(rows));

    /// <summary>A count of one byte, and that many rows.</summary>
    public IReadOnlyList<T> FewRows<T>(IReadOnlyList<T> rows) where T : struct, ILayout<T> =>
        Rows(rows, Field(checked((byte)(rows?.Count ?? 0))));

    /// <summary>Rows whose number the layout knows.</summary>
    public IReadOnlyList<T> Rows<T>(IReadOnlyList<T> rows, int count) where T : struct, ILayout<T> =>
        Repeat(rows, count, static (c, row) => row.Layout(c));

    public IReadOnlyList<uint> Rows(IReadOnlyList<uint> ids) => Repeat(ids, Count(ids), static (c, id) => c.Field(id));

    public IReadOnlyList<ushort> Rows(IReadOnlyList<ushort> values, int count) =>
        Repeat(values, count, static (c, v) => c.Field(v));

    /// <summary>For a payload that another codec makes, id and all.</summary>
    public byte[] Whole(byte[] payload)
    {
        if (isReading) return beingRead.ToArray();
        package.WriteBytes(payload.AsSpan(1));
        return payload;
    }

    /// <summary>Whether a tail that older games left out is there. It is always written.</summary>
    public bool Has(int bytes) => !isReading || package.Remaining >= bytes;

    /// <summary>Whether what is read is of a form that is no longer written, and has exactly this many bytes left.</summary>
    public bool HasOnly(int bytes) => isReading && package.Remaining == bytes;

    /// <summary>The payload breaks a rule of its layout. Only the first fault counts.</summary>
    public void Refuse(string? fault = null)
    {
        if (!IsChecking) return;
        isBroken = true;
        Fault = fault;
    }

    T Pass<T>(T value, Func<BytePackage, T> read, Action<BytePackage, T> write)
    {
        if (isReading) return read(package);
        write(package, value);
        return value;
    }

    int Count<T>(IReadOnlyList<T>? rows)
    {
        short count = checked((short)(rows?.Count ?? 0));
        return Math.Max(0, (int)Field(count));
    }

    IReadOnlyList<T> Repeat<T>(IReadOnlyList<T> rows, int count, Func<MessageCodec, T, T> pass) where T : struct
    {
        if (!isReading)
        {
            for (int row = 0; row < count; row++) pass(this, rows[row]);
            return rows;
        }

        if (!IsChecking || count <= 0) return [];
        RowBytes = package.Remaining / count;

        // No row is shorter than a byte, so reading fails before it would need more.
        var read = new T[Math.Min(count, package.Remaining + 1)];
        for (RowIndex = 0; RowIndex < read.Length && IsChecking; RowIndex++) read[RowIndex] = pass(this, default);
        return read;
    }
}
