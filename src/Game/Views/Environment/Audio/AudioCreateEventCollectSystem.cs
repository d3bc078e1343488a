using Thornveil.Network;

namespace ThornveilAudioSystem;

/// <summary>Plays each request for a sound and takes it out of the world. Between worlds it goes unheard.</summary>
[In<SoundAndEffectGroup>, After<AudioListenerSystem>]
public sealed class AudioCreateEventCollectSystem : EntitySystem
{
    const float AudioRangeMax = 40;

    [Gate] readonly Query requests = new Query().All<Sound3DCreateEvent>();
    readonly Query players = new Query().All<PlayerUnitComponent, Position>();

    protected override void OnUpdate()
    {
        foreach (var request in requests.Snapshot())
        {
            var sound = Entities.Get<Sound3DCreateEvent>(request);
            Entities.Destroy(request);
            if (!AudioManager.Instance.WorldPlaybackEnabled) continue;
            TryQueueNetBroadcast(sound);
            Play(sound);
        }
    }

    /// <summary>An endless sound is never passed on: nobody could tell the others when it ends.</summary>
    void TryQueueNetBroadcast(in Sound3DCreateEvent sound)
    {
        if (sound is not { netSync: true, audioId: > 0, loops: > 0 }) return;
        if (NetGameManager.Instance is not { IsHost: true } room) return;
        if (IsWithinListenerRange(sound.pos)) room.Report(new SoundReport(sound.audioId, sound.pos, sound.volumeFactor));
    }

    bool IsWithinListenerRange(Vector2 place)
    {
        foreach (var player in players)
            if (Vector2.Distance(Entities.Get<Position>(player).XY, place) <= AudioRangeMax) return true;
        return players.IsEmpty;
    }

    void Play(in Sound3DCreateEvent sound)
    {
        if (sound.volumeFactor <= 0 || !sound.audioUrl.TryPickAudioResourcePath(out string path)) return;
        if (!Entities.Exists(sound.followEntity))
        {
            // Whoever would have ended an endless one is gone.
            if (sound.loops > 0 || sound.followEntity.IsNone) AudioManager.Instance.PlayAndForget(path, sound);
            return;
        }

        var instanceId = AudioManager.Instance.Play(path, sound);
        if (instanceId != 0) World.GetSystem<SoundVoFollowEntitySystem>().Follow(instanceId, sound.followEntity);
    }
}
