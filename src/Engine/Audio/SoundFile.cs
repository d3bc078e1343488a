using System.Buffers.Binary;
using Engine.Resources;

namespace Engine.Audio;

/// <summary>An Ogg Opus file, kept packed; every voice decodes it as it plays. Load it with <c>Assets.Load</c>.</summary>
public sealed class SoundFile : IUnloadable
{
    public const int SampleRate = 48_000;

    const int HeaderPackets = 2;

    SoundFile(List<ArraySegment<byte>> packets, long endPosition)
    {
        if (packets is not [{ Count: >= 19 } head, _, ..] || !head.AsSpan().StartsWith("OpusHead"u8) || head[9] is not (1 or 2))
            throw new InvalidDataException("It is not a mono or stereo Opus file.");
        Channels = head[9];
        PreSkip = BinaryPrimitives.ReadUInt16LittleEndian(head.AsSpan(10));
        Frames = (int)Math.Clamp(endPosition - PreSkip, 0, int.MaxValue);
        Packets = packets[HeaderPackets..];
    }

    public int Channels { get; }

    /// <summary>Samples per channel, exactly as they were encoded.</summary>
    public int Frames { get; }

    public float Seconds => (float)Frames / SampleRate;

    /// <summary>How many frames the decoder gives before the sound begins.</summary>
    internal int PreSkip { get; }

    internal List<ArraySegment<byte>> Packets { get; }

    /// <summary>All of it at once, left and right, as a voice would play it.</summary>
    public Vector2[] Decode()
    {
        var decoder = new SoundDecoder(this);
        return [.. Enumerable.Range(0, Frames).Select(frame => decoder[frame])];
    }

    /// <summary>Null, and logged, for a damaged file.</summary>
    public static SoundFile? Read(string file)
    {
        try
        {
            return new(Ogg.Unpack(File.ReadAllBytes(file), out long endPosition), endPosition);
        }
        catch (InvalidDataException e)
        {
            Log.WarningOnce($"[SoundFile] {file}: {e.Message}");
            return null;
        }
    }
}
