using System.Collections;
using Engine.Audio;
using Engine.Scene;

namespace Vesk.Framework;

/// <summary>What happens when a sound starts while the same sound is playing.</summary>
public enum SoundOverlap : byte { Overlap, SameNameStop, SameNameIgnore, SameTypeStop, SameTypeIgnore }

public enum SoundType { music = 1, sound = 2 }

/// <summary>What is to be played, and how.</summary>
/// <param name="Name">The address of a clip, or several joined by "^": a random one comes first, then the others in turn.</param>
public readonly record struct SoundRequest(SoundType Type, string Name)
{
    /// <summary>0 or less for ever.</summary>
    public int Loops { get; init; } = 1;

    /// <summary>Seconds of silence between two loops.</summary>
    public float LoopInterval { get; init; }

    /// <summary>Seconds in which each loop fades in and out; never more than half the clip.</summary>
    public float FadeTime { get; init; }

    public SoundOverlap Overlap { get; init; }
    public float VolumeFactor { get; init; } = 1;
    public float Pitch { get; init; } = 1;
    public AudioGroup? Group { get; init; }

    /// <summary>Where in the world it sounds; null for everywhere.</summary>
    public Vector2? Position { get; init; }
}

/// <summary>One piece of music or one sound that the <see cref="SoundFacade"/> plays. All its times are real time.</summary>
public sealed class SoundVO(SoundRequest request, float volume) : Behaviour
{
    /// <summary>Extra time after the mixer's last sample, for the device to play its buffer.</summary>
    const float TailSeconds = 0.2f;

    [ResetWithGame] static int lastInstanceId;

    readonly string[] clipNames = request.Name.Split('^');
    int clipIndex = -1;
    bool paused;

    /// <summary>It has played its loops, or has no clip to play.</summary>
    public event Action<SoundVO>? onComplete;

    public event Action<SoundVO>? onDestroy;

    /// <summary>Never 0, and never that of another.</summary>
    public int InstanceId { get; } = ++lastInstanceId;

    public SoundRequest Request => request;
    public string SoundName => request.Name;

    /// <summary>The clip that is playing.</summary>
    public Voice? Voice { get; private set; }

    /// <inheritdoc cref="SoundRequest.Position"/>
    public Vector2? Position
    {
        get;
        set
        {
            field = value;
            Voice?.Position = value;
        }
    } = request.Position;

    /// <summary>How loud its owner lets it be, 0 to 1. The player's setting comes on top.</summary>
    public float Share
    {
        get;
        set
        {
            field = Scalar.Clamp01(value);
            Voice?.Volume = VolumeReal;
        }
    } = 1;

    public float VolumeReal => Scalar.Clamp01(volume * Share * request.VolumeFactor);

    public bool IsRandomPlay => clipNames.Length > 1;

    public bool IsPlaying() => Voice is { IsPlaying: true };

    /// <param name="timeSpan">Counts only for a voice with a fade time; the others change at once.</param>
    public void SetVolume(float value, float timeSpan = 0)
    {
        volume = value;
        FadeVolume(VolumeReal, request.FadeTime > 0 ? timeSpan : 0);
    }

    /// <summary>Fades the clip that is playing; the next loop starts at <see cref="VolumeReal"/> again.</summary>
    public void FadeVolume(float to, float timeSpan, float? from = null)
    {
        if (from is { } start) Voice?.Volume = start;
        Voice?.FadeTo(to, timeSpan);
    }

    public void Pause() => SetPaused(true);

    public void UnPause() => SetPaused(false);

    internal void LoadAndPlay() => StartRoutine(Play());

    protected override void OnDestroy()
    {
        Voice?.Stop();
        onDestroy?.Invoke(this);
    }

    IEnumerator Play()
    {
        bool isRing = request is { Loops: <= 0, LoopInterval: 0 } && !IsRandomPlay;
        for (int played = 1; NextClip() is { } clip; played++)
        {
            float fade = Math.Clamp(request.FadeTime, 0, clip.Seconds / 2);
            Sound(clip, fade, isRing);
            if (isRing) yield break;

            yield return WhileUnpaused(clip.Seconds / Voice!.Pitch - fade);
            if (fade > 0) FadeVolume(0, fade);
            yield return WhileUnpaused(fade + (played == request.Loops ? TailSeconds : request.LoopInterval));
            if (played == request.Loops) break;
        }
        onComplete?.Invoke(this);
    }

    SoundFile? NextClip()
    {
        clipIndex = clipIndex < 0 && IsRandomPlay
            ? Chance.Shared.NextInt(0, clipNames.Length)
            : (clipIndex + 1) % clipNames.Length;
        return ResFacade.LoadByAddress<SoundFile>(clipNames[clipIndex]);
    }

    void Sound(SoundFile clip, float fade, bool isRing)
    {
        Voice = new(clip)
        {
            Plays = isRing ? 0 : 1,
            Position = Position,
            Pitch = request.Pitch,
            Group = request.Group,
        };
        FadeVolume(VolumeReal, fade, from: 0);
        Voice.Play();
        Voice.Paused = paused;
    }

    Wait WhileUnpaused(float seconds) => Wait.Until(() =>
    {
        if (paused) return false;
        seconds -= Engine.Time.Clock.UnscaledDelta;
        return seconds <= 0;
    });

    internal void SetPaused(bool value)
    {
        paused = value;
        Voice?.Paused = value;
    }
}
