using ThornveilRenderCameraSystem;

namespace Thornveil;

/// <summary>Makes light entities: for the render entities of lamps, and for whoever asks.</summary>
[In<PictureGroup>, After<LightUpdateSystem>, After<RetiredPictureSystem>]
public sealed class TileLightCreateSystem : EntitySystem
{
    const float WarmLightIntensityScale = 0.88f, WarmLightStrengthScale = 0.85f;

    /// <summary>The share of its own tint that a pure red keeps.</summary>
    const float RedKeeps = 0.65f;

    static readonly Vector3 WarmLightFilter = new(1, 0.78f, 0.45f);

    [Gate] readonly Query requests = new Query().All<TileLightCreateComponent, Position>();

    /// <summary>Neutral and cold colours are warmed fully; the redder one is already, the less.</summary>
    public static Vector3 ApplyWarmLightColor(Vector3 color)
    {
        float warming = 1 - RedKeeps * Scalar.Clamp01(color.X - color.Z);
        return WarmLightIntensityScale * Vector3.Lerp(color, color * WarmLightFilter, warming);
    }

    public static float ApplyWarmLightStrength(float strength) => strength * WarmLightStrengthScale;

    /// <summary>It shines at once. Whoever made it destroys it.</summary>
    public Entity CreateTileLight(
        Vector2 pos, Vector3 color, float strenght, float twinkleScaleOffset, float twinkleIntervalFactor)
    {
        float strength = ApplyWarmLightStrength(strenght);
        var light = Entities.Create(new Position(new(pos, GameLayers.LIGHT_CURTAIN_LAYER)));
        Entities.Add(light, new TileLightColorComponent(ApplyWarmLightColor(color)));
        Entities.Add(light, new TileLightMeshComponent(strength) { Rays = TileLightMeshUpdateSystem.RaysFrom(pos, strength) });
        if (twinkleScaleOffset > 0) Entities.Add(light, new TileLightTwinkleComponent(twinkleScaleOffset, twinkleIntervalFactor));
        return light;
    }

    protected override void OnUpdate()
    {
        foreach (var lamp in requests.Snapshot())
        {
            var (swell, speed, offset, color, strength) = Entities.Get<TileLightCreateComponent>(lamp);
            Commands.Remove<TileLightCreateComponent>(lamp);

            // Dark until the lamp's switch has been read.
            var light = CreateTileLight(Entities.Get<Position>(lamp).XY + offset, color, 0, swell, speed);
            Entities.Add(lamp, new TileLightComponent(light, ApplyWarmLightStrength(strength)));
            Entities.EnsureList<LinkedEntity>(lamp).Replace([new(lamp), new(light)]);
        }
    }
}
