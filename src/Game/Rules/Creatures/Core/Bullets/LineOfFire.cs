using Engine.Physics;
using ThornveilUnitSystem;

namespace ThornveilCreatureSystem;

/// <summary>The way of a weightless bullet. It is wider than a line of sight, and doors and platforms stop it too.</summary>
public readonly record struct LineOfFire(Vector2 From, Vector2 To, float Radius)
{
    public static LineOfFire Of(BulletData bullet, Vector2 from, Vector2 to) =>
        new(from, to, UnitManager.Instance.BodyOf(bullet.PrefabUrl)!.Size.Y / 2);

    /// <summary>A harmless animal that stands where the shooter does is beside him: his shots pass it.</summary>
    public static bool IsBeside(Entity shooter, Entity other, EntityManager entities) =>
        Bestiary.IsHarmless(entities.UnitIndex(other)) && entities.Has<Collider>(shooter)
        && entities.UnitBox(shooter).Overlaps(entities.UnitBox(other));

    /// <summary>No tile stops the bullet before it touches the target.</summary>
    public bool Reaches(Rect target, TileGrid grid)
    {
        float length = Vector2.Distance(From, To);
        if (length == 0) return true;
        var way = (To - From) / length;
        length = target.Grow(Radius).DistanceAlong(From, way, length) ?? length;

        var swept = Rect.FromCorners(Vector2.Min(From, To), Vector2.Max(From, To)).Grow(Radius);
        for (int i = Round.Down(swept.Bottom); i <= swept.Top; i++)
            for (int j = Round.Down(swept.Left); j <= swept.Right; j++)
            {
                var tile = Obstacle.At(grid[i, j]);
                if (CanStop(tile) && tile.Box.Grow(Radius).DistanceAlong(From, way, length) is not null) return false;
            }
        return true;
    }

    bool CanStop(Obstacle tile) =>
        tile.Kind == ObstacleKind.Solid || (tile.Kind == ObstacleKind.OneWay && From.Y - Radius >= tile.Box.Top);
}
