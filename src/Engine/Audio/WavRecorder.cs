using System.Runtime.InteropServices;
using System.Text;

namespace Engine.Audio;

/// <summary>Writes what would be heard to a WAV file, 16-bit stereo, in step with the frames.</summary>
public sealed class WavRecorder : IAudioOutput
{
    const int HeaderSize = 44, BytesAFrame = 4, BlockFrames = 512;

    readonly FileStream file;

    public WavRecorder(string path)
    {
        // Without a buffer, a full disk is met where the samples are written and not on the way out.
        file = new(path, FileMode.Create, FileAccess.Write, FileShare.Read, bufferSize: 0);
        WriteHeader(0);
    }

    /// <exception cref="StartException">The file takes no more; what it has so far stays playable.</exception>
    public bool Advance(int frames)
    {
        Span<Vector2> buffer = stackalloc Vector2[BlockFrames];
        Span<short> samples = stackalloc short[2 * BlockFrames];
        for (; frames > 0; frames -= BlockFrames)
        {
            var block = buffer[..Math.Min(frames, BlockFrames)];
            Mixer.Mix(block);
            for (int at = 0; at < block.Length; at++)
            {
                samples[2 * at] = (short)(block[at].X * short.MaxValue);
                samples[2 * at + 1] = (short)(block[at].Y * short.MaxValue);
            }
            Append(MemoryMarshal.AsBytes(samples[..(2 * block.Length)]));
        }
        return true;
    }

    public void Dispose()
    {
        try
        {
            file.Position = 0;
            WriteHeader((int)file.Length - HeaderSize);
        }
        catch (IOException e)
        {
            Log.Error($"The recording {file.Name} could not be finished: {e.Message}");
        }
        file.Dispose();
    }

    void Append(ReadOnlySpan<byte> samples)
    {
        try
        {
            file.Write(samples);
        }
        // .NET reports a file that has reached the system's size limit as an argument out of range.
        catch (Exception e) when (e is IOException or ArgumentOutOfRangeException)
        {
            throw new StartException($"Nothing more can be written to \"{file.Name}\": {e.Message}", e);
        }
    }

    void WriteHeader(int dataSize)
    {
        const short PlainSamples = 1, Channels = 2, BitsASample = 16;
        using var header = new BinaryWriter(file, Encoding.ASCII, leaveOpen: true);
        header.Write("RIFF"u8);
        header.Write(HeaderSize - 8 + dataSize);
        header.Write("WAVEfmt "u8);
        header.Write(16);
        header.Write(PlainSamples);
        header.Write(Channels);
        header.Write(SoundFile.SampleRate);
        header.Write(SoundFile.SampleRate * BytesAFrame);
        header.Write((short)BytesAFrame);
        header.Write(BitsASample);
        header.Write("data"u8);
        header.Write(dataSize);
    }
}
