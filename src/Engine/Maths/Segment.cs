namespace Engine.Maths;

/// <summary>The straight path between two points.</summary>
public readonly record struct Segment(Vector2 From, Vector2 To)
{
    public float Length => Vector2.Distance(From, To);

    /// <summary>Of length 1, or 0 where it leads nowhere.</summary>
    public Vector2 Direction => From == To ? default : Vector2.Normalize(To - From);

    public Vector2 At(float distance) => From + Direction * distance;

    /// <summary>How far along it the box begins; null when it misses the box, or ends before it.</summary>
    public float? DistanceTo(Rect box) => box.DistanceAlong(From, Direction, Length);
}
