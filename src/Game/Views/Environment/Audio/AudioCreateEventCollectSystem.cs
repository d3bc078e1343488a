using Thornveil.Network;

namespace ThornveilAudioSystem;

/// <summary>Plays each request for a sound and takes it out of the world. Between worlds it goes unheard.</summary>
[In<SoundAndEffectGroup>, After<AudioListenerSystem>]
public sealed class AudioCreateEventCollectSystem : EntitySystem
{
    const float AudioRangeMax = 40;

    /// <summary>In cells. Equal sounds of one frame that are this close are played as one, or nine blocks would bang.</summary>
    const float OnePlace = 5;

    [Gate] readonly Query requests = new Query().All<Sound3DCreateEvent>();
    readonly Query players = new Query().All<PlayerUnitComponent, Position>();

    /// <summary>What has begun in this frame.</summary>
    readonly List<(IReadOnlyList<string> Clips, Vector2 Place)> begun = [];

    protected override void OnUpdate()
    {
        foreach (var request in requests.Snapshot())
        {
            var sound = Entities.Get<Sound3DCreateEvent>(request);
            Entities.Destroy(request);
            if (!AudioManager.Instance.WorldPlaybackEnabled) continue;
            TryQueueNetBroadcast(sound);
            if (!IsHeardAlready(sound)) Play(sound);
        }
        begun.Clear();
    }

    /// <summary>Never true of one that goes on or moves: somebody will end or follow it.</summary>
    bool IsHeardAlready(in Sound3DCreateEvent sound)
    {
        if (sound is not { loops: 1, followEntity.IsNone: true }) return false;
        foreach (var (clips, place) in begun)
            if (clips == sound.audioUrl.Clips && Vector2.Distance(place, sound.pos) <= OnePlace) return true;
        begun.Add((sound.audioUrl.Clips, sound.pos));
        return false;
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
