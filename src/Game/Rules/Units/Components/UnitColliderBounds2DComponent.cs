using Engine.Physics;

namespace ThornveilUnitComponent;

/// <summary>The box in which a unit hits and is hit by bullets, measured from its position.</summary>
public record struct UnitColliderBounds2DComponent(Vector2 centerOffset, Vector2 halfExtents) : IComponent
{
    public readonly Vector2 WorldCenter(Vector2 translation) => translation + centerOffset;

    public readonly Rect At(Vector2 translation) => Rect.FromCenter(WorldCenter(translation), 2 * halfExtents);

    /// <summary>Boxes that only touch do not overlap.</summary>
    public readonly bool Overlaps(UnitColliderBounds2DComponent other, Vector2 selfTranslation, Vector2 otherTranslation) =>
        At(selfTranslation).Overlaps(other.At(otherTranslation));
}

public static class UnitColliderBounds2DUtility
{
    /// <summary>For whoever must judge a unit that has no box: one tile around its position.</summary>
    public static readonly UnitColliderBounds2DComponent DefaultBounds = new(Vector2.Zero, new(0.5f));

    static readonly Vector2 SmallestHalf = new(0.01f);

    public static UnitColliderBounds2DComponent FromAttackRect(Vector2 attackRectSize) =>
        Of(Rect.FromCenter(default, attackRectSize));

    /// <summary>Whoever gives a unit another collider calls this afterwards. A bullet's box is the area of its attack.</summary>
    public static void Sync(EntityManager entityManager, Entity entity)
    {
        if (entityManager.TryGet(entity, out BulletInfomationComponent bullet))
            entityManager.Add(entity, FromAttackRect(bullet.attackRect));
        else if (entityManager.TryGet(entity, out Collider collider)) entityManager.Add(entity, Of(collider.Bounds));
    }

    static UnitColliderBounds2DComponent Of(Rect box) => new(box.Center, Vector2.Max(box.Size / 2, SmallestHalf));
}
