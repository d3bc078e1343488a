namespace Engine.Audio;

/// <summary>Writes what would be heard to a WAV file, 16-bit stereo, in step with the frames.</summary>
public sealed class WavRecorder : IAudioOutput
{
    const int HeaderSize = 44, BytesAFrame = 4, BlockFrames = 512;

    readonly BinaryWriter file;

    public WavRecorder(string path)
    {
        file = new(File.Create(path));
        WriteHeader(0);
    }

    public void Advance(int frames)
    {
        Span<Vector2> room = stackalloc Vector2[BlockFrames];
        for (; frames > 0; frames -= BlockFrames)
        {
            var block = room[..Math.Min(frames, BlockFrames)];
            Mixer.Mix(block);
            foreach (var frame in block)
            {
                file.Write((short)(frame.X * short.MaxValue));
                file.Write((short)(frame.Y * short.MaxValue));
            }
        }
    }

    public void Dispose()
    {
        int dataSize = (int)file.BaseStream.Length - HeaderSize;
        file.Seek(0, SeekOrigin.Begin);
        WriteHeader(dataSize);
        file.Dispose();
    }

    void WriteHeader(int dataSize)
    {
        const short PlainSamples = 1, Channels = 2, BitsASample = 16;
        file.Write("RIFF"u8);
        file.Write(HeaderSize - 8 + dataSize);
        file.Write("WAVEfmt "u8);
        file.Write(16);
        file.Write(PlainSamples);
        file.Write(Channels);
        file.Write(SoundFile.SampleRate);
        file.Write(SoundFile.SampleRate * BytesAFrame);
        file.Write((short)BytesAFrame);
        file.Write(BitsASample);
        file.Write("data"u8);
        file.Write(dataSize);
    }
}
