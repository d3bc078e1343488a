using static Thornveil.CreatureFigure;
using static ThornveilCreatureComponent.CreatureMovingPathData;

namespace ThornveilCreatureSystem;

/// <summary>Moves only in jumps, and each begins when its jump clip comes to the push-off.</summary>
public record Hopper : Gait
{
    protected const float HopBeforeADrop = 1, Reach = 0.5f;

    /// <summary>The velocity of a hop on the level, from its distance and its speed.</summary>
    public Func<float, float, Vector2> Arc { get; init; } = Leaps.Across;

    public override void Move(Creature me)
    {
        if (!me.IsGrounded) ShowRiseOrFall(me);
        else if (me.IsAtItsPrey) me.Loop(AnimationType.Idle);
        else if (PreyJustOutOfReach(me) is { } prey && prey.Bottom < me.Box.Top && prey.Top > me.Box.Bottom)
        {
            if (me.Has<SpineAnimaOnJump>()) Hop(me, me.Box.Bottom, me.Place.X, prey.Center.X);
            else Crouch(me, prey.Center.X);
        }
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

    /// <summary>Turns, and plays the clip whose push-off it waits for.</summary>
    protected virtual void Crouch(Creature me, float towardsX)
    {
        me.Act(AnimationType.Jump);
        me.Face(towardsX);
    }

    protected virtual void HopTowards(Creature me, CreatureMovingPathData point) => Hop(me, point.Row, me.Place.X, point.Middle);

    /// <summary>One hop on the level, no longer than it can, that would take a part of its body from one x to another.</summary>
    protected void Hop(Creature me, float row, float fromX, float toX)
    {
        float distance = Math.Clamp(toX - fromX, -me.Row.JumpCoefficient, me.Row.JumpCoefficient);
        me.Velocity = Arc(distance, TopSpeed(me));
        me.ExpectLanding(row, fromX + distance);
    }

    /// <summary>Takes the take-off and the ledge off the path.</summary>
    protected static void JumpOnto(Creature me, CreatureMovingPathData ledge, float x)
    {
        me.Path.RemoveRange(0, 2);
        me.Velocity = Leaps.Up(new(x - me.Place.X, ledge.Row + Clearance - me.Box.Bottom));
        me.ExpectLanding(ledge.Row, x);
    }

    /// <summary>It also jumps from past the take-off point: going back, it would overshoot or fall off its step.</summary>
    protected virtual void ComeUpToLedge(Creature me, CreatureMovingPathData takeOff, CreatureMovingPathData ledge)
    {
        int side = SideOf(ledge, takeOff);
        float front = side > 0 ? me.Box.Right : me.Box.Left;
        if (side * (takeOff.Middle - front) < Reach) Launch(me, ledge, pointsUsed: 2);
        else Hop(me, takeOff.Row, front, takeOff.Middle);
    }

    protected static int SideOf(CreatureMovingPathData ledge, CreatureMovingPathData takeOff) =>
        ledge.Column > takeOff.Column ? 1 : -1;

    /// <summary>Jumps to the point in the way that the path says.</summary>
    void Launch(Creature me, CreatureMovingPathData landing, int pointsUsed)
    {
        var box = me.Box;
        bool toTheRight = me.Place.X < landing.Column;
        float noseFirst = landing.Middle - (toTheRight ? box.Right : box.Left), rise = landing.Row - box.Bottom;
        me.Path.RemoveRange(0, pointsUsed);
        if (landing.way == Way.JumpHeight) me.Velocity = Leaps.Up(new(noseFirst, rise + Clearance));
        else if (landing.way == Way.JumpWidth) me.Velocity = Leaps.Across(noseFirst, TopSpeed(me));
        else DropInto(me, landing);
        me.ExpectLanding(landing.Row, landing.Column);
    }

    /// <summary>
    /// It aims to have its whole body past the middle of the landing. Over a narrow pit it must be in place as soon as it has
    /// come back down to the edge.
    /// </summary>
    static void DropInto(Creature me, CreatureMovingPathData landing)
    {
        var box = me.Box;
        float aim = landing.Middle + (box.Left < landing.Column ? 1 : -1) * box.Width / 2;
        float x = ShortOfTheFarWall(me, landing, aim);
        me.DropOff(Leaps.Down(new(x - me.Place.X, x == aim ? landing.Row - box.Bottom : 0), HopBeforeADrop));
    }

    void Follow(Creature me, CreatureMovingPathData point, CreatureMovingPathData next)
    {
        bool isThere = point.way == Way.Drop
            ? MathF.Abs(point.Row - me.Box.Bottom) < Clearance
            : point.way == Way.Move && next.way == Way.Move && HasReached(me, point);

        float? passage = PlatformToPass(me, point, next);
        if (passage is { } here && TryPassPlatform(me, here, next)) return;
        if (isThere) me.Path.RemoveAt(0);
        else if (!me.Has<SpineAnimaOnJump>()) Crouch(me, point.Middle);
        else if (passage is { } x) Hop(me, point.Row, me.Box.Center.X, x);
        else if (point.way != Way.Move) Launch(me, point, pointsUsed: 1);
        else if (next.way == Way.Move) HopTowards(me, point);
        else if (next.way == Way.JumpHeight) ComeUpToLedge(me, point, next);
        else ComeUpToEdge(me, point, next);
    }

    void ComeUpToEdge(Creature me, CreatureMovingPathData edge, CreatureMovingPathData landing)
    {
        var box = me.Box;
        if (MathF.Abs(box.Left - edge.Middle) <= Reach || MathF.Abs(box.Right - edge.Middle) <= Reach)
            Launch(me, landing, pointsUsed: 2);
        else Hop(me, edge.Row, box.Right, edge.Middle);
    }
}
