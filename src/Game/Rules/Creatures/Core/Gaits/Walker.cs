using static Thornveil.CreatureFigure;
using static ThornveilCreatureComponent.CreatureMovingPathData;

namespace ThornveilCreatureSystem;

/// <summary>
/// Walks from point to point, and jumps or drops where the path says so. Walkers differ in when they count a point as
/// reached and in how they come up to a ledge or a gap.
/// </summary>
public abstract record Walker : Gait
{
    protected const float Close = 0.1f;

    public AnimationType HurriedLoop { get; init; } = AnimationType.Run;

    /// <summary>Shown while it has nowhere to go.</summary>
    public AnimationType RestingLoop { get; init; } = AnimationType.Idle;

    /// <summary>The velocity that takes it that far up and aside.</summary>
    public Func<Vector2, Vector2> Climb { get; init; } = Leaps.Up;

    /// <summary>Buffs also change the speed of its last steps before a drop.</summary>
    public bool DropFeelsSpeedFactor { get; init; }

    /// <summary>It has loops for rising and falling.</summary>
    public bool ShowsFlight { get; init; }

    /// <summary>It gives up a path that leads into a wall, and asks for another; not one that takes it up that wall.</summary>
    public bool StopsAtWalls { get; init; }

    public override void Move(Creature me)
    {
        if (!me.IsGrounded)
        {
            if (ShowsFlight) ShowRiseOrFall(me);
        }
        else if (me.IsAtItsPrey) me.Loop(AnimationType.Idle);
        else if (PreyJustOutOfReach(me) is { } prey && prey.Bottom < me.Box.Top && prey.Top > me.Box.Bottom)
        {
            Stride(me);
            Walk(me, toTheLeft: prey.Center.X < me.Place.X);
        }
        else if (me.Path.Count == 0) me.Loop(RestingLoop);
        else
        {
            Follow(me, me.Path[0], me.Path.Count > 1 ? me.Path[1] : default);
            if (StopsAtWalls && me.IsGrounded && me.Path.Count > 0 && me.FacesWall) GiveUpPath(me);
        }
    }

    protected abstract void WalkTo(Creature me, CreatureMovingPathData point);
    protected abstract void ComeUpToLedge(Creature me, CreatureMovingPathData takeOff, CreatureMovingPathData ledge);

    /// <summary>Shows the loop of its pace.</summary>
    protected virtual void Stride(Creature me) => me.Loop(Hurries(me) ? HurriedLoop : AnimationType.Walk);

    /// <summary>It walks on through all points but the last.</summary>
    protected void Arrive(Creature me)
    {
        me.Path.RemoveAt(0);
        if (me.Path.Count == 0) me.Loop(RestingLoop);
    }

    protected void Walk(Creature me, bool toTheLeft, float? topSpeed = null)
    {
        me.Accelerate(toTheLeft, topSpeed ?? TopSpeed(me), Factor(me));
        me.FaceTheWayItMoves();
    }

    /// <summary>Takes the take-off and the ledge off the path.</summary>
    protected void JumpOnto(Creature me, CreatureMovingPathData ledge, float x)
    {
        me.Path.RemoveRange(0, 2);
        me.Velocity = Climb(new(x - me.Place.X, ledge.Row + Clearance - me.Box.Bottom));
        me.ExpectLanding(ledge.Row, x);
    }

    /// <summary>Where it stands when its front has come to the middle of the cell.</summary>
    protected static float NoseAt(Creature me, CreatureMovingPathData point) =>
        point.Middle + (me.Place.X < point.Column ? -1 : 1) * me.Box.Width / 2;

    void Follow(Creature me, CreatureMovingPathData point, CreatureMovingPathData next)
    {
        // It may have fallen further than it meant to.
        if (point.way == Way.Drop && me.Box.Bottom < point.Row + Close)
        {
            me.Path.RemoveAt(0);
            return;
        }

        Stride(me);
        if (PlatformToPass(me, point, next) is { } x)
        {
            if (!TryPassPlatform(me, x, next)) Walk(me, toTheLeft: x < me.Box.Center.X);
            return;
        }

        switch (point.way, next.way)
        {
            case (Way.Drop, _): Drop(me, point); break;
            case (Way.JumpHeight, _):
                Jump(me, point, Climb(new(NoseAt(me, point) - me.Place.X, point.Row + Clearance - me.Box.Bottom)));
                break;
            case (Way.JumpWidth, _): Jump(me, point, LeapAcross(me, NoseAt(me, point))); break;
            case (_, Way.JumpWidth): ComeUpToGap(me, point, next); break;
            case (_, Way.JumpHeight): ComeUpToLedge(me, point, next); break;
            case (_, Way.Drop): ComeUpToDrop(me, point, next); break;
            default: WalkTo(me, point); break;
        }
    }

    static void Jump(Creature me, CreatureMovingPathData landing, Vector2 velocity)
    {
        me.Path.RemoveAt(0);
        me.Velocity = velocity;
        me.ExpectLanding(landing.Row, landing.Column);
        me.FaceTheWayItMoves();
    }

    /// <summary>Even on a stroll, as fast as it can run: the slower the leap, the higher, and some would clear a house.</summary>
    static Vector2 LeapAcross(Creature me, float x) => Leaps.Across(x - me.Place.X, me.Row.RunMaxVelocity);

    /// <summary>Jumps once a side of its body is over the take-off, and takes both points off the path.</summary>
    void ComeUpToGap(Creature me, CreatureMovingPathData takeOff, CreatureMovingPathData landing)
    {
        var box = me.Box;
        if (MathF.Abs(box.Left - takeOff.Middle) > 0.5f && MathF.Abs(box.Right - takeOff.Middle) > 0.5f)
        {
            Walk(me, toTheLeft: takeOff.Middle < box.Left);
            return;
        }

        me.Path.RemoveRange(0, 2);
        me.Velocity = LeapAcross(me, NoseAt(me, landing));
        me.ExpectLanding(landing.Row, landing.Column);
        me.FaceTheWayItMoves();
    }

    void ComeUpToDrop(Creature me, CreatureMovingPathData edge, CreatureMovingPathData landing)
    {
        bool toTheLeft = landing.Column < edge.Column;
        if (toTheLeft ? me.Place.X <= edge.Column + 1 : me.Place.X >= edge.Column)
        {
            me.Path.RemoveAt(0);
            Drop(me, landing);
        }
        else Walk(me, toTheLeft);

        me.Figure.faceLeft = toTheLeft;
    }

    void Drop(Creature me, CreatureMovingPathData landing)
    {
        float x = ShortOfTheFarWall(me, landing, landing.Middle);
        var way = new Vector2(x - me.Place.X, landing.Row - me.Box.Bottom);
        if (MathF.Abs(way.X) >= 1) me.Accelerate(way.X < 0, TopSpeed(me), DropFeelsSpeedFactor ? Factor(me) : 1);
        else
        {
            me.DropOff(Leaps.Down(way, Clearance));
            me.ExpectLanding(landing.Row, landing.Column);
        }

        me.FaceTheWayItMoves();
    }

    static void GiveUpPath(Creature me)
    {
        me.Path.Clear();
        me.Velocity.X = 0;
        me.WantsPath = true;
    }
}
