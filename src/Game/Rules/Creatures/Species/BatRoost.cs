using static Thornveil.CreatureFigure;

namespace ThornveilCreatureSystem;

/// <summary>The cell under a ceiling where a bat spends the day.</summary>
public record struct BatSuspensionComponent(float pointI, float pointJ) : IComponent;

/// <summary>A bat hunts bees. By day, once it comes near a ceiling, it flies up to it and hangs there.</summary>
public sealed record BatRoost : Flyer
{
    public static void HuntOrRoost(Creature me)
    {
        bool hasRoost = me.TryGet(out BatSuspensionComponent roost);
        if (hasRoost) me.Threats.Clear();
        else if (me.IsSeen && me.Hunt(me.NearestSeen(CreatureIDConst.BEE))) return;
        else Goals.Roam(me);

        if (!me.Scene.IsDay) me.Remove<BatSuspensionComponent>();
        else if (roost.pointI != me.Goal.I && roost.pointJ != me.Goal.J && FindRoost(me.Scene, me.Cell) is { } found)
        {
            me.Add(new BatSuspensionComponent(found.I, found.J));
            me.HeadFor(found);
        }
    }

    protected override void Arrive(Creature me)
    {
        base.Arrive(me);
        if (me.Has<BatSuspensionComponent>()) me.Velocity = default;
    }

    protected override void Hover(Creature me)
    {
        if (!me.TryGet(out BatSuspensionComponent roost)) base.Hover(me);
        else if (roost.pointI - me.Place.Y > Near) Push(me, new(0, roost.pointI - me.Place.Y));
        else
        {
            me.Velocity = default;
            me.Loop(IsUnderCeiling(me) ? AnimationType.Idle : Loop);
        }
    }

    /// <summary>It keeps its roost through a fight and when the rock is dug away, but it cannot hang from the air.</summary>
    static bool IsUnderCeiling(Creature me)
    {
        int above = Round.HalfToEven(me.Place.Y) + 1;
        return me.Scene.IsObstacle(above, (int)me.Box.Left) || me.Scene.IsObstacle(above, (int)me.Box.Right);
    }

    /// <summary>The nearest ceiling within two rows, above the bat or one column to the left.</summary>
    static Spot? FindRoost(CreatureScene scene, Spot bat)
    {
        if (scene.IsObstacle(bat.I, bat.J)) return bat;
        foreach (var (rise, aside) in (ReadOnlySpan<(int, int)>)[(0, 0), (-1, -1), (0, -1), (1, 0), (1, -1)])
        {
            var spot = new Spot(bat.I + rise, bat.J + aside);
            if (scene.IsObstacle(spot.I + 1, spot.J) && !scene.IsObstacle(spot.I, spot.J)) return spot;
        }

        return null;
    }
}
