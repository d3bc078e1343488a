using Engine.Graphics;
using Engine.Resources;
using Engine.Scene;

namespace Thornveil;

/// <summary>On the root of a land's layers. Pixels are dear: no layer is drawn where a nearer one is solid.</summary>
public sealed class Landscape : Behaviour
{
    BackGroundLayerComponent[] layers = [];
    BgCamera? shownBy;

    public float HiddenBelow(float distance, BgCamera camera)
    {
        float height = BgCamera.View.Bottom;
        foreach (var layer in layers)
            if (layer.Object.LocalPosition.Z < distance) height = Math.Max(height, layer.GroundLine(camera));
        return height;
    }

    /// <summary>Also for a template: decoding a land's pictures takes longer than a frame.</summary>
    public void PreparePictures()
    {
        foreach (var layer in Object.AllInChildren<BackGroundLayerComponent>())
            if (layer.Picture is { } path) Assets.Find<Texture>(path)?.Prepare();
    }

    protected override void OnEnable()
    {
        layers = [.. Object.AllInChildren<BackGroundLayerComponent>()];
        (shownBy = Object.GetInParents<BgCamera>())?.Landscapes.Add(this);
    }

    protected override void OnDisable() => shownBy?.Landscapes.Remove(this);
}

/// <summary>
/// One picture of a land. It repeats sideways, and its lowest row runs on downwards. Its object stands on its ground
/// line, the height below which it has no gap.
/// </summary>
public sealed class BackGroundLayerComponent : BackdropRenderer
{
    /// <summary>How far it moves for each column that the camera moves.</summary>
    public float offsetRatioX;

    /// <summary>How far it has sunk when seen from very high up.</summary>
    public float sink;

    /// <summary>The picture's first row with anything in it, and that of its ground line.</summary>
    public int firstRow, solidRow;

    Texture? texture;

    public BackGroundLayerComponent() => Shader = "land";

    public string? Picture { get; set; }

    public float GroundLine(BgCamera camera) => Object.LocalPosition.Y - camera.Altitude * sink;

    protected override void OnCreate() => texture = LoadRepeating(Picture, Sampling.Landscape);

    protected override void Draw(Batch batch, BgCamera camera)
    {
        if (texture is null) return;
        var unitsAPixel = Object.LocalScale / Sprite.PixelsPerUnit;
        var size = texture.Size * unitsAPixel;
        float left = Scalar.Repeat(Object.LocalPosition.X + camera.Eye.X * offsetRatioX, size.X);
        float top = GroundLine(camera) + solidRow * unitsAPixel.Y;

        float bottom = Object.Parent?.Get<Landscape>()?.HiddenBelow(Object.LocalPosition.Z, camera) ?? batch.View.Bottom;
        float highest = top - firstRow * unitsAPixel.Y;
        var seen = Rect.FromCorners(new(batch.View.Left, bottom), new(batch.View.Right, highest));
        if (seen.Height <= 0) return;
        var fromItsCorner = new Vector4(seen.Left - left, top - seen.Top, seen.Width, seen.Height);
        batch.Add(texture, new Quad(seen, fromItsCorner / new Vector4(size, size.X, size.Y), PackedColor.White));
    }
}
