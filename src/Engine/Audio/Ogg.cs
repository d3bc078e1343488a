using System.Buffers.Binary;

namespace Engine.Audio;

/// <summary>Ogg pages: a header, the sizes of the packets in steps of 255, then the packets.</summary>
static class Ogg
{
    const int HeaderSize = 27, PositionAt = 6, Continued = 255;

    /// <summary>The packets share one array: a piece of music has ten thousand of them.</summary>
    public static List<ArraySegment<byte>> Unpack(ReadOnlySpan<byte> file, out long endPosition)
    {
        List<ArraySegment<byte>> packets = [];
        var joined = new byte[file.Length];
        int start = 0, end = 0;
        endPosition = 0;
        while (!file.IsEmpty)
        {
            var header = Take(ref file, HeaderSize);
            if (!header.StartsWith("OggS"u8)) throw new InvalidDataException("It is not an Ogg file.");
            endPosition = BinaryPrimitives.ReadInt64LittleEndian(header[PositionAt..]);
            foreach (byte size in Take(ref file, header[^1]))
            {
                Take(ref file, size).CopyTo(joined.AsSpan(end));
                end += size;
                if (size == Continued) continue;
                packets.Add(new(joined, start, end - start));
                start = end;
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
