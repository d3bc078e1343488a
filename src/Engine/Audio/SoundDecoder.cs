using Concentus;
using Concentus.Structs;

namespace Engine.Audio;

/// <summary>Decodes a clip a packet at a time. Reading or jumping forward is cheap; going back starts from the top.</summary>
sealed class SoundDecoder(SoundFile firstClip)
{
    /// <summary>120 ms, the most that a packet may hold.</summary>
    const int LongestPacket = 5760;

    /// <summary>
    /// 160 ms, as much as the file of a loop has before its beginning. After a gap, a decoder that has heard this much sounds as
    /// if it had heard all.
    /// </summary>
    const int RunUp = 7680;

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
                if (!TakeNext(frame)) return Vector2.Zero;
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

    /// <summary>Decodes the next packet, or passes over it when the wanted frame lies far beyond it.</summary>
    bool TakeNext(int wanted)
    {
        if (nextPacket == clip.Packets.Count) return false;
        var packet = clip.Packets[nextPacket++];
        first += count;
        count = OpusPacketInfo.GetNumSamples(packet, SoundFile.SampleRate);
        if (first + count + RunUp > wanted) count = decoder.Decode(packet, samples, LongestPacket);
        return true;
    }
}
