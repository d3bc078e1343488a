namespace ThornveilAudioSystem;

/// <summary>A sound of the surroundings. It starts when it first becomes audible, and then runs on at whatever volume.</summary>
sealed class EndlessSound(int audioId)
{
    public const float Audible = 0.001f;

    int instanceId;

    /// <param name="volume">0 to 1; the player's setting comes on top.</param>
    public void SetVolume(float volume)
    {
        var audio = AudioManager.Instance;
        bool isHeard = volume * SoundFacade.Instance.SoundVolume > Audible;
        if (isHeard && audio.GetSoundVO(instanceId) is null) instanceId = Start();
        audio.SetSoundVolumeDirect(instanceId, volume);
    }

    public void Stop()
    {
        if (instanceId != 0) AudioManager.Instance.Stop(instanceId);
        instanceId = 0;
    }

    int Start() =>
        ConfigSafe.TryPickClip(audioId, out var sound, out string path)
            ? AudioManager.Instance.Play2DSound(
                path, MixerGroup.Env, loops: 0, sound.LoopInterval, fadeTime: 0, sound.Overlap, sound.VolumeFactor, sound.Pitch)
            : 0;
}
