namespace Engine.Animation;

/// <summary>How far each bone is turned, moved and sized away from its rest: what all tracks say together.</summary>
sealed class Pose
{
    const int ChannelCount = 3;

    readonly Vector2[] values, rest;

    public Pose(int boneCount)
    {
        rest = [.. Enumerable.Range(0, boneCount * ChannelCount).Select(i => BoneKeys.RestOf((Channel)(i % ChannelCount)))];
        values = [.. rest];
    }

    public ref Vector2 this[int bone, Channel channel] => ref values[bone * ChannelCount + (int)channel];

    /// <summary>
    /// From track 0 upwards each clip replaces the values it names, or adds to them, and lets all others through.
    /// </summary>
    public void Mix(ClipClock clock)
    {
        rest.AsSpan().CopyTo(values);
        for (int track = 0; track < ClipClock.TrackCount; track++)
        {
            var entry = clock[track];
            if (clock.Leaving(track) is { } old) LayBeneath(old, entry);
            if (entry is null) continue;
            float weight = entry.Presence * entry.Alpha;
            foreach (ref readonly var keys in entry.Clip.Bones.AsSpan()) Lay(keys, entry.Time, weight);
        }
    }

    /// <summary>What the successor replaces stays whole beneath it; fading that too would dip through the rest pose.</summary>
    void LayBeneath(PlayingClip old, PlayingClip? successor)
    {
        foreach (ref readonly var keys in old.Clip.Bones.AsSpan())
        {
            float left = successor is null || successor.Clip.Replaces(keys.Bone, keys.Channel) ? 1 : 1 - successor.Presence;
            Lay(keys, old.Time, left * old.Alpha * (old.Track == 0 && successor is not null ? 1 : old.Presence));
        }
    }

    void Lay(in BoneKeys keys, float time, float weight)
    {
        ref var value = ref this[keys.Bone, keys.Channel];
        var wanted = keys.Keys.At(time);
        if (keys.Adds)
            value = keys.Channel == Channel.Size ? value * Vector2.Lerp(Vector2.One, wanted, weight) : value + wanted * weight;
        else if (weight >= 1) value = wanted;
        else if (keys.Channel == Channel.Turn) value.X += ShortWayRound(wanted.X - value.X) * weight;
        else value = Vector2.Lerp(value, wanted, weight);
    }

    static float ShortWayRound(float degrees) => MathF.IEEERemainder(degrees, 360);
}
