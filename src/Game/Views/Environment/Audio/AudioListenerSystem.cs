using Engine.Audio;

namespace ThornveilAudioSystem;

/// <summary>The ears are where the camera is.</summary>
[In<SoundAndEffectGroup>]
public sealed class AudioListenerSystem : EntitySystem
{
    [Gate] readonly Query cameras = CellWindow.Cameras();

    protected override void OnUpdate()
    {
        if (cameras.TryFirst(out var camera)) Mixer.Listener = Entities.Get<Position>(camera).XY;
    }
}
