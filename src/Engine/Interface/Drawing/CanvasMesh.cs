using System.Runtime.InteropServices;
using Engine.Graphics;
using Engine.Text;

namespace Engine.Interface;

/// <param name="FromWorld">To the units that the batch draws in.</param>
/// <param name="Density">Screen pixels for each unit of the root.</param>
/// <param name="SnapsToPixels">The batch's units are pixels, and what is neither scaled nor turned stands on whole ones.</param>
readonly record struct Projection(Matrix3x2 FromWorld, float Density, bool SnapsToPixels);

/// <summary>
/// All quads of a <see cref="Showing"/> in one mesh that stays on the GPU until something changes. Letters and pictures
/// come from two textures at once, so a whole panel is mostly one call.
/// </summary>
sealed class CanvasMesh : IDisposable
{
    /// <summary>Up to this scale letters are not painted anew, so that a panel which pops up costs nothing.</summary>
    const float TolerableScale = 1.25f;

    /// <summary>Shadows and overflowing words reach beyond their rectangle; what is further from its mask is left out.</summary>
    const float CullingMargin = 200;

    static readonly Material Plain = new("interface"), Masked = new("interface-masked");

    readonly record struct State(bool AboveBlur, Material Material, Rect? Box, Mask? Shape);

    record struct Run(State State, int First, int Count = 0, Texture? Picture = null, Texture? Letters = null);

    readonly Mesh<CanvasVertex> mesh = new(MeshKind.Quads);
    readonly List<Run> runs = [];
    readonly ShaderValues values = new();
    (int Showing, int Glyphs, Projection Projection) built;

    public void Update(Showing showing, Projection projection)
    {
        if (built == (showing.Version, Glyphs.Generation, projection)) return;
        built = (showing.Version, Glyphs.Generation, projection);
        mesh.Clear();
        runs.Clear();
        foreach (ref readonly var entry in showing.Entries)
            if (entry.Surroundings.Alpha > 0 && entry.Graphic.Color.A > 0)
                Add(entry.Graphic, entry.Surroundings, showing.RootScale);
    }

    public void Draw(Batch batch, bool aboveBlur)
    {
        foreach (ref var run in CollectionsMarshal.AsSpan(runs))
        {
            if (run.State.AboveBlur != aboveBlur) continue;
            values.Set("letters", run.Letters ?? Texture.White);
            if (run.State.Shape is { } shape) Describe(shape);
            if (run.State.Box is { } box) batch.PushClip(box.Bounds(built.Projection.FromWorld));
            batch.Use(run.State.Material, values);
            batch.Draw(mesh, run.Picture, run.First, run.Count);
            if (run.State.Box is not null) batch.PopClip();
        }
    }

    public void Dispose() => mesh.Dispose();

    void Add(Graphic graphic, in Surroundings around, Vector2 rootScale)
    {
        var area = graphic.Box.Rect;
        var toWorld = graphic.Object.LocalToWorld;
        if (around.Box?.Overlaps(area.Grow(CullingMargin).Bounds(toWorld)) == false) return;

        float scale = new Vector2(toWorld.M21, toWorld.M22).Length() / Math.Abs(rootScale.Y);
        var sketch = graphic.SketchAt(built.Projection.Density * (scale > TolerableScale ? MathF.Ceiling(scale) : 1));
        var matrix = toWorld * built.Projection.FromWorld;
        if (built.Projection.SnapsToPixels && matrix.M12 == 0 && Math.Abs(scale - 1) < 1e-3f)
        {
            var corner = Vector2.Transform(new(area.Left, area.Top), matrix);
            matrix.Translation += Vector2.Round(corner + new Vector2(0.01f)) - corner;
        }

        var material = graphic.Material ?? (around.Shape is null ? Plain : Masked);
        var state = new State(around.Rank.AboveBlur, material, around.Box, around.Shape);
        for (int quad = 0; quad < sketch.Textures.Length; quad++)
        {
            var corners = sketch.Vertices.Slice(quad * 4, 4);
            Continue(state, sketch.Textures[quad], isLetter: corners[0].Look.A != 0);
            foreach (var corner in corners)
                mesh.Add(new CanvasVertex(Vector2.Transform(corner.Position, matrix), corner.Uv,
                    Faded(corner.Tint, around.Alpha), corner.Look with { B = graphic.Grey ? (byte)1 : (byte)0 }));
        }
    }

    /// <summary>Adds the next quad to the last run, or begins a new one when it does not fit there.</summary>
    void Continue(in State state, Texture texture, bool isLetter)
    {
        if (runs.Count == 0 || !Fits(CollectionsMarshal.AsSpan(runs)[^1], state, texture, isLetter))
            runs.Add(new(state, mesh.Count));
        ref var run = ref CollectionsMarshal.AsSpan(runs)[^1];
        if (isLetter) run.Letters = texture;
        else run.Picture = texture;
        run.Count += 4;
    }

    static bool Fits(in Run run, in State state, Texture texture, bool isLetter)
    {
        var taken = isLetter ? run.Letters : run.Picture;
        return (taken is null || taken == texture) && run.State == state;
    }

    void Describe(Mask mask)
    {
        var image = mask.Shape == MaskShape.Picture ? mask.Object.Get<Image>() : null;
        var sprite = image?.Sprite ?? Sprite.White;
        var area = (image?.PictureArea ?? mask.Box.Rect).Bounds(mask.Object.LocalToWorld * built.Projection.FromWorld);
        values.Set("maskArea", new Vector4(area.Left, area.Top, area.Width, -area.Height))
            .Set("maskIsRound", mask.Shape == MaskShape.Round ? 1 : 0)
            .Set("mask", sprite.Texture)
            .Set("maskPart", sprite.Part);
    }

    static PackedColor Faded(PackedColor tint, float alpha) =>
        alpha == 1 ? tint : new((byte)(tint.R * alpha), (byte)(tint.G * alpha), (byte)(tint.B * alpha), (byte)(tint.A * alpha));
}
