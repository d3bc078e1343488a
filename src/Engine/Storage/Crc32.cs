namespace Engine.Storage;

/// <summary>The checksum of zip and PNG files (IEEE 802.3).</summary>
public static class Crc32
{
    const uint Polynomial = 0xEDB88320;

    static readonly uint[] Remainders = [.. Enumerable.Range(0, 256).Select(RemainderOf)];

    public static uint Of(ReadOnlySpan<byte> bytes)
    {
        uint sum = uint.MaxValue;
        foreach (byte next in bytes) sum = Remainders[(byte)sum ^ next] ^ (sum >> 8);
        return ~sum;
    }

    static uint RemainderOf(int value)
    {
        uint rest = (uint)value;
        for (int bit = 0; bit < 8; bit++) rest = (rest >> 1) ^ ((rest & 1) * Polynomial);
        return rest;
    }
}
