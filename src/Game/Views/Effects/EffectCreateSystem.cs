namespace ThornveilEffectSystem;

/// <summary>Takes the requests for effects off the world and hands them to whoever shows them.</summary>
[In<SoundAndEffectGroup>]
public sealed class EffectCreateSystem : EntitySystem
{
    [Gate] readonly Query requests = new Query().All<EffectCreateEvent>();

    public event Action<EffectCreateEvent>? Requested;

    protected override void OnUpdate()
    {
        foreach (var entity in requests.Snapshot())
        {
            var request = Entities.Get<EffectCreateEvent>(entity);
            Entities.Destroy(entity);
            Requested?.Invoke(request);
        }
    }
}
