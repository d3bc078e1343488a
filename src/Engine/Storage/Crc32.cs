namespace Engine.Storage;

/// <summary>The checksum of zip and PNG files (IEEE 802.3).</summary>
public static class Crc32
{
    public static uint Of(ReadOnlySpan<byte> bytes) => System.IO.Hashing.Crc32.HashToUInt32(bytes);
}
