namespace Engine.Audio;

// The mixer's side of a voice; all of it runs behind the mixer's gate.
public sealed partial class Voice
{
    SoundDecoder? decoder;

    /// <summary>The next frame to read; past the clip's end lies the interval.</summary>
    int cursor;
    int playsDone;

    /// <summary>The output stands this far between the two frames last read.</summary>
    double fraction;
    Vector2 behind, ahead;

    /// <summary>The gain at the end of the last block. The next one slides away from it, because a jump would click.</summary>
    Vector2? heard;

    /// <summary>What it gave last.</summary>
    Vector2 lastSample;

    bool IsOver => (Plays > 0 && playsDone >= Plays) || (stopsAfterFade && volume == fadeTarget) || clip.Frames == 0;

    bool IsLastPlay => playsDone == Plays - 1;

    int RoundLength => clip.Frames + (IsLastPlay ? 0 : (int)(Math.Max(0, Interval) * Pitch * SoundFile.SampleRate));

    /// <summary>Adds the next stretch to the block; false when it has ended.</summary>
    internal bool MixInto(Span<Vector2> block)
    {
        if (IsOver) return false;
        if (Paused) return true;
        var gain = heard ?? Gain();
        Fade(block.Length);
        heard = Gain();
        var slope = (heard.Value - gain) / block.Length;

        foreach (ref var frame in block)
        {
            for (; fraction >= 1; fraction--)
            {
                behind = ahead;
                ahead = ReadFrame();
            }
            gain += slope;
            lastSample = Vector2.Lerp(behind, ahead, (float)fraction) * gain;
            frame += lastSample;
            fraction += Pitch;
        }
        return !IsOver;
    }

    /// <summary>Hands its last sample to the mixer, which lets it die away.</summary>
    internal void BreakOff()
    {
        Mixer.CutOff(lastSample);
        lastSample = Vector2.Zero;
    }

    /// <summary>Lets the time pass without decoding; false when it has ended.</summary>
    internal bool Skip(int frames)
    {
        if (Paused) return true;
        Fade(frames);
        for (cursor += (int)(frames * Pitch); !IsOver && cursor >= RoundLength; playsDone++) cursor -= RoundLength;
        return !IsOver;
    }

    void Fade(int frames) => volume = Scalar.MoveTowards(volume, fadeTarget, fadePerFrame * frames);

    Vector2 ReadFrame()
    {
        if (Plays > 0 && playsDone >= Plays) return Vector2.Zero;
        var frame = cursor < clip.Frames ? (decoder ??= new(clip))[cursor] : Vector2.Zero;
        cursor++;
        if (cursor >= RoundLength)
        {
            cursor = 0;
            playsDone++;
        }
        return frame;
    }
}
