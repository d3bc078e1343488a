using static Thornveil.CreatureFigure;
using static ThornveilCreatureComponent.CreatureMovingPathData;

namespace ThornveilCreatureSystem;

/// <summary>Moves only in jumps, and each begins when its jump clip comes to the push-off.</summary>
public record Hopper : Gait
{
    protected const float Clearance = 0.1f, HopBeforeADrop = 1, Reach = 0.5f;

    public override void Move(Creature me)
    {
        if (!me.IsGrounded) ShowRiseOrFall(me);
        else if (me.Path.Count == 0) me.Loop(AnimationType.Idle);
        else Follow(me, me.Path[0], me.Path.Count > 1 ? me.Path[1] : default);
    }

    public override void Finish(Creature me)
    {
        if (!me.Remove<SpineAnimaOnJump>()) return;
        me.Loop(AnimationType.Air_Up);
        me.FaceTheWayItMoves();
    }

    protected virtual bool HasReached(Creature me, CreatureMovingPathData point) =>
        Vector2.Distance(me.Place, new(point.Middle, point.Row)) < Reach;

    /// <summary>One hop on the level, no longer than it can, that would take that part of its body to the point.</summary>
    protected virtual void HopTowards(Creature me, CreatureMovingPathData point, float fromX)
    {
        float distance = Math.Clamp(point.Middle - fromX, -me.Row.JumpCoefficient, me.Row.JumpCoefficient);
        me.Velocity = Leaps.Across(distance, TopSpeed(me));
        me.ExpectLanding(point.Row, fromX + distance);
    }

    protected virtual void ComeUpToLedge(Creature me, CreatureMovingPathData takeOff, CreatureMovingPathData ledge)
    {
        float front = ledge.Column > takeOff.Column ? me.Box.Right : me.Box.Left;
        if (MathF.Abs(front - takeOff.Middle) < Reach) Launch(me, ledge, pointsUsed: 2);
        else HopTowards(me, takeOff, front);
    }

    /// <summary>Jumps to the point in the way that the path says.</summary>
    protected void Launch(Creature me, CreatureMovingPathData landing, int pointsUsed)
    {
        var box = me.Box;
        bool toTheRight = me.Place.X < landing.Column;
        float noseFirst = landing.Middle - (toTheRight ? box.Right : box.Left), rise = landing.Row - box.Bottom;
        me.Path.RemoveRange(0, pointsUsed);
        me.Velocity = landing.way switch
        {
            Way.JumpHeight => Leaps.Up(new(noseFirst, rise + Clearance)),
            Way.JumpWidth => Leaps.Across(noseFirst, TopSpeed(me)),
            _ => Leaps.Down(new(landing.Middle - (box.Left < landing.Column ? box.Left : box.Right), rise), HopBeforeADrop),
        };
        me.ExpectLanding(landing.Row, landing.Column);
    }

    void Follow(Creature me, CreatureMovingPathData point, CreatureMovingPathData next)
    {
        bool isThere = point.way == Way.Drop
            ? MathF.Abs(point.Row - me.Box.Bottom) < Clearance
            : point.way == Way.Move && next.way == Way.Move && HasReached(me, point);

        if (isThere) me.Path.RemoveAt(0);
        else if (!me.Has<SpineAnimaOnJump>())
        {
            me.Act(AnimationType.Jump);
            me.Face(point.Middle);
        }
        else if (point.way != Way.Move) Launch(me, point, pointsUsed: 1);
        else if (next.way == Way.Move) HopTowards(me, point, me.Place.X);
        else if (next.way == Way.JumpHeight) ComeUpToLedge(me, point, next);
        else ComeUpToEdge(me, point, next);
    }

    void ComeUpToEdge(Creature me, CreatureMovingPathData edge, CreatureMovingPathData landing)
    {
        var box = me.Box;
        if (MathF.Abs(box.Left - edge.Middle) <= Reach || MathF.Abs(box.Right - edge.Middle) <= Reach)
            Launch(me, landing, pointsUsed: 2);
        else HopTowards(me, edge, box.Right);
    }
}
