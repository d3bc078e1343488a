using Concentus;

namespace Engine.Audio;

/// <summary>Decodes a clip a packet at a time. Reading forward is cheap; going back starts from the top.</summary>
sealed class ClipReader(SoundFile clip)
{
    /// <summary>120 ms, the most that a packet may hold.</summary>
    const int LongestPacket = 5760;

    readonly IOpusDecoder decoder = OpusCodecFactory.CreateDecoder(SoundFile.SampleRate, clip.Channels);
    readonly float[] samples = new float[LongestPacket * clip.Channels];
    int nextPacket, first = -clip.PreSkip, count;

    static ClipReader() => OpusCodecFactory.AttemptToUseNativeLibrary = false;

    /// <summary>Left and right.</summary>
    public Vector2 this[int frame]
    {
        get
        {
            if (frame < first) Rewind();
            while (frame >= first + count)
                if (!DecodeNext()) return Vector2.Zero;
            int at = (frame - first) * clip.Channels;
            return new(samples[at], samples[at + clip.Channels - 1]);
        }
    }

    void Rewind()
    {
        decoder.ResetState();
        nextPacket = 0;
        first = -clip.PreSkip;
        count = 0;
    }

    bool DecodeNext()
    {
        if (nextPacket == clip.Packets.Count) return false;
        first += count;
        count = decoder.Decode(clip.Packets[nextPacket++], samples, LongestPacket);
        return true;
    }
}
