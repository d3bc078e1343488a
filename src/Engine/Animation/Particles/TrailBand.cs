using Engine.Graphics;

namespace Engine.Animation;

/// <summary>Where an effect was at one step, and how far back along its blade the band reached.</summary>
readonly record struct TrailPoint(Vector2 Tip, Vector2 Inner, float Time);

/// <summary>
/// Draws the band behind a moving point. A fast blade leaves few points; a curve through them gives the round arc.
/// </summary>
static class TrailBand
{
    const int StripsAStep = 5;

    readonly record struct Vertex(Vector2 At, float Side, QuadLook Look);

    static readonly Material Material = new("trail");
    static readonly Mesh<Vertex> mesh = new(MeshKind.Quads);

    public static void Draw(Batch batch, List<TrailPoint> path, EffectLine line, float now, float scale)
    {
        if (path.Count < 2) return;
        mesh.Clear();
        var (outer, inner) = Across(0);
        for (int strip = 1; strip <= (path.Count - 1) * StripsAStep; strip++)
        {
            var (nextOuter, nextInner) = Across((float)strip / StripsAStep);
            mesh.Add(outer, nextOuter, nextInner, inner);
            outer = nextOuter;
            inner = nextInner;
        }
        batch.Use(Material);
        batch.Draw(mesh);

        (Vertex Outer, Vertex Inner) Across(float along)
        {
            float fresh =
                Scalar.Clamp01(1 - (now - float.Lerp(path[0].Time, path[^1].Time, along / (path.Count - 1))) / line.Life.From);
            var tip = Smooth(path, along, static point => point.Tip);
            var side = fresh * (line.Back > 0
                ? Smooth(path, along, static point => point.Inner) - tip
                : Normal(path, (int)along) * line.Width * line.Scale * scale);
            if (line.Back == 0) tip -= side / 2;
            return (new(tip / Sprite.PixelsPerUnit, 0, line.Colors.Dye),
                new((tip + side) / Sprite.PixelsPerUnit, 1, line.Colors.Dye));
        }
    }

    static TrailPoint At(List<TrailPoint> path, int index) => path[Math.Clamp(index, 0, path.Count - 1)];

    static Vector2 Normal(List<TrailPoint> path, int index)
    {
        var way = At(path, index + 1).Tip - At(path, index - 1).Tip;
        return way == default ? default : Vector2.Normalize(new(-way.Y, way.X));
    }

    static Vector2 Smooth(List<TrailPoint> path, float along, Func<TrailPoint, Vector2> of)
    {
        int i = (int)along;
        Vector2 before = of(At(path, i - 1)), from = of(At(path, i)), to = of(At(path, i + 1)), after = of(At(path, i + 2));
        return Keys.Flow(from, to, (to - before) / 2, (after - from) / 2, along - i);
    }
}
