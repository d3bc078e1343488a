using ThornveilWorldSystem;

namespace ThornveilAudioSystem;

/// <summary>Surf, birds and crickets of the land around the camera. They die away on the way down.</summary>
[In<SoundAndEffectGroup>]
public sealed class EnvAudioUpdateSystem : EntitySystem
{
    const float EnvScapeFadeTime = 1.5f, EnvDepthFadeY = 270, EnvDepthFadeRange = 40;

    [Gate] readonly Query cameras = CellWindow.Cameras();
    readonly CrossFade fade = new(EnvScapeFadeTime);
    EnvScapeBank? liveBank, fadingBank;

    public void HaltPlayback()
    {
        Stop(ref liveBank);
        Stop(ref fadingBank);
        fade.Finish();
    }

    protected override void OnUpdate()
    {
        if (!AudioManager.Instance.WorldPlaybackEnabled) return;
        if (UnitManager.Instance.GetLocalPlayer().IsNone || !cameras.TryFirst(out var camera)) HaltPlayback();
        else ListenAt(Entities.Get<Position>(camera).XY);
    }

    protected override void OnDestroy() => HaltPlayback();

    void ListenAt(Vector2 place)
    {
        var scape = EnvScape.Of(BiomeManager.GetBackgroundBiomeType((int)place.Y, (int)place.X));
        if (scape != liveBank?.Scape && !fade.IsRunning)
        {
            fadingBank = liveBank;
            liveBank = new(scape);
            fade.Begin();
        }

        fade.Advance(Time.Delta);
        if (!fade.IsRunning) Stop(ref fadingBank);
        float hour = World.GetSystem<WorldTimeSystem>().WorldTime24H;
        float nearness = Scalar.InverseLerp(EnvDepthFadeY, EnvDepthFadeY + EnvDepthFadeRange, place.Y);
        liveBank?.SetVolume(nearness * fade.Share, hour);
        fadingBank?.SetVolume(nearness * (1 - fade.Share), hour);
    }

    static void Stop(ref EnvScapeBank? bank)
    {
        bank?.Stop();
        bank = null;
    }
}
