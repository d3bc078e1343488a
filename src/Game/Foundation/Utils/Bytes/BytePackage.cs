using System.Buffers.Binary;
using System.Text;

namespace Vesk.Utils;

/// <summary>
/// The codec of saves, messages and tile records: values one after the other, without tags, read in the order written.
/// Write with <see cref="BeginWrite"/>, the values, <see cref="EndWrite"/>. Reading never throws: past the end of the
/// bytes every read gives its default and sets <see cref="Failed"/>, so read a whole record and ask once.
/// </summary>
public sealed class BytePackage(byte[]? inputArray = null)
{
    /// <summary>The most that fits into the info of a unit's create request.</summary>
    public const int FixedListCapacity = 510;

    const int FirstCapacity = 64;

    byte[] byteArray = inputArray ?? [];
    byte[] byteList = [];
    int written;

    /// <summary>How many bytes at the end of the array do not belong to what is being read.</summary>
    int foreignTail;

    public bool IsEmpty => byteArray.Length == 0;

    /// <summary>The offset of the next read.</summary>
    public int PointerIndex { get; set; }

    /// <summary>Bytes not yet read.</summary>
    public int Remaining => PointerIndex < 0 ? 0 : Math.Max(0, byteArray.Length - foreignTail - PointerIndex);

    /// <summary>A read since <see cref="BeginRead"/> asked for bytes that are not there.</summary>
    public bool Failed { get; private set; }

    /// <summary>The bytes written since <see cref="BeginWrite"/>; valid until the next write.</summary>
    public ReadOnlySpan<byte> Written => byteList.AsSpan(0, written);

    /// <summary>The bytes of one record, in one go.</summary>
    public static byte[] Encode(Action<BytePackage> write)
    {
        var package = new BytePackage();
        write(package);
        return package.Written.ToArray();
    }

    public void BeginWrite() => written = 0;

    public void WriteInt(int value) => BinaryPrimitives.WriteInt32BigEndian(Append(sizeof(int)), value);
    public void WriteUInt(uint value) => BinaryPrimitives.WriteUInt32BigEndian(Append(sizeof(uint)), value);
    public void WriteLong(long value) => BinaryPrimitives.WriteInt64BigEndian(Append(sizeof(long)), value);
    public void WriteShort(short value) => BinaryPrimitives.WriteInt16BigEndian(Append(sizeof(short)), value);
    public void WriteByte(byte value) => Append(1)[0] = value;
    public void WriteBool(bool value) => WriteByte(value ? (byte)1 : (byte)0);
    public void WriteFloat(float value) => WriteUInt(PackedFloat.Pack(value));

    public void WriteString(string? text)
    {
        text ??= "";
        int count = Encoding.UTF8.GetByteCount(text);
        WriteInt(count);
        Encoding.UTF8.GetBytes(text, Append(count));
    }

    /// <summary>The count, then the bytes.</summary>
    public void WriteNativeArray(ReadOnlySpan<byte> bytes)
    {
        WriteInt(bytes.Length);
        WriteBytes(bytes);
    }

    /// <summary>The bytes alone, without a count.</summary>
    public void WriteBytes(ReadOnlySpan<byte> bytes) => bytes.CopyTo(Append(bytes.Length));

    /// <summary>What was written becomes the package's bytes.</summary>
    public void EndWrite()
    {
        byteArray = Written.ToArray();
        foreignTail = 0;
        written = 0;
    }

    /// <summary>The package's own bytes, not a copy.</summary>
    public byte[] ToNativeArray() => byteArray;

    /// <summary>A copy for the info of a unit's create request.</summary>
    public byte[] ToFixedListByte512() => byteArray.Length <= FixedListCapacity
        ? [.. byteArray]
        : throw new InvalidOperationException($"{byteArray.Length} bytes do not fit into {FixedListCapacity}.");

    public void BeginRead(int pointerIndex = 0)
    {
        PointerIndex = pointerIndex;
        foreignTail = 0;
        Failed = false;
    }

    /// <summary>Goes on to other bytes, so that reading many records does not take a package for each.</summary>
    public void BeginRead(ArraySegment<byte> bytes, int pointerIndex)
    {
        byteArray = bytes.Array ?? [];
        BeginRead(bytes.Offset + pointerIndex);
        foreignTail = byteArray.Length - bytes.Offset - bytes.Count;
    }

    public int ReadInt() => Take(sizeof(int), out var bytes) ? BitUtil.ConvertToInt(bytes) : 0;
    public uint ReadUInt() => (uint)ReadInt();
    public long ReadLong() => Take(sizeof(long), out var bytes) ? BitUtil.ConvertToLong(bytes) : 0;
    public short ReadShort() => Take(sizeof(short), out var bytes) ? BitUtil.ConvertToShort(bytes) : default;
    public byte ReadByte() => Take(1, out var bytes) ? bytes[0] : default;
    public bool ReadBool() => ReadByte() != 0;
    public float ReadFloat() => PackedFloat.Unpack(ReadUInt());
    public string ReadString() => BitUtil.ConvertToString(ReadByteArray());

    /// <summary>A count and that many bytes, as a view. An impossible count reads as empty.</summary>
    public ReadOnlySpan<byte> ReadByteArray() => ReadBytes(ReadInt());

    /// <summary>The next bytes as a view; empty when there are fewer.</summary>
    public ReadOnlySpan<byte> ReadBytes(int count) => Take(count, out var bytes) ? bytes : [];

    Span<byte> Append(int count)
    {
        if (count > byteList.Length - written)
            Array.Resize(ref byteList, Math.Max(written + count, Math.Max(FirstCapacity, 2 * byteList.Length)));
        written += count;
        return byteList.AsSpan(written - count, count);
    }

    bool Take(int count, out ReadOnlySpan<byte> bytes)
    {
        if (count < 0 || PointerIndex < 0 || count > byteArray.Length - foreignTail - PointerIndex)
        {
            // Whatever follows a broken value would be read out of step, so nothing follows.
            PointerIndex = byteArray.Length;
            Failed = true;
            bytes = [];
            return false;
        }
        bytes = byteArray.AsSpan(PointerIndex, count);
        PointerIndex += count;
        return true;
    }
}
