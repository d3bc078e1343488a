using Engine.Time;
using ThornveilWorldSystem;

namespace ThornveilAudioSystem;

/// <summary>
/// Chooses the music by fight, depth and hour, and fades between pieces. One that comes to its end makes way for another that
/// suits as well. A fade is never cut short. It goes on while the game is paused, or two pieces would sound together all that
/// time.
/// </summary>
[In<PresentationGroup>]
public sealed class BGMUpdateSystem : EntitySystem
{
    public const int DayMusic = 6, UndergroundMusic = 7, FortressBossMusic = 23, NightMusic = 25;

    const float BGM_CROSSFADE_TIME = 2.5f, BGM_UNDERGROUND_HEIGHT = 280, BGM_NIGHT_TIME_RANGE = 4;
    const int NoMusic = -1;

    /// <summary>No frame counts for more than this: the one in which a world is entered would have the music burst in.</summary>
    const float LongestStep = 0.1f;

    [Gate] readonly Query cameras = CellWindow.Cameras();
    readonly CrossFade fade = new(BGM_CROSSFADE_TIME);
    int liveInstanceId, fadingInstanceId;
    bool bossOverrideActive;

    /// <summary>The piece that plays or is fading in.</summary>
    public int LiveAudioId { get; private set; } = NoMusic;

    float Hour => World.GetSystem<WorldTimeSystem>().WorldTime24H;

    static AudioManager Audio => AudioManager.Instance;

    SoundVO? Playing => Audio.GetSoundVO(liveInstanceId);

    public int ResolveBgmAudioId(float cameraY)
    {
        if (bossOverrideActive) return FortressBossMusic;
        if (cameraY < BGM_UNDERGROUND_HEIGHT) return UndergroundMusic;
        bool isNight = Hour is < BGM_NIGHT_TIME_RANGE or > DayPalette.HoursPerDay - BGM_NIGHT_TIME_RANGE;
        return isNight ? NightMusic : DayMusic;
    }

    public void SetFortressBossMusic(bool active)
    {
        if (bossOverrideActive && !active) LiveAudioId = NoMusic;
        bossOverrideActive = active;
    }

    public void HaltPlayback()
    {
        StopLayer(ref liveInstanceId);
        StopLayer(ref fadingInstanceId);
        fade.Finish();
        LiveAudioId = NoMusic;
        bossOverrideActive = false;
    }

    protected override void OnUpdate()
    {
        if (!Audio.WorldPlaybackEnabled) return;
        if (UnitManager.Instance.GetLocalPlayer().IsNone || !cameras.TryFirst(out var camera)) return;
        int wanted = ResolveBgmAudioId(Entities.Get<Position>(camera).XY.Y);
        bool isEnding = Playing is { Voice.SecondsLeft: < BGM_CROSSFADE_TIME };
        if (!fade.IsRunning && (isEnding || wanted != LiveAudioId)) ChangeTo(wanted);

        fade.Advance(MathF.Min(Clock.UnscaledDelta, LongestStep));
        Audio.SetSoundVolumeDirect(liveInstanceId, fade.Share);
        Audio.SetSoundVolumeDirect(fadingInstanceId, 1 - fade.Share);
        if (!fade.IsRunning) StopLayer(ref fadingInstanceId);
    }

    protected override void OnDestroy() => HaltPlayback();

    void ChangeTo(int audioId)
    {
        ConfigSafe.TryPickClip(audioId, out var music, out string path);

        // The piece that ends may be picked again. The next frame tries once more; one that is alone in its row goes round.
        if (audioId == LiveAudioId && path == Playing?.SoundName) return;

        fadingInstanceId = liveInstanceId;
        liveInstanceId = Audio.PlayMusicLayer(path, loopInterval: 0, music.VolumeFactor, music.Pitch);
        LiveAudioId = audioId;
        fade.Begin();
    }

    static void StopLayer(ref int instanceId)
    {
        if (instanceId != 0) Audio.StopMusicLayer(instanceId);
        instanceId = 0;
    }
}
