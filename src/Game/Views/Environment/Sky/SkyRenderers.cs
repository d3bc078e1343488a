using Engine.Graphics;

namespace Thornveil;

/// <summary>Fills all that the land leaves open: with the air's colours, or with a pattern such as the stars.</summary>
public sealed class SkyRenderer : BackdropRenderer
{
    /// <summary>Its path; it repeats both ways.</summary>
    public string? Picture { get; set; }

    Texture? pattern;

    protected override void OnCreate() => pattern = LoadRepeating(Picture, Sampling.Landscape with { RepeatDown = true });

    protected override void Draw(Batch batch, BgCamera camera)
    {
        var open = Rect.FromCorners(batch.View.Min with { Y = camera.Skyline }, batch.View.Max);
        if (open.Height > 0) batch.Add(pattern, new Quad(open));
    }
}

/// <summary>The sun or the moon, as large as its object's scale.</summary>
public sealed class PlanetRenderer : BackdropRenderer
{
    /// <summary>Below the horizon it goes out over this much of its arc: from high up the land would not hide it.</summary>
    const float Afterglow = 0.25f;

    public Sprite Sprite { get; set; } = Sprite.Missing;

    /// <summary>Its place, as <see cref="Planets"/> gives it.</summary>
    public Vector2 Arc { get; set; }

    protected override void Draw(Batch batch, BgCamera camera)
    {
        float opacity = Scalar.InverseLerp(-Afterglow, 0, Arc.Y);
        var place = Rect.FromCenter(camera.PlaceOnArc(Arc), Sprite.SizeInUnits * Object.LocalScale);
        if (opacity > 0) batch.Add(Sprite, place, Color.White.WithAlpha(opacity));
    }
}

/// <summary>A cloud that drifts, and comes again every <see cref="layerSizeX"/> units.</summary>
public sealed class BackGroundLayerCloudComponent : BackdropRenderer
{
    /// <summary>How far it moves for each column that the camera moves.</summary>
    public float offsetRatioX;

    /// <summary>How far it has sunk when seen from very high up.</summary>
    public float sink;

    /// <summary>Units a second.</summary>
    public float horizonMoveSpeed;

    public float layerSizeX = 64;
    public float opacity = 1;

    public BackGroundLayerCloudComponent() => Shader = "cloud";

    public Sprite Sprite { get; set; } = Sprite.Missing;

    public void Drift(float seconds)
    {
        var place = Object.LocalPosition;
        Object.LocalPosition = place with { X = (place.X + horizonMoveSpeed * seconds) % layerSizeX };
    }

    protected override void Draw(Batch batch, BgCamera camera)
    {
        var size = Sprite.SizeInUnits * Object.LocalScale;
        float reach = batch.View.Right + MathF.Abs(size.X) / 2, y = Object.LocalPosition.Y - camera.Altitude * sink;
        float first = Scalar.Repeat(Object.LocalPosition.X + camera.Eye.X * offsetRatioX + reach, layerSizeX) - reach;
        for (float x = first; x < reach; x += layerSizeX)
            batch.Add(Sprite, Rect.FromCenter(new(x, y), size), Color.White.WithAlpha(opacity));
    }
}
