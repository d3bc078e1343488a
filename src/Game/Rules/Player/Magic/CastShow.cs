using Thornveil.Network;
using ThornveilEffectSystem;

namespace ThornveilPlayerSystem;

/// <summary>The sound and the effects around a caster of this game or of another. He has one glow at a time.</summary>
sealed class CastShow(World world, Entity player)
{
    /// <summary>The sound follows this entity, and ends with it.</summary>
    Entity soundSource;

    EffectHandle glow;

    EntityManager Entities => world.Entities;
    EffectCreateSystem Effects => world.GetSystem<EffectCreateSystem>();

    public void Start(MagicData magic, bool soundLoops = false) =>
        Play(new(soundLoops ? CastMoment.StartLooping : CastMoment.Start, magic.Id));

    public void StartAt(MagicData magic, Vector2 place, float seconds) =>
        Play(new(CastMoment.StartAt, magic.Id, place, Seconds: seconds));

    public void MoveGlow(Vector2 place, float angle) => Play(new(CastMoment.MoveGlow, Place: place, Angle: angle));

    public void Fire(MagicData magic, Vector2 place, float angle = 0) => Play(new(CastMoment.Fire, magic.Id, place, angle));

    public void Beam(MagicData magic, Vector2 from, Vector2 to, float angle) =>
        Play(new(CastMoment.Beam, magic.Id, from, angle, to));

    public void Impact(MagicData magic, Vector2 place, float angle) => Play(new(CastMoment.Impact, magic.Id, place, angle));

    public void Complete(MagicData magic) => Play(new(CastMoment.Complete, magic.Id));

    public void Stop() => Play(new(CastMoment.Stop));

    public void StopSound() => Play(new(CastMoment.StopSound));

    /// <summary>In this game alone.</summary>
    public void Show(CastCue cue)
    {
        // These also come when the world and its tables are gone.
        if (cue.Moment == CastMoment.Stop) Effects.StopForeverEffectByKey(glow);
        if (cue.Moment is CastMoment.Stop or CastMoment.StopSound) Silence();
        else Show(cue, ConfigManager.Instance.GetMagicDataByMagicId(cue.MagicId));
    }

    void Show(CastCue cue, MagicData magic)
    {
        switch (cue.Moment)
        {
            case CastMoment.Start or CastMoment.StartLooping:
                Glow(EffectCreateEvent.Following(magic.CastFXEffectId, player));
                Sound(magic, loops: cue.Moment == CastMoment.StartLooping);
                break;
            case CastMoment.StartAt:
                Glow(EffectCreateEvent.At(magic.CastFXEffectId, cue.Place) with { stopTimeOverride = cue.Seconds });
                Sound(magic, loops: false);
                break;
            case CastMoment.MoveGlow:
                Effects.Move(glow, cue.Place, cue.Angle);
                break;
            case CastMoment.Fire:
                EffectCreateEvent.At(magic.FireEffectId, cue.Place, cue.Angle).Post(Entities);
                break;
            case CastMoment.Beam:
                EffectCreateEvent.Beam(magic.FireEffectId, cue.Place, cue.End, cue.Angle).Post(Entities);
                break;
            case CastMoment.Impact:
                int effectId = ConfigManager.Instance.BulletDataMap[magic.BulletId].DestroyEffectId;
                EffectCreateEvent.At(effectId, cue.Place, cue.Angle).Post(Entities);
                break;
            case CastMoment.Complete:
                EffectCreateEvent.Following(magic.CastCompleteFXEffectId, player).Post(Entities);
                break;
        }
    }

    void Play(CastCue cue)
    {
        Show(cue);
        NetGameManager.Instance?.Report(new PlayerReport.Cast(cue));
    }

    void Glow(EffectCreateEvent request) => glow = request.effectId > 0 ? Effects.CreateEffectAndPlay(request) : default;

    void Sound(MagicData magic, bool loops)
    {
        if (magic.CastAudioUrl.Clips.Count == 0) return;

        Silence();
        var position = Entities.Get<Position>(player);
        soundSource = Entities.Create(position);
        Entities.Create(new Sound3DCreateEvent
        {
            audioUrl = magic.CastAudioUrl,
            mixerGroup = MixerGroup.SoundFX,
            loops = loops ? 0 : 1,
            volumeFactor = 1,
            pitch = 1,
            pos = position.XY,
            followEntity = soundSource,
        });
    }

    void Silence()
    {
        Entities.Destroy(soundSource);
        soundSource = Entity.None;
    }
}
