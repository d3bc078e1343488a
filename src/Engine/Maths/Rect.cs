namespace Engine.Maths;

/// <summary>An upright rectangle from its lower left corner; y points up.</summary>
public readonly record struct Rect(float X, float Y, float Width, float Height)
{
    public Rect(Vector2 min, Vector2 size) : this(min.X, min.Y, size.X, size.Y) { }

    public static Rect FromCorners(Vector2 min, Vector2 max) => new(min, max - min);

    public static Rect FromCenter(Vector2 center, Vector2 size) => new(center - size / 2, size);

    public float Left => X;
    public float Right => X + Width;
    public float Bottom => Y;
    public float Top => Y + Height;
    public Vector2 Min => new(X, Y);
    public Vector2 Max => new(Right, Top);
    public Vector2 Size => new(Width, Height);
    public Vector2 Center => Min + Size / 2;

    /// <summary>The left and lower edge belong to it, the others do not.</summary>
    public bool Contains(Vector2 point) => point.X >= Left && point.X < Right && point.Y >= Bottom && point.Y < Top;

    public bool Covers(Rect other) =>
        other.Left >= Left && other.Right <= Right && other.Bottom >= Bottom && other.Top <= Top;

    /// <summary>Touching edges do not overlap.</summary>
    public bool Overlaps(Rect other) => Left < other.Right && other.Left < Right && Bottom < other.Top && other.Bottom < Top;

    /// <summary>They overlap, or at least their edges meet.</summary>
    public bool Touches(Rect other) => Left <= other.Right && other.Left <= Right && Bottom <= other.Top && other.Bottom <= Top;

    /// <summary>What both cover; without area when they lie apart.</summary>
    public Rect Intersect(Rect other)
    {
        var min = Vector2.Max(Min, other.Min);
        return FromCorners(min, Vector2.Max(min, Vector2.Min(Max, other.Max)));
    }

    /// <summary>The smallest that covers both.</summary>
    public Rect Union(Rect other) => FromCorners(Vector2.Min(Min, other.Min), Vector2.Max(Max, other.Max));

    public Rect Grow(float margin) => new(X - margin, Y - margin, Width + 2 * margin, Height + 2 * margin);

    /// <summary>The upright rectangle around this one after a transformation.</summary>
    public Rect Bounds(in Matrix3x2 matrix)
    {
        Vector2 across = new Vector2(matrix.M11, matrix.M12) * Width, up = new Vector2(matrix.M21, matrix.M22) * Height;
        return FromCenter(Vector2.Transform(Center, matrix), Vector2.Abs(across) + Vector2.Abs(up));
    }

    /// <summary>How far along a ray the rectangle is entered; null when that is not within the length.</summary>
    /// <param name="way">Of length 1.</param>
    public float? DistanceAlong(Vector2 origin, Vector2 way, float length)
    {
        const float Parallel = 0.000001f;
        float enter = 0, leave = length;
        for (int axis = 0; axis < 2; axis++)
        {
            var (low, high) = (Min[axis] - origin[axis], Max[axis] - origin[axis]);
            if (MathF.Abs(way[axis]) >= Parallel)
            {
                enter = MathF.Max(enter, MathF.Min(low / way[axis], high / way[axis]));
                leave = MathF.Min(leave, MathF.Max(low / way[axis], high / way[axis]));
            }
            else if (low > 0 || high < 0) return null;
        }
        return enter <= leave ? enter : null;
    }

    public Rect Move(Vector2 by) => new(Min + by, Size);
}
