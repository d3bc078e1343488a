using Engine.Graphics;

namespace Engine.Interface;

/// <summary>
/// Has the cameras draw the interface nodes at and below its object: a bar or a mark that stands in the world.
/// </summary>
public sealed class WorldCanvas : Renderer
{
    readonly Showing showing = new();
    readonly CanvasMesh mesh = new();

    public WorldCanvas() => Stages = DrawStage.Glow;

    protected override void Draw(Batch batch)
    {
        // Letters are painted in steps of half an octave, so that zooming does not paint them anew in every frame.
        float density = batch.TargetSize.Y / batch.View.Height * Math.Abs(Object.Scale.Y);
        if (density == 0) return;
        density = MathF.Pow(2, MathF.Ceiling(MathF.Log2(density) * 2) / 2);

        showing.Update(Object);
        mesh.Update(showing, new(Matrix3x2.Identity, density, SnapsToPixels: false));
        mesh.Draw(batch, aboveBlur: false);
    }

    /// <summary>Those that wait in pools hold nothing on the GPU. The mesh goes there again when it is drawn.</summary>
    protected override void OnDisable()
    {
        base.OnDisable();
        mesh.Dispose();
    }
}

/// <summary>Words that stand in the world, centred on their object. All its sizes are world units.</summary>
public sealed class WorldText : Label
{
    const float UsualSize = 0.4f;

    public WorldText()
    {
        FontSize = UsualSize;
        Alignment = Alignment.Center;
        Wrap = false;
    }

    /// <summary>Its order among other renderers is set here.</summary>
    public WorldCanvas Renderer => Object.GetOrAdd<WorldCanvas>();

    protected override void OnEnable() => Renderer.Enabled = true;
}
