using System.Buffers.Binary;
using System.Text;

namespace Vesk.Utils;

/// <summary>
/// A growing buffer with a read and a write position. Big-endian like <see cref="BytePackage"/>, but its floats are
/// IEEE 754, so the two never share a stream. A read beyond the written bytes throws. Only writes are locked.
/// Only the quests' file is made with it: all other saves and messages are written with <see cref="BytePackage"/>.
/// </summary>
public sealed class ByteBuffer : IDisposable
{
    readonly bool autoDiscardReadBytesWhenExpansion;
    readonly Lock writing = new();
    byte[] buf;
    int readIndex;
    int writeIndex;

    public ByteBuffer(int capacity, bool autoDiscardReadBytesWhenExpansion = false)
    {
        buf = new byte[capacity];
        this.autoDiscardReadBytesWhenExpansion = autoDiscardReadBytesWhenExpansion;
    }

    /// <summary>Over the caller's array itself, all of it unread.</summary>
    public ByteBuffer(byte[] bytes)
    {
        buf = bytes;
        writeIndex = bytes.Length;
    }

    public static ByteBuffer Allocate(int capacity, bool autoDiscardReadBytesWhenExpansion = false) =>
        new(capacity, autoDiscardReadBytesWhenExpansion);

    public static ByteBuffer Allocate(byte[] bytes) => new(bytes);

    public ByteBuffer WriteBytes(byte[] bytes, int startIndex, int endIndex) => Append(Range(bytes, startIndex, endIndex));
    public ByteBuffer WriteBytes(byte[] bytes, int length) => WriteBytes(bytes, 0, length);
    public ByteBuffer WriteBytes(byte[] bytes) => Append(bytes);

    /// <summary>All written bytes of the other buffer, unless it has been read to its end.</summary>
    public ByteBuffer Write(ByteBuffer? buffer) => buffer?.ReadableBytes() > 0 ? Append(buffer.GetWriteBytes()) : this;

    public ByteBuffer WriteByte(byte value) => AppendNumber(value);
    public ByteBuffer WriteShort(short value) => AppendNumber(value);
    public ByteBuffer WriteUshort(ushort value) => AppendNumber(value);
    public ByteBuffer WriteInt(int value) => AppendNumber(value);
    public ByteBuffer WriteUint(uint value) => AppendNumber(value);
    public ByteBuffer WriteLong(long value) => AppendNumber(value);
    public ByteBuffer WriteUlong(ulong value) => AppendNumber(value);
    public ByteBuffer WriteFloat(float value) => AppendNumber(BitConverter.SingleToInt32Bits(value));
    public ByteBuffer WriteDouble(double value) => AppendNumber(BitConverter.DoubleToInt64Bits(value));
    public ByteBuffer WriteBool(bool value) => WriteByte(value ? (byte)1 : (byte)0);
    public ByteBuffer WriteString(string text) => WriteInt(Encoding.UTF8.GetByteCount(text)).Append(BitUtil.GetBytes(text));

    /// <summary>Overwrites in place; the write position stays.</summary>
    public ByteBuffer ModifyBytes(int modifyIndex, byte[] bytes, int startIndex = 0, int endIndex = int.MaxValue)
    {
        var range = Range(bytes, startIndex, endIndex);
        Enlarge(modifyIndex + range.Length);
        range.CopyTo(buf.AsSpan(modifyIndex));
        return this;
    }

    public byte ReadByte() => Take(1)[0];
    public short ReadShort() => BitUtil.ConvertToShort(Take(sizeof(short)));
    public ushort ReadUshort() => (ushort)ReadShort();
    public int ReadInt() => BitUtil.ConvertToInt(Take(sizeof(int)));
    public uint ReadUint() => (uint)ReadInt();
    public long ReadLong() => BitUtil.ConvertToLong(Take(sizeof(long)));
    public ulong ReadUlong() => (ulong)ReadLong();
    public float ReadFloat() => BitConverter.Int32BitsToSingle(ReadInt());
    public double ReadDouble() => BitConverter.Int64BitsToDouble(ReadLong());
    public bool ReadBool() => ReadByte() != 0;
    public string ReadString() => BitUtil.ConvertToString(Take(ReadInt()));

    /// <summary>The next bytes in the machine's order, as <see cref="BitConverter"/> wants a number.</summary>
    public byte[] Read(int len) => Flip(Take(len).ToArray());

    /// <summary>Turns the stream's order into the machine's, or back, in place.</summary>
    public static byte[] Flip(byte[] bytes)
    {
        if (BitConverter.IsLittleEndian) Array.Reverse(bytes);
        return bytes;
    }

    /// <param name="len">-1 for all that is unread.</param>
    public byte[] ReadBytes(int len) => Take(len == -1 ? ReadableBytes() : len).ToArray();

    public void ReadToBytes(byte[] disbytes, int disStart, int disLen) => Take(disLen).CopyTo(disbytes.AsSpan(disStart));
    public ushort GetUshort(int getIndex) => BinaryPrimitives.ReadUInt16BigEndian(buf.AsSpan(getIndex));

    public int ReadableBytes() => writeIndex - readIndex;
    public int WriteableBytes() => buf.Length - writeIndex;
    public int GetReadIndex() => readIndex;
    public int GetWriteIndex() => writeIndex;
    public void SetReadIndex(int index) => readIndex = index < 0 ? readIndex : index;
    public void ReadIndexAdd(int v) => SetReadIndex(readIndex + v);
    public void ReadIndexSub(int v) => SetReadIndex(readIndex - v);

    public byte[] GetWriteBytes() => buf[..writeIndex];
    public byte[] GetWholeBytes() => [.. buf];

    /// <summary>Null when nothing of the range lies inside the buffer.</summary>
    public byte[]? GetBytes(int start, int end) =>
        Range(buf, Math.Max(start, 0), end) is { IsEmpty: false } range ? range.ToArray() : null;

    /// <summary>Moves the unread bytes to the front.</summary>
    public void DiscardReadBytes()
    {
        Range(buf, readIndex, buf.Length).CopyTo(buf);
        writeIndex = Math.Max(0, ReadableBytes());
        readIndex = 0;
    }

    public void Clear(bool newByteArray = false)
    {
        readIndex = 0;
        writeIndex = 0;
        if (newByteArray) buf = new byte[buf.Length];
    }

    public void Dispose()
    {
        buf = [];
        readIndex = 0;
        writeIndex = 0;
    }

    ByteBuffer AppendNumber<T>(T value) where T : IBinaryInteger<T>
    {
        Span<byte> bytes = stackalloc byte[value.GetByteCount()];
        value.WriteBigEndian(bytes);
        return Append(bytes);
    }

    ByteBuffer Append(ReadOnlySpan<byte> bytes)
    {
        lock (writing)
        {
            if (autoDiscardReadBytesWhenExpansion && WriteableBytes() < bytes.Length) DiscardReadBytes();
            Enlarge(writeIndex + bytes.Length);
            bytes.CopyTo(buf.AsSpan(writeIndex));
            writeIndex += bytes.Length;
        }
        return this;
    }

    ReadOnlySpan<byte> Take(int count)
    {
        var bytes = buf.AsSpan(0, writeIndex).Slice(readIndex, count);
        readIndex += count;
        return bytes;
    }

    void Enlarge(int needed)
    {
        if (needed <= buf.Length) return;
        int doubled = 2 * RoundCapacity(buf.Length);
        Array.Resize(ref buf, needed <= doubled ? doubled : 2 * RoundCapacity(needed));
    }

    static int RoundCapacity(int size) => size <= 2 ? 2 : Math.Max(8, (int)BitOperations.RoundUpToPowerOf2((uint)size));

    static ReadOnlySpan<byte> Range(byte[] bytes, int start, int end)
    {
        end = Math.Min(end, bytes.Length);
        return start >= 0 && start < end ? bytes.AsSpan(start..end) : [];
    }
}
