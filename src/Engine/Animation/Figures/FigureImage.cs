using Engine.Graphics;
using Engine.Interface;
using Engine.Time;

namespace Engine.Animation;

/// <summary>A figure on the canvas, with its feet at the node's pivot. Like all of the interface it ignores pauses.</summary>
public sealed class FigureImage : Graphic
{
    public Rig Rig { get; set; } = null!;
    public float Speed { get; set; } = 1;

    /// <summary>Canvas units for each pixel of the figure's pictures.</summary>
    public float Zoom { get; set => Change(ref field, value); } = 1;

    public Figure Figure => field ??= new(Rig);

    public FigurePainter Painter => field ??= new(Figure);

    protected internal override void OnLateUpdate()
    {
        Figure.Advance(Clock.UnscaledDelta * Speed);
        Invalidate();
    }

    protected override void Draw(Sketch sketch, Rect area) =>
        Painter.Draw(sketch, Matrix3x2.CreateScale(Zoom * Sprite.PixelsPerUnit), Color);
}
