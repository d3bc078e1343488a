using ThornveilEffectSystem;

namespace ThornveilPlayerSystem;

/// <summary>The sound and the effect around a caster. He has one of each at a time.</summary>
sealed class CastShow(Caster caster)
{
    /// <summary>The sound follows this entity, and ends with it.</summary>
    Entity soundSource;

    EffectHandle effect;

    EntityManager Entities => caster.Entities;
    EffectCreateSystem Effects => caster.World.GetSystem<EffectCreateSystem>();

    public void Start(MagicData magic, bool soundLoops = false) =>
        Start(magic, EffectCreateEvent.Following(magic.CastFXEffectId, caster.Player), soundLoops);

    public void Start(MagicData magic, EffectCreateEvent castEffect, bool soundLoops = false)
    {
        effect = castEffect.effectId > 0 ? Effects.CreateEffectAndPlay(castEffect) : default;
        if (magic.CastAudioUrl.Clips.Count == 0) return;

        StopSound();
        soundSource = Entities.Create(Entities.Get<Position>(caster.Player));
        Entities.Create(new Sound3DCreateEvent
        {
            audioUrl = magic.CastAudioUrl,
            mixerGroup = MixerGroup.SoundFX,
            loops = soundLoops ? 0 : 1,
            volumeFactor = 1,
            pitch = 1,
            pos = caster.Feet,
            followEntity = soundSource,
        });
    }

    public void MoveEffect(Vector2 place, float angle) => Effects.Move(effect, place, angle);

    public void Complete(MagicData magic) =>
        EffectCreateEvent.Following(magic.CastCompleteFXEffectId, caster.Player).Post(Entities);

    public void Stop()
    {
        Effects.StopForeverEffectByKey(effect);
        StopSound();
    }

    public void StopSound()
    {
        if (!Entities.Exists(soundSource)) return;
        Entities.Add<UnitDestroyComponent>(soundSource);
        caster.World.GetSystem<NextFrameCommands>().CreateBuffer().Destroy(soundSource);
        soundSource = Entity.None;
    }
}
