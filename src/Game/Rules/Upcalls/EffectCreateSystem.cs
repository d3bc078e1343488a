namespace ThornveilEffectSystem;

/// <summary>
/// Takes the requests for effects off the world and hands them to whoever shows them. A rule that must steer or stop an
/// effect starts it here and keeps the handle.
/// </summary>
[In<SoundAndEffectGroup>]
public sealed class EffectCreateSystem : EntitySystem
{
    [Gate] readonly Query requests = new Query().All<EffectCreateEvent>();

    int effectGenId;

    public event Action<EffectCreateEvent>? Requested;
    public event Action<EffectHandle, Vector2, float>? MoveRequested;
    public event Action<EffectHandle>? StopRequested;

    /// <summary>Starts the effect now. Nothing comes of a place that is not a number.</summary>
    public EffectHandle CreateEffectAndPlay(EffectCreateEvent request)
    {
        if (!float.IsFinite(request.pos.X) || !float.IsFinite(request.pos.Y)) return default;
        request.Handle = new(++effectGenId);
        Requested?.Invoke(request);
        return request.Handle;
    }

    public void Move(EffectHandle effect, Vector2 place, float angle) => MoveRequested?.Invoke(effect, place, angle);

    /// <summary>The effect emits nothing more, and goes when its last particle has ended.</summary>
    public void StopForeverEffectByKey(EffectHandle effect) => StopRequested?.Invoke(effect);

    protected override void OnUpdate()
    {
        foreach (var entity in requests.Snapshot())
        {
            var request = Entities.Get<EffectCreateEvent>(entity);
            Entities.Destroy(entity);
            CreateEffectAndPlay(request);
        }
    }
}
