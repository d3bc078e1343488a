namespace Engine.Physics;

/// <summary>The straight line between two points, which may be the same.</summary>
readonly record struct Line(Vector2 From, Vector2 To)
{
    public float DistanceTo(Vector2 point)
    {
        var along = To - From;
        float share = along == Vector2.Zero ? 0 : Scalar.Clamp01(Vector2.Dot(point - From, along) / along.LengthSquared());
        return Vector2.Distance(point, From + along * share);
    }

    public float DistanceTo(Line other) =>
        Separates(other) && other.Separates(this) ? 0 : MathF.Min(DistanceToEndsOf(other), other.DistanceToEndsOf(this));

    public float DistanceTo(Rect box)
    {
        if (box.Contains(From)) return 0;

        ReadOnlySpan<Vector2> corners = [box.Min, new(box.Right, box.Bottom), box.Max, new(box.Left, box.Top), box.Min];
        float nearest = float.PositiveInfinity;
        for (int side = 0; side < 4; side++)
            nearest = MathF.Min(nearest, DistanceTo(new Line(corners[side], corners[side + 1])));
        return nearest;
    }

    float DistanceToEndsOf(Line other) => MathF.Min(DistanceTo(other.From), DistanceTo(other.To));

    /// <summary>The other's ends lie on different sides of this line.</summary>
    bool Separates(Line other) => Vector2.Cross(To - From, other.From - From) * Vector2.Cross(To - From, other.To - From) < 0;
}
