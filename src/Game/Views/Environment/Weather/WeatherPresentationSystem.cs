using Engine.Graphics;
using ThornveilWorldSystem;

namespace ThornveilWeather;

/// <summary>The storm as it is seen and heard at the camera: rain or snow by the land, less of it below the ground.</summary>
[In<PresentationGroup>]
public sealed class WeatherPresentationSystem : EntitySystem
{
    const float ModeCrossfadeSeconds = 1, StopFadeSeconds = 1.5f, ExposureSeconds = 0.75f;

    /// <summary>Seconds by which a thunderclap may be early or late and still be played.</summary>
    const float ThunderEarlyGraceSeconds = 0.05f, ThunderLateGraceSeconds = 0.5f;

    readonly Query localPlayers = LocalPlayer.DeadOrAlive();
    WeatherAudioController audio = new(Profile);
    float spatialVisualWeight = 1, spatialAudioWeight = 1;
    Vector2 lastPlace;

    /// <summary>The last frame of the storm, which fades out after its end.</summary>
    WeatherEnvironmentOverride storm;

    /// <summary>Null in clear weather.</summary>
    public WeatherVfxController? Vfx { get; private set; }

    /// <summary>How many thunderclaps have been played since the game started.</summary>
    public int ThundersPlayed { get; private set; }

    static WeatherProfile Profile => WeatherProfileProvider.GetThunderstorm();

    public void CleanupPresentation()
    {
        audio.StopAll();
        Vfx?.Dispose();
        Vfx = null;
    }

    protected override void OnUpdate()
    {
        var weather = WeatherApi.Weather;
        ref var local = ref weather.Local;
        if (weather.State.IsActive)
        {
            storm = weather.Override;
            local.fadeOutRemaining = StopFadeSeconds;
        }
        else local.fadeOutRemaining = Math.Max(0, local.fadeOutRemaining - Time.Delta);

        // Until he is there, the camera looks at where the last visit ended.
        if (!WeatherApi.IsPresenting || local.fadeOutRemaining == 0 || localPlayers.IsEmpty || Camera.Main is not { } camera)
        {
            if (Vfx is not null) CleanupPresentation();
            return;
        }

        var view = camera.View;
        bool leaps = Vector2.Distance(view.Center, lastPlace) > BackgroundSystem.Leap;
        lastPlace = view.Center;
        if (Vfx is null || (leaps && ModeAt(view.Center) != local.localMode)) BeginAt(view.Center, ref local);
        FollowTemperature(view.Center, ref local);
        ApplyPresentation(view, local);
        ProcessThunderQueue(weather, view);
    }

    protected override void OnDestroy() => CleanupPresentation();

    /// <summary>
    /// Whoever enters a world in a storm, or wakes at home, has its snow or its silence at once, not after a second of rain.
    /// </summary>
    void BeginAt(Vector2 place, ref WeatherLocalRuntime local)
    {
        CleanupPresentation();
        Vfx = new();
        audio = new(Profile);
        local.localMode = local.targetMode = ModeAt(place);
        local.modeBlend = 0;
        spatialVisualWeight = WeatherExposureResolver.Evaluate(place).visualWeight;
        // The sound swells like the music: the loading view still hides the world.
        spatialAudioWeight = 0;
    }

    void FollowTemperature(Vector2 place, ref WeatherLocalRuntime local)
    {
        local.temperatureTickAccum += Time.Delta;
        if (local.temperatureTickAccum >= Profile.weatherModeTick)
        {
            local.temperatureTickAccum = 0;
            local.targetMode = ModeAt(place);
        }

        float wanted = local.targetMode == local.localMode ? 0 : 1;
        local.modeBlend = Scalar.MoveTowards(local.modeBlend, wanted, Time.Delta / ModeCrossfadeSeconds);
        if (local.modeBlend < 1) return;
        local.localMode = local.targetMode;
        local.modeBlend = 0;
    }

    static WeatherLocalMode ModeAt(Vector2 place) =>
        WeatherTemperatureResolver.ResolveMode(place, Profile.snowTemperatureThreshold);

    void ApplyPresentation(Rect view, in WeatherLocalRuntime local)
    {
        var exposure = WeatherExposureResolver.Evaluate(view.Center);
        spatialVisualWeight = Scalar.MoveTowards(spatialVisualWeight, exposure.visualWeight, Time.Delta / ExposureSeconds);
        spatialAudioWeight = Scalar.MoveTowards(spatialAudioWeight, exposure.audioWeight, Time.Delta / ExposureSeconds);

        float masterFade = local.fadeOutRemaining / StopFadeSeconds;
        float snow = local.SnowShare * masterFade;
        float rain = masterFade - snow;
        Vfx!.SetParams(storm.amountNormalized * spatialVisualWeight, storm.windX, rain, snow);
        Vfx.FollowCamera(view);
        audio.UpdateLoop(storm.rainVolume * rain * spatialAudioWeight, storm.snowVolume * snow * spatialAudioWeight);
    }

    void ProcessThunderQueue(WeatherSingleton weather, Rect view)
    {
        float now = World.GetSystem<WorldTimeSystem>().PlayWorldTime;
        foreach (ref var thunder in weather.Thunder)
        {
            if (thunder.weatherRevision != weather.State.revision)
                thunder = thunder with { presented = true, flashRemaining = 0 };
            float lateness = now - thunder.scheduledAuthorityWorldTime;
            if (thunder.presented || lateness < -ThunderEarlyGraceSeconds) continue;

            thunder.presented = true;
            weather.Local.MarkApplied(thunder.weatherRevision, thunder.thunderSequence);
            // There is no thunder in snow.
            if (lateness <= ThunderLateGraceSeconds && weather.Local.localMode == WeatherLocalMode.Rain) Play(ref thunder, view);
        }
        weather.Thunder.RemoveAll(static thunder => thunder is { presented: true, flashRemaining: <= 0 });
    }

    void Play(ref WeatherPendingThunder thunder, Rect view)
    {
        ThundersPlayed++;
        audio.PlayThunder(thunder.kind, spatialAudioWeight);
        if (thunder.kind != ThunderKind.Near) return;
        thunder.flashRemaining = Profile.nearLightningDuration;
        if (spatialVisualWeight > 0) WeatherLightningController.PlayNearFlash(thunder.visualSeed, view, Vfx!.Root);
    }
}
