using Engine.Entities;

namespace Engine.Physics;

/// <summary>A body's shape around its position, and its layer (0 to 31). Shapes do not turn with the body.</summary>
public readonly record struct Collider : IComponent
{
    // A box reaches from corner a to corner b. A capsule is all within the radius of the line from a to b.
    readonly Vector2 a, b;
    readonly float radius;
    readonly bool isBox;

    Collider(Vector2 a, Vector2 b, float radius, bool isBox, int layer)
    {
        this.a = a;
        this.b = b;
        this.radius = radius;
        this.isBox = isBox;
        Layer = layer;
        Bounds = Rect.FromCorners(Vector2.Min(a, b), Vector2.Max(a, b)).Grow(radius);
    }

    public static Collider Box(Vector2 center, Vector2 size, int layer = 0) =>
        new(center - size / 2, center + size / 2, 0, isBox: true, layer);

    public static Collider Capsule(Vector2 from, Vector2 to, float radius, int layer = 0) =>
        new(from, to, radius, isBox: false, layer);

    public static Collider Sphere(Vector2 center, float radius, int layer = 0) => Capsule(center, center, radius, layer);

    public int Layer { get; init; }

    /// <summary>The upright box around the shape, whatever it is, measured from the body's position.</summary>
    public Rect Bounds { get; }

    public Rect BoundsAt(Vector2 position) => Bounds.Move(position);

    /// <summary>Shapes that only touch do not overlap.</summary>
    public bool Overlaps(Vector2 position, in Collider other, Vector2 otherPosition)
    {
        if (isBox && other.isBox) return BoundsAt(position).Overlaps(other.BoundsAt(otherPosition));
        if (isBox) return other.Overlaps(otherPosition, this, position);

        var line = new Line(a + position, b + position);
        var reach = radius + other.radius;
        return reach > (other.isBox
            ? line.DistanceTo(other.BoundsAt(otherPosition))
            : line.DistanceTo(new Line(other.a + otherPosition, other.b + otherPosition)));
    }
}
