using Engine.Physics;
using ThornveilUnitSystem;

namespace ThornveilCreatureSystem;

/// <summary>The way of a weightless bullet. It is wider than a line of sight, and doors and platforms stop it too.</summary>
public readonly record struct LineOfFire(Vector2 From, Vector2 To, float Radius)
{
    public static LineOfFire Of(BulletData bullet, Vector2 from, Vector2 to) =>
        new(from, to, UnitManager.Instance.BodyOf(bullet.PrefabUrl)!.Size.Y / 2);

    /// <summary>
    /// Of those who touch the shooter, his shot passes whoever is behind him; and in the saddle also the alpacas beside his own.
    /// </summary>
    public static bool IsBeside(Entity shooter, Entity other, BulletWayComponent way, EntityManager entities)
    {
        if (!entities.Has<Collider>(shooter) || !entities.UnitBox(shooter).Overlaps(entities.UnitBox(other))) return false;
        bool isBehindHim = Vector2.Dot(entities.UnitBox(other).Center - way.From, way.To - way.From) < 0;
        return isBehindHim || (entities.IsRiding(shooter) && Bestiary.IsHarmless(entities.UnitIndex(other)));
    }

    /// <summary>An arm reaches down through the platform that its owner stands on.</summary>
    public bool PassesPlatforms { get; init; }

    public float Length => Vector2.Distance(From, To);

    Vector2 Way => Length == 0 ? default : Vector2.Normalize(To - From);

    public Vector2 At(float distance) => From + Way * distance;

    /// <summary>How far the bullet flies until it touches the box; null when it passes, or does not get there.</summary>
    public float? DistanceTo(Rect box) => box.Grow(Radius).DistanceAlong(From, Way, Length);

    /// <summary>No tile stops the bullet before it touches the target.</summary>
    public bool Reaches(Rect target, TileGrid grid) =>
        Length == 0 || DistanceToTile(grid) is not { } free || free > (DistanceTo(target) ?? Length);

    /// <summary>How far the bullet flies until a tile stops it; null when none does.</summary>
    public float? DistanceToTile(TileGrid grid)
    {
        float? nearest = null;
        var swept = Rect.FromCorners(Vector2.Min(From, To), Vector2.Max(From, To)).Grow(Radius);
        for (int i = Round.Down(swept.Bottom); i <= swept.Top; i++)
            for (int j = Round.Down(swept.Left); j <= swept.Right; j++)
            {
                var tile = Obstacle.At(grid[i, j]);
                if (CanStop(tile) && DistanceTo(tile.Box) is { } distance && !(distance >= nearest)) nearest = distance;
            }
        return nearest;
    }

    bool CanStop(Obstacle tile) =>
        tile.Kind == ObstacleKind.Solid
        || (tile.Kind == ObstacleKind.OneWay && !PassesPlatforms && From.Y - Radius >= tile.Box.Top);
}
