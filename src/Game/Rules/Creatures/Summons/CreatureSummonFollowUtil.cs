using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

/// <summary>A summon with nothing to fight keeps its place in a ring around its owner.</summary>
public static class CreatureSummonFollowUtil
{
    const int PlacesInTheRing = 6;
    const float Radius = 2.5f, NearItsPlace = 1.2f, NearItsOwner = 8;

    /// <summary>A flyer's places all lie above his head.</summary>
    const float FlyingHeight = 2;

    public static Vector2 GetFormationOffset(uint unitId, int creatureId)
    {
        var (sin, cos) = MathF.SinCos(unitId % PlacesInTheRing * MathF.Tau / PlacesInTheRing);
        return Radius * new Vector2(cos, sin) + creatureId switch
        {
            CreatureIDConst.GHOUL => new(-1, 0),
            CreatureIDConst.SKELETON_ARCHER => new(1.5f, 0.5f),
            CreatureIDConst.SKELETON => new(0, -0.5f),
            _ => Vector2.Zero,
        };
    }

    /// <summary>True when it has chosen the creature's way in this pass.</summary>
    public static bool TryHandleFriendlySummonRoam(Creature me)
    {
        var owner = ThornveilUnitSystem.UnitAllegiance.GetOwnerEntity(me.Entity, me.Entities);
        if (me.PlaceOf(owner) is not { } ownerPlace || me.State > Wander || me.Threats.Exists(threat => threat.value > 0))
            return false;

        var goal = PlaceAround(me, ownerPlace);
        bool isThere = me.DistanceTo(owner) <= NearItsOwner
            && Vector2.Distance(me.Place, new(goal.J + 0.5f, goal.I)) <= NearItsPlace;
        me.State = isThere ? Idle : Wander;
        if (isThere)
        {
            me.Path.Clear();
            me.WantsPath = false;
            return true;
        }

        bool isOnItsWay = goal == me.Goal && me.Path.Count > 0;
        bool canSetOut = me.IsGrounded || !me.Species.Mind.NeedsGround;
        if (!isOnItsWay && canSetOut) me.HeadFor(goal);
        return true;
    }

    static Spot PlaceAround(Creature me, Vector2 ownerPlace)
    {
        var offset = GetFormationOffset(me.UnitId, me.Row.Id);
        bool flies = me.Has<CreatureMoveTypeFlyComponent>();
        if (flies) offset.Y = FlyingHeight + MathF.Abs(offset.Y) / 2;

        var spot = new Spot(Round.HalfToEven(ownerPlace.Y + offset.Y), Round.HalfToEven(ownerPlace.X + offset.X));
        return flies && !me.Scene.IsObstacle(spot.I, spot.J) ? spot : Spots.NearestFloor(me, spot);
    }
}
