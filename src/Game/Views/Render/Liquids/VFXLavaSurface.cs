using Engine.Animation;
using Engine.Graphics;
using Engine.Scene;

namespace Thornveil;

/// <summary>Sparks and bubbles along the lava's surface. What it draws itself is the heat in the air above.</summary>
public sealed class VFXLavaSurface : Renderer
{
    const int PointsPerCell = 3;
    const float HeatHeight = 1.5f;

    static readonly Material Heat = new("light/halo");

    /// <summary>In pixels, as effects measure.</summary>
    readonly List<Vector2> points = [];
    EffectRenderer sparks = null!;

    public int SurfaceCount => points.Count / PointsPerCell;

    /// <param name="surface">In world units; empty stops the sparks.</param>
    public void Show(List<Vector2> surface)
    {
        points.Clear();
        foreach (var point in surface) points.Add(point * Sprite.PixelsPerUnit);
        Enabled = points.Count > 0;
        sparks.Playing.Set("SparkRate", SurfaceCount);
        sparks.Playing.Set("BubbleRate", SurfaceCount);
        if (Enabled) sparks.Play();
        else sparks.Stop();
    }

    protected override void OnCreate()
    {
        Object.Layer = RenderLayers.Distortion;
        Material = Heat;
        var holder = new SceneObject("Sparks", Object) { LocalPosition = new(0, 0, GameLayers.LIQUID_LAYER - 1) };
        sparks = holder.Add(new EffectRenderer { Effect = Effects.Content["Lava_Surface"], PlaysAtOnce = false });
        sparks.Playing.Points = points;
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        DistortionFeatureUsageRegistry.SetDistortionActive(this, true);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        DistortionFeatureUsageRegistry.SetDistortionActive(this, false);
    }

    protected override void Draw(Batch batch)
    {
        foreach (var point in points)
            batch.Add(null, new Quad(Rect.FromCenter(point / Sprite.PixelsPerUnit + new Vector2(0, HeatHeight / 3),
                new(HeatHeight))));
    }
}
