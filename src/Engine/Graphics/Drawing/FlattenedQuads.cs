namespace Engine.Graphics;

/// <summary>
/// Draws quads that overlap as one picture: however faint that is, nothing shines through what lies in front of it.
/// </summary>
public sealed class FlattenedQuads : IQuadSink
{
    static readonly Texture Nothing = new PixelTexture(1, 1);

    readonly List<(Texture Texture, Quad Quad)> quads = [];
    RenderTarget? sheet;

    public void Add(Texture texture, in Quad quad) => quads.Add((texture, quad));

    /// <summary>Puts down what was added since the last time, with the batch's material and these values.</summary>
    public void Draw(Batch batch, ShaderValues values, float opacity)
    {
        var (target, view, material) = (batch.Target, batch.View, batch.Material);
        var area = Extent().Intersect(view);
        if (area is { Width: > 0, Height: > 0 })
        {
            batch.Begin(RenderTarget.Fit(ref sheet, (int)batch.TargetSize.X, (int)batch.TargetSize.Y), view);
            batch.Use(Material.Copy);
            batch.Add(Nothing, new Quad(area));
            batch.Use(material, values);
            foreach (var (texture, quad) in quads) batch.Add(texture, quad);

            batch.Begin(target, view);
            var corner = new Vector2(area.Left - view.Left, view.Top - area.Top) / view.Size;
            var part = new Vector4(corner, area.Width / view.Width, area.Height / view.Height);
            batch.Add(sheet!, new Quad(area, part, Color.White.WithAlpha(opacity)));
        }
        quads.Clear();
    }

    Rect Extent()
    {
        Vector2 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (var (_, quad) in quads)
        {
            min = Vector2.Min(min, quad.Bounds.Min);
            max = Vector2.Max(max, quad.Bounds.Max);
        }
        return quads.Count > 0 ? Rect.FromCorners(min, max) : default;
    }
}
