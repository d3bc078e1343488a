namespace Engine.Audio;

/// <summary>One volume for many voices; that of its parent counts too.</summary>
public sealed class AudioGroup(AudioGroup? parent = null)
{
    public float Volume { get; set; } = 1;

    internal float Gain => Volume * (parent?.Gain ?? 1);
}
