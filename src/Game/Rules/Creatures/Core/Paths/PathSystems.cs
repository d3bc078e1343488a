using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

/// <summary>
/// Serves the creatures that want a path: walkers once they stand, swimmers at once, each flyer in every tenth pass.
/// </summary>
[In<CreaturePathSearchGroup>]
public sealed class CreatureSearchPathSystem : CreatureSystem
{
    const int PassesAFlightSearch = 10;

    readonly WalkingSearch walking = new();
    readonly FloatingSearch flying = FloatingSearch.ForFlyers(), swimming = FloatingSearch.ForSwimmers();
    int passes;

    /// <summary>Whether a walker would get anywhere from there.</summary>
    public bool CanLeave(Spot place, Vector2 size, CreatureData walker)
    {
        walking.Refresh(Scene.Grid);
        return walking.CanLeave(place, origin: null, size, walker);
    }

    protected override void OnUpdate()
    {
        passes++;
        walking.Refresh(Scene.Grid);
        flying.Map.Refresh(Scene.Grid);
        swimming.Map.Refresh(Scene.Grid);

        foreach (var me in Scene.Acting)
        {
            if (!me.WantsPath) continue;
            if (me.Has<CreatureMoveTypeSwimComponent>()) swimming.Find(me.Box, me.Goal, me.Path);
            else if (me.Has<CreatureMoveTypeFlyComponent>() && HasItsTurn(me)) flying.Find(me.Box, me.Goal, me.Path);
            else if (me.Has<CreatureMoveTypeNormalComponent>() && me.IsGrounded)
            {
                var start = new Spot(Round.HalfToEven(me.Place.Y), Round.HalfToEven(me.Place.X));
                walking.Find(start, me.Goal, me.Box, me.Row, mustGetBack: !IsAfterSomebody(me), me.Path);
                if (IsStrolling(me)) StopShortOfTraps(me, start);
            }
            else continue;
            me.WantsPath = false;
        }
    }

    static bool IsAfterSomebody(Creature me) => me.State == PositiveAttack || me.IsOwned;

    static bool IsStrolling(Creature me) => me.State is Idle or Wander or PassiveAttack && !me.IsOwned;

    /// <summary>Nobody strolls into water or lava, only to climb out again, nor into a pit for good.</summary>
    void StopShortOfTraps(Creature me, Spot start)
    {
        var path = me.Path;
        bool isInLiquid = me.TouchesLiquid;
        for (int index = 0; index < path.Count; index++)
        {
            var cell = new Spot((int)path[index].Row, (int)path[index].Column);
            bool isDry = me.Scene.IsDry(cell.I, cell.J);
            isInLiquid &= !isDry;
            bool isTrap = path[index].way == CreatureMovingPathData.Way.Drop && IsTrap(me, cell, start);
            if (!isTrap && (isDry || isInLiquid)) continue;
            path.RemoveRange(index, path.Count - index);
            return;
        }
    }

    /// <summary>One that is locked up already, in a house or on a table in it, asks only for room to stroll.</summary>
    bool IsTrap(Creature me, Spot cell, Spot start)
    {
        const int SomeRoom = 3;
        var size = me.Box.Size;
        if (walking.CanLeave(cell, start, size, me.Row)) return false;
        return walking.CanLeave(start, origin: null, size, me.Row) || !walking.CanLeave(cell, start, size, me.Row, SomeRoom);
    }

    /// <summary>They take turns, or every tenth pass would be ten times as long.</summary>
    bool HasItsTurn(Creature flyer) => (passes + flyer.UnitId) % PassesAFlightSearch == 0;
}

/// <summary>A creature that has come down somewhere other than it meant to looks for a new path.</summary>
[In<CreatureGroup>, After<CreatureScene>, Before<CreatureAIGroup>]
public sealed class CreatureMovePointCheckSystem : CreatureSystem
{
    const float RowTolerance = 0.2f;

    protected override void OnUpdate()
    {
        foreach (var me in Scene.Acting)
        {
            if (!me.TryGet(out CreatureMovePointCheckComponent expected) || !me.IsGrounded) continue;
            me.Remove<CreatureMovePointCheckComponent>();
            var box = me.Box;
            me.WantsPath |= MathF.Abs(expected.pointI - me.Place.Y) > RowTolerance
                || expected.pointJ < MathF.Floor(box.Left) || expected.pointJ > MathF.Ceiling(box.Right);
        }
    }
}
