namespace ThornveilAudioSystem;

/// <summary>A sound that goes where its entity goes, and ends with it.</summary>
public record struct Sound3DFollowBuffer(int soundInstanceId) : IListElement;

[In<SoundAndEffectGroup>, After<AudioCreateEventCollectSystem>]
public sealed class SoundVoFollowEntitySystem : EntitySystem
{
    [Gate] readonly Query followed = new Query().All<Sound3DFollowBuffer, Position>();

    protected override void OnUpdate()
    {
        foreach (var entity in followed)
        {
            var sounds = Entities.GetList<Sound3DFollowBuffer>(entity);
            sounds.RemoveAll(static sound => AudioManager.Instance.GetSoundVO(sound.soundInstanceId) is null);
            foreach (var sound in sounds)
                AudioManager.Instance.Set3DSoundPosition(sound.soundInstanceId, Entities.Get<Position>(entity).XY);
        }
    }
}

/// <summary>At the end of the frame, which comes also in a pause: a cast that the pause breaks off is silent at once.</summary>
[In<PresentationGroup>]
public sealed class SoundVoDestroySystem : EntitySystem
{
    [Gate] readonly Query leaving = new Query().All<Sound3DFollowBuffer, UnitDestroyComponent>();

    protected override void OnUpdate()
    {
        foreach (var entity in leaving)
            foreach (var sound in Entities.GetList<Sound3DFollowBuffer>(entity))
                AudioManager.Instance.Stop(sound.soundInstanceId);
    }
}
