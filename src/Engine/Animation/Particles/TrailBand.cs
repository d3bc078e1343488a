using Engine.Graphics;

namespace Engine.Animation;

/// <summary>Where an effect was at one step.</summary>
readonly record struct TrailPoint(Vector2 Place, float Time);

/// <summary>
/// Draws the band behind a moving point. A fast missile leaves few points; a curve through them gives the round arc.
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
            float passed = float.Lerp(path[0].Time, path[^1].Time, along / (path.Count - 1));
            float fresh = Scalar.Clamp01(1 - (now - passed) / line.Life.From);
            var middle = Smooth(path, along);
            var half = Normal(path, (int)along) * fresh * line.Width * line.Scale * scale / 2;
            return (new((middle - half) / Sprite.PixelsPerUnit, 0, line.Colors.Dye),
                new((middle + half) / Sprite.PixelsPerUnit, 1, line.Colors.Dye));
        }
    }

    static Vector2 At(List<TrailPoint> path, int index) => path[Math.Clamp(index, 0, path.Count - 1)].Place;

    static Vector2 Normal(List<TrailPoint> path, int index)
    {
        var way = At(path, index + 1) - At(path, index - 1);
        return way == default ? default : Vector2.Normalize(new(-way.Y, way.X));
    }

    static Vector2 Smooth(List<TrailPoint> path, float along)
    {
        int i = (int)along;
        Vector2 before = At(path, i - 1), from = At(path, i), to = At(path, i + 1), after = At(path, i + 2);
        return Keys.Flow(from, to, (to - before) / 2, (after - from) / 2, along - i);
    }
}
