using Engine.Physics;

namespace Thornveil;

public static class UnitExtensions
{
    /// <summary>The key of a creature's or bullet's row in the tables.</summary>
    public static int UnitIndex(this EntityManager entities, Entity unit) =>
        entities.GetOrDefault<UnitTypeComponent>(unit).type + entities.GetOrDefault<UnitKindComponent>(unit).kind;

    /// <summary>The upright box that a unit takes up in the world, whatever shape its collider has.</summary>
    public static Rect UnitBox(this EntityManager entities, Entity unit) =>
        entities.Get<Collider>(unit).BoundsAt(entities.Get<Position>(unit).XY);

    /// <summary>Makes a creature somebody's own: it never vanishes by itself, and no wild one stays away because of it.</summary>
    public static void Tame(this EntityManager entities, Entity creature)
    {
        entities.Add<CreatureMarkedForeverComponent>(creature);
        entities.Remove<NatureCreatureComponent>(creature);
    }

    /// <summary>Sets a unit down elsewhere and at rest, without the floors between here and there catching it.</summary>
    public static void PlaceUnit(this EntityManager entities, Entity unit, Vector2 place)
    {
        entities.Get<Position>(unit).XY = place;
        entities.Get<UnitLastPosCpt>(unit).value = place;
        entities.Get<Velocity>(unit) = default;
    }
}
