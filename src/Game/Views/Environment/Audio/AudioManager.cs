using Engine.Audio;
using Engine.Scene;
using ThornveilAudioSystem;

namespace Thornveil;

/// <summary>
/// The one door to the sounds of the world. A sound that plays is known by a tracking number; 0 stands for one that was
/// refused, and is as harmless to hand back as the number of one that has ended.
/// </summary>
public sealed class AudioManager : CSharpSingle<AudioManager>
{
    const int Endless = 0;

    readonly Dictionary<int, SoundVO> soundVOMap = [];
    readonly Dictionary<MixerGroup, AudioGroup> audioMixerGroupMap = [];

    /// <summary>Off: no music, no ambience, and sound events are dropped. Direct calls still play.</summary>
    public bool WorldPlaybackEnabled { get; set; }

    static SoundFacade Sounds => SoundFacade.Instance;

    public int Play3DSound(
        string name, MixerGroup mixerGroup, int loops, float loopInterval, float fadeTime, SoundOverlap overlap,
        Vector2 pos, float volumeFactor, float pitch)
    {
        var request = Request(name, mixerGroup, loops, loopInterval, fadeTime, overlap, volumeFactor, pitch);
        var sound = Sounds.PlaySound(request with { Position = pos });
        sound?.Position = pos; // The overlap rule may have answered with one that was playing elsewhere.
        return Track(sound);
    }

    public int Play2DSound(
        string name, MixerGroup mixerGroup, int loops, float loopInterval, float fadeTime, SoundOverlap overlap,
        float volumeFactor, float pitch) =>
        Track(Sounds.PlaySound(Request(name, mixerGroup, loops, loopInterval, fadeTime, overlap, volumeFactor, pitch)));

    /// <summary>A sound of the audio table, heard everywhere, with its volume and pitch varied.</summary>
    public int PlayConfigured2DSound(int audioId)
    {
        if (!ConfigSafe.TryPickClip(audioId, out var audio, out string path)) return 0;
        return Play(path, Sound3DCreateEvent.Of(audio, default, ref Chance.Shared) with { playAs2D = true });
    }

    /// <summary>A clip in the manner that an event asks for.</summary>
    public int Play(string name, in Sound3DCreateEvent e) => e.playAs2D
        ? Play2DSound(name, e.mixerGroup, e.loops, e.loopInterval, e.fadeTime, e.overlap, e.volumeFactor, e.pitch)
        : Play3DSound(name, e.mixerGroup, e.loops, e.loopInterval, e.fadeTime, e.overlap, e.pos, e.volumeFactor, e.pitch);

    /// <summary>The same, untracked.</summary>
    public void PlayAndForget(string name, in Sound3DCreateEvent e)
    {
        var request = Request(name, e.mixerGroup, e.loops, e.loopInterval, e.fadeTime, e.overlap, e.volumeFactor, e.pitch);
        Sounds.PlayAndForget(request with { Position = e.playAs2D ? null : e.pos });
    }

    /// <summary>Once, everywhere, untracked.</summary>
    public void PlaySound(string soundName, MixerGroup mixerGroup, float volumeFactor = 1) =>
        Sounds.PlaySound(Request(soundName, mixerGroup, loops: 1, 0, 0, SoundOverlap.Overlap, volumeFactor, pitch: 1));

    /// <summary>The one music of the menus, untracked; refused while a world is played.</summary>
    public void PlayMusic(
        string soundName, MixerGroup mixerGroup, float loopInterval = 0, float fadeTime = 0, float volumeFactor = 1)
    {
        var request =
            Request(soundName, mixerGroup, Endless, loopInterval, fadeTime, SoundOverlap.SameNameIgnore, volumeFactor, pitch: 1);
        Sounds.PlaySound(request with { Type = SoundType.music });
    }

    public void StopMusic() => Sounds.StopMusic();

    /// <summary>Endless, and silent until it is given a volume.</summary>
    public int PlayMusicLayer(string soundName, float loopInterval, float volumeFactor, float pitch) =>
        Track(Sounds.PlayDetachedMusic(soundName, loopInterval, volumeFactor, pitch, GetAudioMixerGroup(MixerGroup.Music)));

    public void StopMusicLayer(int instanceId) => Stop(instanceId);

    public void Stop(int instanceId) => HaltAndDestroy(GetSoundVO(instanceId));

    public SoundVO? GetSoundVO(int instanceId) => soundVOMap.GetValueOrDefault(instanceId);

    /// <param name="volume">0 to 1; the player's setting comes on top.</param>
    public void SetSoundVolumeDirect(int instanceId, float volume) => GetSoundVO(instanceId)?.Share = volume;

    public void Set3DSoundPosition(int instanceId, Vector2 pos)
    {
        if (float.IsFinite(pos.X) && float.IsFinite(pos.Y) && GetSoundVO(instanceId) is { Position: not null } sound)
            sound.Position = pos;
    }

    public AudioGroup? GetAudioMixerGroup(MixerGroup group)
    {
        if (group == MixerGroup.Undefine) return null;
        if (audioMixerGroupMap.TryGetValue(group, out var known)) return known;
        var parent = group == MixerGroup.Env ? GetAudioMixerGroup(MixerGroup.SoundFX) : null;
        return audioMixerGroupMap[group] = new(parent);
    }

    /// <summary>A world is entered: its music takes the place of the menus'.</summary>
    public void ResumeWorldPlayback()
    {
        WorldPlaybackEnabled = Sounds.ExclusiveMusicBlocked = true;
        Sounds.StopMusic();
    }

    /// <summary>A world is left: everything falls silent at once.</summary>
    public void StopAll()
    {
        WorldPlaybackEnabled = Sounds.ExclusiveMusicBlocked = false;
        World.Default?.FindSystem<BGMUpdateSystem>()?.HaltPlayback();
        World.Default?.FindSystem<EnvAudioUpdateSystem>()?.HaltPlayback();
        Sounds.StopAllAudio();
    }

    public override void Dispose()
    {
        if (SoundFacade.HasInstance) StopAll();
        base.Dispose();
    }

    public static void HaltAndDestroy(SoundVO? sound)
    {
        if (sound is not null) Sounds.Stop(sound);
    }

    SoundRequest Request(
        string name, MixerGroup group, int loops, float loopInterval, float fadeTime, SoundOverlap overlap,
        float volumeFactor, float pitch) =>
        new(SoundType.sound, name)
        {
            Group = GetAudioMixerGroup(group),
            Loops = loops,
            LoopInterval = loopInterval,
            FadeTime = fadeTime,
            Overlap = overlap,
            VolumeFactor = volumeFactor,
            Pitch = pitch,
        };

    int Track(SoundVO? sound)
    {
        // One whose clip is missing has ended already.
        if (!sound.Alive()) return 0;
        if (soundVOMap.TryAdd(sound.InstanceId, sound)) sound.onDestroy += ended => soundVOMap.Remove(ended.InstanceId);
        return sound.InstanceId;
    }
}
