using System.Buffers.Binary;

namespace Engine.Audio;

/// <summary>Ogg pages: a header, the sizes of the packets in steps of 255, then the packets.</summary>
static class Ogg
{
    const int HeaderSize = 27, PositionAt = 6, Continued = 255;

    public static List<byte[]> Unpack(ReadOnlySpan<byte> file, out long endPosition)
    {
        List<byte[]> packets = [];
        List<byte> packet = [];
        endPosition = 0;
        while (!file.IsEmpty)
        {
            var header = Take(ref file, HeaderSize);
            if (!header.StartsWith("OggS"u8)) throw new InvalidDataException("It is no Ogg file.");
            endPosition = BinaryPrimitives.ReadInt64LittleEndian(header[PositionAt..]);
            foreach (byte size in Take(ref file, header[^1]))
            {
                packet.AddRange(Take(ref file, size));
                if (size == Continued) continue;
                packets.Add([.. packet]);
                packet.Clear();
            }
        }
        return packets;
    }

    static ReadOnlySpan<byte> Take(scoped ref ReadOnlySpan<byte> rest, int count)
    {
        if (count > rest.Length) throw new InvalidDataException("It ends in the middle of a page.");
        var taken = rest[..count];
        rest = rest[count..];
        return taken;
    }
}
