using static Thornveil.CreatureFigure;

namespace ThornveilCreatureSystem;

/// <summary>A walker that has reached a point when its body spans a band around the left edge of the point's cell.</summary>
public record BandWalker : Walker
{
    /// <summary>The width of that band, as a share of its own.</summary>
    public required float Band { get; init; }

    protected override void WalkTo(Creature me, CreatureMovingPathData point)
    {
        var box = me.Box;
        float low = point.Column - Band * box.Width / 2, high = point.Column + Band * box.Width / 2;
        if (box.Left < low && box.Right > high)
        {
            me.Path.RemoveAt(0);
            me.Loop(AnimationType.Idle);
            return;
        }

        bool toTheLeft = box.Left >= low;
        float aim = toTheLeft ? low : high;
        Walk(me, toTheLeft);
        if (Vector2.Distance(new(box.Right, box.Bottom), new(aim, point.Row)) < Close) me.Path.RemoveAt(0);
        else me.ExpectLanding(box.Bottom, aim);
    }

    protected override void ComeUpToLedge(Creature me, CreatureMovingPathData takeOff, CreatureMovingPathData ledge)
    {
        bool toTheLeft = ledge.Column < takeOff.Column;
        int side = toTheLeft ? -1 : 1;
        if (side * (me.Place.X - takeOff.Column) >= 0) JumpOnto(me, ledge, ledge.Column + side * (me.Box.Width / 2 - 0.5f));
        else Walk(me, toTheLeft);
        me.Figure.faceLeft = toTheLeft;
    }

    protected override void ComeUpToGap(Creature me, CreatureMovingPathData takeOff, CreatureMovingPathData landing)
    {
        if (TryJumpGap(me, takeOff, landing)) me.FaceTheWayItMoves();
        else Walk(me, toTheLeft: takeOff.Middle < me.Box.Left);
    }
}
