namespace Thornveil.Network;

// Sounds and effects.

/// <summary>A volume of 255 is the sound's own.</summary>
[Message(26)]
public readonly record struct C2H_SoundEffect(int SoundId, Vector2 Place, byte Volume, int AudioUnitId) : ILayout<C2H_SoundEffect>
{
    public C2H_SoundEffect Layout(MessageCodec c) => new(c.Field(SoundId), c.Field(Place), c.Field(Volume), c.Field(AudioUnitId));
}

[Message(87)]
public readonly record struct H2R_SoundEffect(IReadOnlyList<C2H_SoundEffect> Rows) : ILayout<H2R_SoundEffect>
{
    public H2R_SoundEffect Layout(MessageCodec c) => new(c.Rows(Rows));
}

[Message(27)]
public readonly record struct C2H_StopSoundEffect(int AudioUnitId) : ILayout<C2H_StopSoundEffect>
{
    public C2H_StopSoundEffect Layout(MessageCodec c) => new(c.Field(AudioUnitId));
}

[Message(88)]
public readonly record struct H2R_StopSoundEffect(C2H_StopSoundEffect Stop) : ILayout<H2R_StopSoundEffect>
{
    public H2R_StopSoundEffect Layout(MessageCodec c) => new(Stop.Layout(c));
}

[Message(23)]
public readonly record struct C2H_EffectSpawn(uint CreatorUnitId, Vector2 Place, byte[] Info) : ILayout<C2H_EffectSpawn>
{
    public C2H_EffectSpawn Layout(MessageCodec c) => new(c.Field(CreatorUnitId), c.Field(Place), c.Field(Info));
}

[Message(83)]
public readonly record struct H2R_EffectSpawn(C2H_EffectSpawn Effect) : ILayout<H2R_EffectSpawn>
{
    public H2R_EffectSpawn Layout(MessageCodec c) => new(Effect.Layout(c));
}

[Message(34)]
public readonly record struct C2H_FXSpawn(uint FxUnitId, int FxType, Vector2 Place, float Rotation, uint CreatorUnitId)
    : ILayout<C2H_FXSpawn>
{
    public C2H_FXSpawn Layout(MessageCodec c) => new(
        c.Field(FxUnitId), c.Field(FxType), c.Field(Place), c.Field(Rotation), c.Field(CreatorUnitId));
}

[Message(84)]
public readonly record struct H2R_FXSpawn(C2H_FXSpawn Effect) : ILayout<H2R_FXSpawn>
{
    public H2R_FXSpawn Layout(MessageCodec c) => new(Effect.Layout(c));
}

[Message(35)]
public readonly record struct C2H_FXUpdate(uint FxUnitId, byte[] UpdateData) : ILayout<C2H_FXUpdate>
{
    public C2H_FXUpdate Layout(MessageCodec c) => new(c.Field(FxUnitId), c.Field(UpdateData));
}

[Message(85)]
public readonly record struct H2R_FXUpdate(C2H_FXUpdate Update) : ILayout<H2R_FXUpdate>
{
    public H2R_FXUpdate Layout(MessageCodec c) => new(Update.Layout(c));
}

[Message(36)]
public readonly record struct C2H_FXRemove(uint FxUnitId) : ILayout<C2H_FXRemove>
{
    public C2H_FXRemove Layout(MessageCodec c) => new(c.Field(FxUnitId));
}

[Message(86)]
public readonly record struct H2R_FXRemove(C2H_FXRemove Removal) : ILayout<H2R_FXRemove>
{
    public H2R_FXRemove Layout(MessageCodec c) => new(Removal.Layout(c));
}
