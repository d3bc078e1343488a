using System.Buffers.Binary;
using System.Text;

namespace Vesk.Utils;

/// <summary>Single values as saves and messages hold them: big-endian, UTF-8, and floats as <see cref="PackedFloat"/>.</summary>
public static class BitUtil
{
    public static byte[] GetBytes(int value) => BigEndian(value);
    public static byte[] GetBytes(uint value) => BigEndian(value);
    public static byte[] GetBytes(long value) => BigEndian(value);
    public static byte[] GetBytes(short value) => BigEndian(value);
    public static byte[] GetBytes(float value) => BigEndian(PackedFloat.Pack(value));

    /// <summary>The text alone, without a count.</summary>
    public static byte[] GetBytes(string text) => Encoding.UTF8.GetBytes(text);

    public static int ConvertToInt(ReadOnlySpan<byte> bytes) => BinaryPrimitives.ReadInt32BigEndian(bytes);
    public static uint ConvertToUInt(ReadOnlySpan<byte> bytes) => BinaryPrimitives.ReadUInt32BigEndian(bytes);
    public static long ConvertToLong(ReadOnlySpan<byte> bytes) => BinaryPrimitives.ReadInt64BigEndian(bytes);
    public static short ConvertToShort(ReadOnlySpan<byte> bytes) => BinaryPrimitives.ReadInt16BigEndian(bytes);
    public static float ConvertToFloat(ReadOnlySpan<byte> bytes) => PackedFloat.Unpack(ConvertToUInt(bytes));
    public static string ConvertToString(ReadOnlySpan<byte> bytes) => Encoding.UTF8.GetString(bytes);

    static byte[] BigEndian<T>(T value) where T : IBinaryInteger<T>
    {
        var bytes = new byte[value.GetByteCount()];
        value.WriteBigEndian(bytes);
        return bytes;
    }
}
