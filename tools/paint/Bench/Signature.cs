using System.Buffers.Binary;

namespace Workshop.Bench;

/// <summary>The note in a PNG file that says the workshop drew it. A file without it is somebody's own work and stays.</summary>
static class Signature
{
    /// <summary>The file's magic number and its header chunk, which must come first.</summary>
    const int HeaderLength = 33;

    static ReadOnlySpan<byte> Note => "tEXtSoftware\0Thornveil workshop"u8;

    public static bool MayOverwrite(string file) => !File.Exists(file) || File.ReadAllBytes(file).AsSpan().IndexOf(Note) >= 0;

    public static byte[] Sign(ReadOnlySpan<byte> png) =>
    [
        .. png[..HeaderLength],
        .. BigEndian((uint)Note.Length - 4), .. Note, .. BigEndian(Checksum(Note)),
        .. png[HeaderLength..],
    ];

    static byte[] BigEndian(uint value)
    {
        var bytes = new byte[4];
        BinaryPrimitives.WriteUInt32BigEndian(bytes, value);
        return bytes;
    }

    static uint Checksum(ReadOnlySpan<byte> bytes)
    {
        const uint Polynomial = 0xEDB88320;
        uint sum = uint.MaxValue;
        foreach (byte value in bytes)
        {
            sum ^= value;
            for (int bit = 0; bit < 8; bit++) sum = sum >> 1 ^ (sum & 1) * Polynomial;
        }
        return ~sum;
    }
}
