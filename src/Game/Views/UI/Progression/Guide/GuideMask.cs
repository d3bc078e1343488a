using Engine.Graphics;
using Engine.Interface;

namespace Thornveil;

/// <summary>Lays its colour over everything but one node. It catches no pointers: the guide only points.</summary>
public sealed class GuideMask : Graphic
{
    const float Margin = 6;

    Rect lit;

    public LayoutBox? Light { get; set; }

    protected override void OnLateUpdate()
    {
        if (Light is not null) Change(ref lit, Light.BoundsIn(Object).Grow(Margin));
    }

    protected override void Draw(Sketch sketch, Rect area)
    {
        var hole = lit.Intersect(area);
        Dim(area.Min, new(area.Right, hole.Bottom));
        Dim(new(area.Left, hole.Top), area.Max);
        Dim(new(area.Left, hole.Bottom), new(hole.Left, hole.Top));
        Dim(new(hole.Right, hole.Bottom), new(area.Right, hole.Top));

        void Dim(Vector2 min, Vector2 max) => sketch.Add(Texture.White, Rect.FromCorners(min, max), Sprite.Whole, Color);
    }
}
