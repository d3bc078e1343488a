using static Thornveil.CreatureFigure;

namespace ThornveilCreatureSystem;

/// <summary>
/// How a species follows its path: it writes velocity, loop and facing, and takes the points off that it has reached.
/// </summary>
public abstract record Gait
{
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

    /// <summary>The box of the target that it fights body to body, when the path has brought it as near as paths do.</summary>
    /// <param name="slack">How far short of a path's end it may stop.</param>
    protected static Rect? PreyJustOutOfReach(Creature me, float slack = 0) =>
        (me.Path.Count == 0 || (me.Path.Count == 1 && me.Path[0].way == CreatureMovingPathData.Way.Move))
        && me.Prey is { } prey && me.Box.Grow(LastStep + slack).Touches(prey)
            ? prey
            : null;

    protected static void ShowRiseOrFall(Creature me)
    {
        if (me.Velocity.Y != 0) me.Loop(me.Velocity.Y > 0 ? AnimationType.Air_Up : AnimationType.Air_Down);
    }
}
