using Engine.Time;
using static Thornveil.CreatureFigure;

namespace ThornveilCreatureSystem;

/// <summary>Flies from point to point, sideways and up or down at once; without a path it hovers.</summary>
public record Flyer : Gait
{
    /// <summary>This far from a point it counts as being there, and its next search begins there.</summary>
    public const float Near = 0.1f;

    /// <summary>It has its table's gravity, and its full weight while it is stunned.</summary>
    public bool SetsGravity { get; init; } = true;

    public AnimationType Loop { get; init; } = AnimationType.Fly;

    /// <summary>Without one it keeps to its loop.</summary>
    public AnimationType? StunnedLoop { get; init; }

    public override void Move(Creature me)
    {
        if (SetsGravity) me.Gravity = me.Row.Gravity;
        if (me.IsAtItsPrey) Stop(me);
        else if (PreyJustOutOfReach(me, slack: me.Box.Width / 2) is { } prey)
            Push(me, WithoutDiving(me, prey.Center - me.Box.Center, dip: me.Box.Height / 2 - Near));
        else if (me.Path.Count == 0) Hover(me);
        else Follow(me, me.Path[0]);
    }

    public override void Reel(Creature me)
    {
        if (SetsGravity) me.Gravity = 1;
        me.Loop(StunnedLoop ?? Loop);
    }

    protected virtual void Hover(Creature me) => Stop(me);

    protected virtual void Arrive(Creature me) => me.Path.RemoveAt(0);

    /// <summary>Sideways and up or down at once. Straight up or down it does not turn round.</summary>
    protected void Push(Creature me, Vector2 way)
    {
        ref var velocity = ref me.Velocity;
        velocity = new(Approach(me, velocity.X, way.X), Approach(me, velocity.Y, way.Y));
        if (MathF.Abs(way.X) > Near) me.FaceTheWayItMoves();
        me.Loop(Loop);
    }

    /// <summary>
    /// Down only to the surface of a liquid, which would throw it out again and again. One that lives there goes all the way.
    /// It need not rise above what it already touches: over a puddle in a low tunnel there is no room.
    /// </summary>
    /// <param name="dip">How far its feet may get wet.</param>
    static Vector2 WithoutDiving(Creature me, Vector2 way, float dip = 0)
    {
        if (me.Species.Liquid is null || way.Y >= 0) return way;
        var waterline = me.Place + dip * Vector2.UnitY;
        float dryWay = me.Scene.LowestDryHeight(waterline, waterline.Y + way.Y) - waterline.Y;
        return way with { Y = MathF.Min(dryWay, 0) };
    }

    void Stop(Creature me)
    {
        me.Velocity = default;
        me.Loop(Loop);
    }

    /// <summary>Never past the end of the way, or it would be level with the end but beside it, and circle for ever.</summary>
    float Approach(Creature me, float speed, float way)
    {
        float most = MathF.Abs(way) / MathF.Max(me.Delta, Clock.FixedStep);
        return Math.Clamp(me.Pushed(speed, MathF.Sign(way), TopSpeed(me), Factor(me)), -most, most);
    }

    /// <summary>
    /// A point is a cell, in the middle of which its feet come to rest. There its whole body lies where the search has found room
    /// for it, and catches on no corner when it turns. It has reached a point under water as soon as it is above it.
    /// </summary>
    void Follow(Creature me, CreatureMovingPathData point)
    {
        var way = WithoutDiving(me, new Vector2(point.Middle, point.Row) - me.Place);
        if (MathF.Max(MathF.Abs(way.X), MathF.Abs(way.Y)) > Near) Push(me, way);
        else Arrive(me);
    }
}

/// <summary>Swims as a flyer flies. On dry land it has its full weight and only flops.</summary>
public sealed record Swimmer : Flyer
{
    const float FlopSpeed = 1;

    public Swimmer()
    {
        SetsGravity = false;
        Loop = AnimationType.Swim;
    }

    public override void Move(Creature me)
    {
        float fall = MathF.Min(me.Velocity.Y, 0);
        base.Move(me);
        if (!me.IsInLiquid) me.Velocity = new(MathF.Sign(me.Velocity.X) * FlopSpeed, fall);
    }

    public override void Finish(Creature me) => me.Gravity = me.IsInLiquid ? me.Row.Gravity : 1;
}
