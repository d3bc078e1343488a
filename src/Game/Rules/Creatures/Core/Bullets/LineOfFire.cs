using Engine.Physics;
using ThornveilUnitSystem;

namespace ThornveilCreatureSystem;

/// <summary>The way of a weightless bullet. It is wider than a line of sight, and doors and platforms stop it too.</summary>
public readonly record struct LineOfFire(Segment Way, float Radius)
{
    /// <summary>Nobody is behind a shot that begins this deep in him: a giant is hit whatever part of it one points at.</summary>
    const float Deep = 0.3f;

    public static LineOfFire Of(BulletData bullet, Vector2 from, Vector2 to) =>
        new(new(from, to), UnitManager.Instance.BodyOf(bullet.PrefabUrl)!.Size.Y / 2);

    /// <summary>
    /// Of those who touch the shooter, his shot passes whoever is behind it, statues, and saddled alpacas, as one may be his.
    /// From the saddle it passes all alpacas.
    /// </summary>
    /// <param name="place">Of the shot.</param>
    /// <param name="heading">0 for what strikes all around: nobody is behind that.</param>
    public static bool IsBeside(Entity shooter, Entity other, Vector2 place, Vector2 heading, EntityManager entities)
    {
        var body = entities.UnitBox(other);
        if (!entities.Has<Collider>(shooter) || !entities.UnitBox(shooter).Overlaps(body)) return false;
        bool isBehind = Vector2.Dot(body.Center - place, heading) < 0 && !body.Grow(-Deep).Contains(place);
        bool isMount = entities.TryGet(other, out MountableCreatureComponent tack)
            && (tack.isSaddled == 1 || entities.IsRiding(shooter));
        return isBehind || isMount || entities.Has<PetrifiedStatueComponent>(other);
    }

    /// <summary>An arm reaches down through the platform that its owner stands on.</summary>
    public bool PassesPlatforms { get; init; }

    /// <summary>How far the bullet flies until it touches the box; null when it passes, or does not get there.</summary>
    public float? DistanceTo(Rect box) => Way.DistanceTo(box.Grow(Radius));

    /// <summary>No tile stops the bullet before it touches the target.</summary>
    public bool Reaches(Rect target, TileGrid grid) =>
        Way.Length == 0 || DistanceToTile(grid) is not { } free || free > (DistanceTo(target) ?? Way.Length);

    /// <summary>How far the bullet flies until a tile stops it; null when none does.</summary>
    public float? DistanceToTile(TileGrid grid)
    {
        float? nearest = null;
        var swept = Rect.FromCorners(Vector2.Min(Way.From, Way.To), Vector2.Max(Way.From, Way.To)).Grow(Radius);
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
        || (tile.Kind == ObstacleKind.OneWay && !PassesPlatforms && Way.From.Y - Radius >= tile.Box.Top);
}
