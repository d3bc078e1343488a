namespace Engine.Interface;

/// <summary>A measure for each side of a rectangle: margins, padding, the rim of a picture.</summary>
public readonly record struct Sides(float Left, float Top, float Right, float Bottom)
{
    public Vector2 LowerLeft => new(Left, Bottom);
    public Vector2 UpperRight => new(Right, Top);

    /// <summary>What they take from the width and from the height.</summary>
    public Vector2 Sum => LowerLeft + UpperRight;

    public static Sides operator *(Sides sides, Vector2 scale) =>
        new(sides.Left * scale.X, sides.Top * scale.Y, sides.Right * scale.X, sides.Bottom * scale.Y);

    public Rect Inside(Rect outer) => Rect.FromCorners(outer.Min + LowerLeft, outer.Max - UpperRight);

    public Rect Around(Rect inner) => Rect.FromCorners(inner.Min - LowerLeft, inner.Max + UpperRight);
}

public enum Alignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight }

public static class AlignmentExtensions
{
    /// <summary>How much of the spare space lies left of the content, and how much above it.</summary>
    public static Vector2 Share(this Alignment alignment) => new Vector2((int)alignment % 3, (int)alignment / 3) / 2;
}
