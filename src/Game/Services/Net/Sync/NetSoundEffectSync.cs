namespace Thornveil.Network;

/// <summary>The guests hear the sounds of the host's world, those of one tick in one message.</summary>
public sealed class NetSoundEffectSync : RoomSubject
{
    public const int MaxEntriesPerTick = 32;

    readonly List<C2H_SoundEffect> pending = new(MaxEntriesPerTick);

    protected internal override void Begin()
    {
        OnReport<SoundReport>(sound =>
        {
            byte volume = (byte)Round.HalfToEven(Scalar.Clamp01(sound.Volume) * byte.MaxValue);
            Enqueue(new(sound.AudioId, sound.Place, volume, AudioUnitId: 0));
        });
        FromGuest<C2H_SoundEffect>((_, sound) =>
        {
            PlayFromNetwork(sound);
            Enqueue(sound);
        });
        FromHost<H2R_SoundEffect>(batch =>
        {
            foreach (var sound in batch.Rows) PlayFromNetwork(sound);
        });
    }

    protected internal override void OnTick()
    {
        if (pending.Count > 0) Room.SendToRoom(new H2R_SoundEffect(pending));
        pending.Clear();
    }

    /// <summary>Never an endless one: no message could stop it.</summary>
    static void PlayFromNetwork(C2H_SoundEffect sound)
    {
        if (!ConfigSafe.TryGetAudio(sound.SoundId, out var audio) || audio.Loops < 1) return;
        Entities.Create(Sound3DCreateEvent.Of(audio, sound.Place, ref Chance.Shared) with
        {
            volumeFactor = (float)sound.Volume / byte.MaxValue,
        });
    }

    void Enqueue(C2H_SoundEffect sound)
    {
        if (sound.SoundId > 0 && pending.Count < MaxEntriesPerTick) pending.Add(sound);
    }
}
