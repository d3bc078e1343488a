namespace ThornveilAudioSystem;

/// <summary>Plays each request for a sound and takes it out of the world. Between worlds it goes unheard.</summary>
[In<SoundAndEffectGroup>, After<AudioListenerSystem>]
public sealed class AudioCreateEventCollectSystem : EntitySystem
{
    [Gate] readonly Query requests = new Query().All<Sound3DCreateEvent>();

    protected override void OnUpdate()
    {
        foreach (var request in requests.Snapshot())
        {
            var sound = Entities.Get<Sound3DCreateEvent>(request);
            Entities.Destroy(request);
            if (AudioManager.Instance.WorldPlaybackEnabled) Play(sound);
        }
    }

    void Play(in Sound3DCreateEvent sound)
    {
        if (sound.volumeFactor <= 0 || !sound.audioUrl.TryPickAudioResourcePath(out string path)) return;
        int instanceId = AudioManager.Instance.Play(path, sound);
        if (instanceId != 0 && Entities.Exists(sound.followEntity))
            Entities.EnsureList<Sound3DFollowBuffer>(sound.followEntity).Add(new(instanceId));
    }
}
