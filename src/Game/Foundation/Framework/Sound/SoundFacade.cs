using Engine.Audio;
using Engine.Scene;
using Engine.Time;

namespace Vesk.Framework;

/// <summary>
/// Plays the music and the sounds of the interface: one current music, layers beside it, and any number of sounds.
/// </summary>
public sealed class SoundFacade : MonoSingle<SoundFacade>
{
    readonly List<SoundVO> detachedMusicList = [], soundList = [];
    SceneObject audioSourceGO = null!;
    SoundVO? currMusic;

    /// <summary>
    /// Seconds. A sound without a position that starts again this soon would not be heard as a second one, but only make the
    /// first louder: two dozen things picked up at once were a bang.
    /// </summary>
    const double Moment = 0.05;

    /// <summary>When each of them was started last; all takes of a sound, such as UI_Item_Pick_1 to _4, are one.</summary>
    readonly Dictionary<string, double> started = [];

    /// <summary>The last music asked for while music was off; it starts when the volume is raised.</summary>
    SoundRequest? mutedMusic;

    /// <summary>0 until the settings are loaded.</summary>
    public float SoundVolume { get; private set; }

    /// <inheritdoc cref="SoundVolume"/>
    public float MusicVolume { get; private set; }

    /// <summary>While a world plays music of its own, views get none.</summary>
    public bool ExclusiveMusicBlocked { get; set; }

    public ShortSounds ShortSounds { get; } = new();

    IEnumerable<SoundVO> MusicAndSounds => currMusic is null ? soundList : soundList.Prepend(currMusic);

    public SoundVO? PlaySound(string soundName, float volumeFactor = 1) =>
        PlaySound(new SoundRequest(SoundType.sound, soundName) { VolumeFactor = volumeFactor });

    /// <summary>For ever; if this music is already playing, it goes on undisturbed.</summary>
    public SoundVO? PlayMusic(string soundName, float loopInterval = 0, float fadeTime = 0, float volumeFactor = 1) =>
        PlaySound(EndlessMusic(soundName, loopInterval, volumeFactor) with { FadeTime = fadeTime });

    /// <summary>Null when it would not be heard.</summary>
    public SoundVO? PlaySound(SoundRequest request)
    {
        if (!Accepts(request)) return null;
        bool isMusic = request.Type == SoundType.music;
        switch (request.Overlap)
        {
            case SoundOverlap.SameNameIgnore when GetSoundVO(request.Name) is { } playing: return playing;
            case SoundOverlap.SameTypeIgnore when GetSoundVO(request.Type) is { } playing: return playing;
            case SoundOverlap.SameNameStop when !isMusic: StopSound(request.Name); break;
            case SoundOverlap.SameTypeStop when !isMusic: StopAllSound(); break;
        }

        if (isMusic) StopMusic();
        var voice = new SoundVO(request, isMusic ? MusicVolume : SoundVolume);
        if (isMusic) currMusic = voice;
        else soundList.Add(voice);
        return Start(voice);
    }

    /// <summary>For a caller who has no use for the sound afterwards. Most such sounds then cost no memory.</summary>
    public void PlayAndForget(SoundRequest request)
    {
        if (!ShortSounds.CanPlay(request)) PlaySound(request);
        else if (Accepts(request)) ShortSounds.Play(request, SoundVolume);
    }

    /// <summary>A layer that takes the place of the current music. It starts silent; the caller raises its share.</summary>
    public SoundVO? PlayDetachedMusic(
        string soundName, float loopInterval = 0, float volumeFactor = 1, float pitch = 1, AudioGroup? group = null)
    {
        if (volumeFactor <= 0 || string.IsNullOrEmpty(soundName)) return null;
        StopMusic();
        var request = EndlessMusic(soundName, loopInterval, volumeFactor) with { Pitch = pitch, Group = group };
        var voice = new SoundVO(request, MusicVolume) { Share = 0 };
        detachedMusicList.Add(voice);
        return Start(voice);
    }

    public void Stop(SoundVO? voice)
    {
        if (voice is null) return;
        if (voice == currMusic) currMusic = null;
        soundList.Remove(voice);
        detachedMusicList.Remove(voice);
        voice.DestroyNow();
    }

    public void StopMusic()
    {
        mutedMusic = null;
        Stop(currMusic);
    }

    public void StopDetachedMusic(SoundVO? voice) => Stop(voice);

    public void StopSound(string name) => StopSounds(playing => playing == name);

    public void StopSoundsContaining(string text) =>
        StopSounds(playing => text != "" && playing.Contains(text, StringComparison.OrdinalIgnoreCase));

    public void StopAllSound() => StopSounds(_ => true);

    public void StopAllAudio()
    {
        StopMusic();
        detachedMusicList.ToList().ForEach(Stop);
        StopAllSound();
    }

    public SoundVO? GetSoundVO(string name) => Named(name).FirstOrDefault();
    public SoundVO? GetSoundVO(SoundType type) => type == SoundType.music ? currMusic : soundList.FirstOrDefault();
    public bool Exsit(string name) => GetSoundVO(name) is not null || ShortSounds.Playing.Contains(name);
    public bool Exsit(SoundType type) => GetSoundVO(type) is not null;
    public bool IsPlaying(string name) => Named(name).Exists(voice => voice.IsPlaying()) || ShortSounds.IsPlaying(name);
    public string? GetCrtMusicName() => currMusic?.SoundName;
    public float GetCrtMusicLoopInterval() => currMusic?.Request.LoopInterval ?? 0;

    public void Pause(string name) => SetPaused(playing => playing == name, true);
    public void UnPause(string name) => SetPaused(playing => playing == name, false);

    public void PauseAll() => SetPaused(_ => true, true);

    public void UnPauseAll() => SetPaused(_ => true, false);

    /// <summary>Music that is turned down to 0 plays on unheard.</summary>
    public void SetAudioVolume(float volume, SoundType soundType)
    {
        if (soundType == SoundType.sound)
        {
            SoundVolume = volume;
            soundList.ForEach(voice => voice.SetVolume(volume));
            ShortSounds.SetVolume(volume);
            return;
        }

        MusicVolume = volume;
        currMusic?.SetVolume(volume);
        detachedMusicList.ForEach(voice => voice.SetVolume(volume));
        var waiting = mutedMusic;
        mutedMusic = null;
        if (waiting is not null) PlaySound(waiting.Value);
    }

    public void SetMute()
    {
        SetAudioVolume(0, SoundType.music);
        SetAudioVolume(0, SoundType.sound);
    }

    protected override void OnCreate() => audioSourceGO = new("AudioSources", Object);

    protected override void OnDestroy()
    {
        ShortSounds.Stop(_ => true);
        audioSourceGO.DestroyNow();
    }

    static SoundRequest EndlessMusic(string name, float loopInterval, float volumeFactor) => new(SoundType.music, name)
    {
        Loops = -1,
        LoopInterval = loopInterval,
        VolumeFactor = volumeFactor,
        Overlap = SoundOverlap.SameNameIgnore,
    };

    bool Accepts(SoundRequest request)
    {
        if (request.VolumeFactor == 0) Log.Error("Play sound error,volumeFactor is zero");
        else if (string.IsNullOrEmpty(request.Name)) Log.Error("Play sound error,name is null or empty");
        else if (request.Type == SoundType.sound) return SoundVolume > 0 && !IsEcho(request);
        else if (ExclusiveMusicBlocked) return false;
        else if (MusicVolume > 0) return true;
        else mutedMusic = request;
        return false;
    }

    bool IsEcho(in SoundRequest request)
    {
        if (request is not { Position: null, Loops: 1 }) return false;
        var lastStarts = started.GetAlternateLookup<ReadOnlySpan<char>>();
        var name = request.Name.AsSpan().TrimEnd("0123456789");
        if (lastStarts.TryGetValue(name, out double last) && Clock.Real - last < Moment) return true;
        lastStarts[name] = Clock.Real;
        return false;
    }

    void SetPaused(Predicate<string> isMeant, bool paused)
    {
        foreach (var voice in MusicAndSounds)
            if (isMeant(voice.SoundName)) voice.SetPaused(paused);
        ShortSounds.SetPaused(isMeant, paused);
    }

    void StopSounds(Predicate<string> isMeant)
    {
        soundList.FindAll(voice => isMeant(voice.SoundName)).ForEach(Stop);
        ShortSounds.Stop(isMeant);
    }

    SoundVO Start(SoundVO voice)
    {
        voice.onComplete += Stop;
        audioSourceGO.Add(voice).LoadAndPlay();
        return voice;
    }

    List<SoundVO> Named(string name) => [.. MusicAndSounds.Where(voice => voice.SoundName == name)];
}
