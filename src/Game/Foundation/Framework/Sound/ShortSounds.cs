using Engine.Audio;

namespace Vesk.Framework;

/// <summary>
/// The sounds that play once and that nobody holds on to. A fight starts hundreds a minute, so their voices are used again and
/// again, and starting one allocates nothing.
/// </summary>
public sealed class ShortSounds
{
    /// <summary>A sound further away is not started: it would be over before anybody came near enough.</summary>
    const float Earshot = 1.5f * Voice.SilentFrom;

    /// <summary>No longer than the mixer's list of voices, since the mixer ends the oldest when that is full.</summary>
    readonly List<(Voice Voice, SoundRequest Request)> slots = [];

    public IEnumerable<string> Playing => slots.Where(slot => slot.Voice.IsActive).Select(slot => slot.Request.Name);

    internal static bool CanPlay(in SoundRequest request) =>
        request is { Type: SoundType.sound, Loops: 1, FadeTime: <= 0 }
            and { Overlap: SoundOverlap.Overlap or SoundOverlap.SameNameIgnore }
        && !request.Name.Contains('^');

    internal void Play(in SoundRequest request, float volume)
    {
        if (request.Position is { } place && Vector2.Distance(place, Mixer.Listener) > Earshot) return;
        if (request.Overlap == SoundOverlap.SameNameIgnore && FindPlaying(request.Name) is { } playing)
        {
            playing.Position = request.Position;
            return;
        }

        if (ResFacade.LoadByAddress<SoundFile>(request.Name) is not { } clip) return;
        int free = slots.FindIndex(static slot => !slot.Voice.IsActive);
        var voice = free >= 0 ? slots[free].Voice : new(clip);
        if (free >= 0) slots[free] = (voice, request);
        else slots.Add((voice, request));

        voice.Position = request.Position;
        voice.Pitch = request.Pitch;
        voice.Group = request.Group;
        voice.Volume = Scalar.Clamp01(volume * request.VolumeFactor);
        voice.Play(clip);
    }

    internal void SetVolume(float volume)
    {
        foreach (var (voice, request) in slots) voice.Volume = Scalar.Clamp01(volume * request.VolumeFactor);
    }

    internal bool IsPlaying(string name) => FindPlaying(name) is { IsPlaying: true };

    internal void SetPaused(Predicate<string> isMeant, bool paused)
    {
        foreach (var (voice, request) in slots)
            if (isMeant(request.Name)) voice.Paused = paused;
    }

    internal void Stop(Predicate<string> isMeant)
    {
        foreach (var (voice, request) in slots)
            if (isMeant(request.Name)) voice.Stop();
    }

    Voice? FindPlaying(string name)
    {
        foreach (var (voice, request) in slots)
            if (voice.IsActive && request.Name == name) return voice;
        return null;
    }
}
