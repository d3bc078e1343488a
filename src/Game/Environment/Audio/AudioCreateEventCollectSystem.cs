namespace ThornveilAudioSystem;

/// <summary>Hands each request for a sound to whoever plays sounds, and takes it out of the world. Unheard is fine.</summary>
public sealed class AudioCreateEventCollectSystem : EntitySystem
{
    readonly Query requests = new Query().All<Sound3DCreateEvent>();

    public event Action<Sound3DCreateEvent>? Requested;

    protected override void OnUpdate()
    {
        foreach (var request in requests.Snapshot())
        {
            var sound = Entities.Get<Sound3DCreateEvent>(request);
            Entities.Destroy(request);
            Requested?.Invoke(sound);
        }
    }
}
