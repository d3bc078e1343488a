using Engine.Graphics;
using Engine.Interface;
using Engine.Time;

namespace Thornveil;

/// <summary>Two dashed arrows on a diagonal that move apart and together, as the fingers should.</summary>
public sealed class PinchZoomGuideOverlay : Graphic
{
    const float MinRadius = 48, MaxRadius = 130, AnimPeriod = 1.15f;
    const float ShaftLength = 176, HeadLength = 38, HeadHalfWidth = 19, Dash = 15, Gap = 10;

    static readonly Vector2 Diagonal = Vector2.Normalize(Vector2.One);

    float animTime;

    protected override void OnEnable()
    {
        base.OnEnable();
        animTime = 0;
    }

    protected override void OnUpdate() => Change(ref animTime, animTime + Clock.UnscaledDelta);

    protected override void Draw(Sketch sketch, Rect area)
    {
        float radius = float.Lerp(MinRadius, MaxRadius, 0.5f - 0.5f * MathF.Cos(MathF.Tau * animTime / AnimPeriod));
        DrawArrow(sketch, area.Center + Diagonal * radius, Diagonal);
        DrawArrow(sketch, area.Center - Diagonal * radius, -Diagonal);
    }

    static void DrawArrow(Sketch sketch, Vector2 tail, Vector2 along)
    {
        var across = new Vector2(-along.Y, along.X);
        for (float start = 0; start + Dash <= ShaftLength; start += Dash + Gap)
        {
            Taper(start, start + Dash, 6, 6, Color.Black with { A = 0.75f });
            Taper(start, start + Dash, 2.5f, 2.5f, Color.White);
        }
        Taper(ShaftLength, ShaftLength + HeadLength, HeadHalfWidth, 0, Color.White);

        void Taper(float from, float to, float halfWidthFrom, float halfWidthTo, PackedColor color)
        {
            sketch.AddCorners(Texture.White,
                At(from, -halfWidthFrom), At(to, -halfWidthTo), At(to, halfWidthTo), At(from, halfWidthFrom));

            CanvasVertex At(float x, float y) => new(tail + along * x + across * y, Vector2.Zero, color);
        }
    }
}
