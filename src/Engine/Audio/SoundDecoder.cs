using Concentus;

namespace Engine.Audio;

/// <summary>Decodes a clip a packet at a time. Reading forward is cheap; going back starts from the top.</summary>
sealed class SoundDecoder(SoundFile firstClip)
{
    /// <summary>120 ms, the most that a packet may hold.</summary>
    const int LongestPacket = 5760;

    readonly IOpusDecoder decoder = OpusCodecFactory.CreateDecoder(SoundFile.SampleRate, firstClip.Channels);
    readonly float[] samples = new float[LongestPacket * firstClip.Channels];
    SoundFile clip = firstClip;
    int nextPacket, first = -firstClip.PreSkip, count;

    static SoundDecoder() => OpusCodecFactory.AttemptToUseNativeLibrary = false;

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

    /// <summary>False when the other clip needs another kind of decoder.</summary>
    public bool TrySwitchTo(SoundFile other)
    {
        if (other.Channels != clip.Channels) return false;
        clip = other;
        Rewind();
        return true;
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
        count = decoder.Decode(clip.Packets[nextPacket], samples, LongestPacket);
        nextPacket++;
        return true;
    }
}
