namespace Thornveil;

/// <summary>Asks for one sound in the world. It sits on an entity of its own, which goes when the sound is played.</summary>
public struct Sound3DCreateEvent : IComponent
{
    public SoundList audioUrl;
    public MixerGroup mixerGroup;

    /// <summary>How many times it is played; 0 or less for ever.</summary>
    public int loops;

    public float loopInterval, fadeTime;
    public SoundOverlap overlap;
    public float volumeFactor, pitch;
    public Vector2 pos;
    public Entity followEntity;
    public bool playAs2D;

    /// <summary>With <see cref="netSync"/>: the id under which a host passes the sound on to the room.</summary>
    public int audioId;

    public bool netSync;

    /// <summary>The sound of a record, its volume and then its pitch varied by one draw each.</summary>
    public static Sound3DCreateEvent Of(AudioData audio, Vector2 pos, ref XorShift32 random) => Of(audio, pos) with
    {
        volumeFactor = Math.Clamp(audio.VolumeFactor + audio.VolumeVariant * random.NextFloat(-1, 1), 0, 1),
        pitch = audio.Pitch + audio.PitchVariant * random.NextFloat(-1, 1),
    };

    /// <summary>The sound exactly as its record has it.</summary>
    public static Sound3DCreateEvent Of(AudioData audio, Vector2 pos) => new()
    {
        audioUrl = audio.AudioUrl,
        mixerGroup = audio.MixerGroup,
        loops = audio.Loops,
        loopInterval = audio.LoopInterval,
        fadeTime = audio.FadeTime,
        overlap = audio.Overlap,
        volumeFactor = audio.VolumeFactor,
        pitch = audio.Pitch,
        pos = pos,
    };

    /// <summary>At once. An id that the audio table lacks, such as 0, plays nothing.</summary>
    public static void Post(EntityManager entities, int audioId, Vector2 pos) => Post(entities, audioId, pos, ref Chance.Shared);

    public static void Post(EntityManager entities, int audioId, Vector2 pos, ref XorShift32 random)
    {
        if (ConfigManager.Instance.AudioDataMap.TryGetValue(audioId, out var audio)) entities.Create(Of(audio, pos, ref random));
    }

    /// <summary>Heard by the whole room.</summary>
    public static void PostToRoom(EntityManager entities, int audioId, Vector2 pos, ref XorShift32 random)
    {
        if (ConfigManager.Instance.AudioDataMap.TryGetValue(audioId, out var audio))
            entities.Create(Of(audio, pos, ref random) with { audioId = audioId, netSync = true });
    }

    /// <summary>When the buffer is played.</summary>
    public static void Post(CommandBuffer commands, int audioId, Vector2 pos, ref XorShift32 random, Entity follow = default)
    {
        if (ConfigManager.Instance.AudioDataMap.TryGetValue(audioId, out var audio))
            commands.Create(Of(audio, pos, ref random) with { followEntity = follow });
    }

    /// <summary>For sounds whose loudness says something, such as how hard a landing was.</summary>
    public static void PostUnvaried(CommandBuffer commands, int audioId, Vector2 pos, float volumeScale = 1)
    {
        if (ConfigManager.Instance.AudioDataMap.TryGetValue(audioId, out var audio))
            commands.Create(Of(audio, pos) with { volumeFactor = Scalar.Clamp01(audio.VolumeFactor * volumeScale) });
    }
}

/// <summary>The local player swings what he holds. It sits on an entity of its own.</summary>
public record struct WeaponWhooseAudioCreateCpt(Vector2 pos) : IComponent;
