using ThornveilAudioSystem;

namespace ThornveilWeather;

/// <summary>The rush of the rain, the howl of the blizzard, and thunder.</summary>
public sealed class WeatherAudioController(WeatherProfile profile)
{
    readonly EndlessSound rain = new(profile.rainAudioId), snow = new(profile.snowAudioId);

    public void UpdateLoop(float rainVolume, float snowVolume)
    {
        Keep(rain, rainVolume);
        Keep(snow, snowVolume);
    }

    public void PlayThunder(ThunderKind kind, float volume)
    {
        if (volume <= EndlessSound.Audible) return;
        var audio = AudioManager.Instance;
        int audioId = kind == ThunderKind.Near ? profile.nearThunderAudioId : profile.farThunderAudioId;
        audio.SetSoundVolumeDirect(audio.PlayConfigured2DSound(audioId), volume);
    }

    public void StopAll()
    {
        rain.Stop();
        snow.Stop();
    }

    static void Keep(EndlessSound sound, float volume)
    {
        if (volume > EndlessSound.Audible) sound.SetVolume(volume);
        else sound.Stop();
    }
}
