using Engine.Graphics;
using Engine.Interface;
using Vesk.Utils.Components;

namespace Thornveil.Tests;

public class MeshEffectTests : GameFixture
{
    /// <summary>Two grey squares side by side, from 0 to 20.</summary>
    static Sketch Modified(MeshEffect effect)
    {
        var sketch = new Sketch();
        foreach (int left in new[] { 0, 10 }) sketch.Add(Sprite.White, new(left, 0, 10, 10), new(100, 100, 100, 255));
        effect.ModifyMesh(sketch);
        return sketch;
    }

    [Theory]
    [InlineData(Gradient.Blend.Multiply, 0, 0, 50, 100)]
    [InlineData(Gradient.Blend.Multiply, 0.5f, 0, 0, 50)]
    [InlineData(Gradient.Blend.Add, 0, 100, 228, 255)]
    [InlineData(Gradient.Blend.Override, 0, 0, 128, 255)]
    public void AGradientSpansTheWholeGraphic(Gradient.Blend blend, float offset, int left, int middle, int right)
    {
        var corners = Modified(new Gradient { BlendMode = blend, Offset = offset }).Vertices.ToArray();
        Assert.Equal([left, middle, right], corners.DistinctBy(corner => corner.Position.X).Select(corner => (int)corner.Tint.R));
    }

    [Fact]
    public void AnOutlineLiesInRingsBehindItsGraphic()
    {
        var outline = new CircleOutline { circleCount = 2, effectDistance = new(4) };
        var copies = Modified(outline).Vertices.ToArray().Chunk(8).Select(copy => copy[0]).ToList();
        Assert.Equal([new(0, 2), new(0, -2), new(4, 0), new(0, 4), new(-4, 0), new(0, -4), Vector2.Zero],
            copies.Select(corner => Vector2.Round(corner.Position)));
        Assert.Equal([0, 0, 0, 0, 0, 0, 100], copies.Select(corner => (int)corner.Tint.R));
    }
}
