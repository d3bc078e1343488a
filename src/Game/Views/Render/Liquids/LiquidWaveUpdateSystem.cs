using ThornveilTileSystem;

namespace ThornveilRenderCameraSystem;

/// <summary>The rings that run outwards from a splash, at five tiles a second.</summary>
/// <param name="waveCenterPos">The middle of its column, and the row of the surface it runs on.</param>
public record struct RenderLiquidWaveBufferData(Vector2 waveCenterPos, float timer, float amplitude)
{
    /// <summary>Of the amplitude: what is lost in a second, and over π columns.</summary>
    public const float Fading = 0.1f;

    const float Tightness = 2, Speed = 10;

    /// <summary>How far it lifts the surface at this place; 0 beyond its reach.</summary>
    public readonly float LiftAt(float x)
    {
        float away = x - waveCenterPos.X, height = amplitude - Fading * Math.Abs(away) / MathF.PI;
        return height > 0 ? -height * MathF.Cos(Tightness * Math.Abs(away) - Speed * timer) : 0;
    }
}

/// <summary>Keeps the waves: they follow the water's surface up and down, and die away.</summary>
[In<PictureGroup>]
public sealed class LiquidWaveUpdateSystem : TileSystem
{
    const float Beside = 3;

    readonly List<RenderLiquidWaveBufferData> waves = [];

    public ReadOnlySpan<RenderLiquidWaveBufferData> Waves => System.Runtime.InteropServices.CollectionsMarshal.AsSpan(waves);

    /// <summary>
    /// A splash that nobody can see makes no wave, nor does one beside a wave that is nearly as high: running water splashes
    /// in every frame, and each wave is summed for every point of the surface.
    /// </summary>
    public void Splash(Vector2 center, float amplitude)
    {
        if (!Tiles.Grid.At(center).Has<RenderTileSignComponent>()) return;
        foreach (var wave in waves)
            if (Vector2.Distance(wave.waveCenterPos, center) < Beside && wave.amplitude > amplitude / 2) return;
        waves.Add(new(center, timer: 0, amplitude));
    }

    protected override void OnCreate()
    {
        if (World.FindSystem<LiquidWaterUpdateSystem>() is { } flow) flow.Splashed += Splash;
    }

    protected override void Update(TileGrid grid)
    {
        for (int index = 0; index < waves.Count; index++)
        {
            var (center, timer, amplitude) = waves[index];
            var cell = grid.At(center);
            if (cell.Water > 0 && cell.Above.Water > 0) center.Y++;
            else if (cell.Water == 0 && cell.Below.Water > 0) center.Y--;
            waves[index] = new(center, timer + Time.Delta, amplitude - RenderLiquidWaveBufferData.Fading * Time.Delta);
        }
        waves.RemoveAll(static wave => wave.amplitude <= 0);
    }
}
