using static Thornveil.CreatureFigure;
using static ThornveilCreatureComponent.CreatureMovingPathData;

namespace ThornveilCreatureSystem;

/// <summary>
/// How a species follows its path: it writes velocity, loop and facing, and removes the points that it has reached.
/// </summary>
public abstract record Gait
{
    /// <summary>A jump aims this far above the ledge, and a walker's drop begins with a hop this high.</summary>
    protected const float Clearance = 0.1f;

    /// <summary>Paths end on whole columns, so the last one can leave this much between a hunter and its prey.</summary>
    const float LastStep = 1;

    /// <summary>The state in which it goes at its running speed.</summary>
    public CreatureAIStateType? HurriesIn { get; init; } = CreatureAIStateType.PositiveAttack;

    public CreatureAIStateType? AlsoHurriesIn { get; init; }

    /// <summary>Buffs make it faster or slower.</summary>
    public bool FeelsSpeedFactor { get; init; } = true;

    public abstract void Move(Creature me);

    /// <summary>In place of a move while it is stunned.</summary>
    public virtual void Reel(Creature me) => me.Loop(AnimationType.Idle);

    /// <summary>At the end of every frame, whether it has moved or not.</summary>
    public virtual void Finish(Creature me) { }

    protected bool Hurries(Creature me) => me.State == HurriesIn || me.State == AlsoHurriesIn;
    protected float TopSpeed(Creature me) => Hurries(me) ? me.Row.RunMaxVelocity : me.Row.WalkMaxVelocity;
    protected float Factor(Creature me) => FeelsSpeedFactor ? me.SpeedFactor : 1;

    /// <summary>
    /// The box of the target that it fights at close quarters, when the path has brought it as near as paths do. On a detour it
    /// has none: there is rock between them, against which it would press for ever.
    /// </summary>
    /// <param name="slack">How far short of a path's end it may stop.</param>
    protected static Rect? PreyJustOutOfReach(Creature me, float slack = 0) =>
        !me.IsOnDetour && (me.Path.Count == 0 || (me.Path.Count == 1 && me.Path[0].way == Way.Move))
        && me.Prey is { } prey && me.Box.Grow(LastStep + slack).Touches(prey)
            ? prey
            : null;

    /// <summary>The path goes straight up or down through a platform here: around this x.</summary>
    protected static float? PlatformToPass(Creature me, CreatureMovingPathData takeOff, CreatureMovingPathData landing) =>
        takeOff.way == Way.Move && landing.way is Way.Drop or Way.JumpHeight
            && MathF.Abs(landing.Column - takeOff.Column) < MathF.Ceiling(me.Box.Width)
            ? (takeOff.Middle + landing.Middle) / 2
            : null;

    /// <summary>False while it is not there yet, or a block is in the way. Takes both points off the path.</summary>
    protected static bool TryPassPlatform(Creature me, float x, CreatureMovingPathData landing)
    {
        var box = me.Box;
        bool isDrop = landing.way == Way.Drop;
        var (low, high) = isDrop ? (landing.Row, box.Bottom) : (box.Bottom, landing.Row + box.Height);
        float reach = isDrop ? LastStep : box.Width / 2;
        if (MathF.Abs(x - box.Center.X) > reach || !me.Scene.IsShaft(box.Left, box.Right, low, high)) return false;

        me.Path.RemoveRange(0, 2);
        if (isDrop) me.DropOff();
        else me.Velocity = Leaps.Up(new(0, landing.Row + Clearance - box.Bottom));
        me.ExpectLanding(landing.Row, me.Place.X);
        return true;
    }

    /// <summary>
    /// Where its middle goes as it drops: to the aim, unless the far wall of a pit is nearer. A wide body would land on the rim
    /// there, turn round, and try again for ever.
    /// </summary>
    protected static float ShortOfTheFarWall(Creature me, CreatureMovingPathData landing, float aim)
    {
        var box = me.Box;
        int ahead = aim > me.Place.X ? 1 : -1;
        for (int column = 1; column <= MathF.Ceiling(box.Width); column++)
        {
            float left = landing.Column + ahead * column;
            if (me.Scene.IsShaft(left, left + 1, landing.Row, box.Bottom)) continue;
            float wall = landing.Middle + ahead * (column - 0.5f);
            return ahead * MathF.Min(ahead * aim, ahead * wall - box.Width / 2);
        }

        return aim;
    }

    protected static void ShowRiseOrFall(Creature me)
    {
        if (me.Velocity.Y != 0) me.Loop(me.Velocity.Y > 0 ? AnimationType.Air_Up : AnimationType.Air_Down);
    }
}
