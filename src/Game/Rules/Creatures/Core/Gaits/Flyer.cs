using static Thornveil.CreatureFigure;

namespace ThornveilCreatureSystem;

/// <summary>The part of its body that a flyer keeps at the height of its next point.</summary>
public enum Trim { Top, Bottom, BelowBottom }

/// <summary>Flies from point to point, always pushing sideways and up or down at once; without a path it hovers.</summary>
public record Flyer : Gait
{
    /// <summary>A narrower band it would circle for ever: each time at its height it is beside it, and abreast too low.</summary>
    const float LeastWindow = 0.15f;

    /// <summary>It has reached a point when its body spans a band of this share of its width around it.</summary>
    public required float Band { get; init; }

    public Trim Trim { get; init; }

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
            Push(me, toTheLeft: prey.Center.X < me.Place.X, up: prey.Center.Y > me.Box.Center.Y);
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

    protected float Slack(Creature me) => Band * me.Box.Width / 2;

    /// <param name="turns">Straight up or down it trembles from side to side, and must not turn round each time.</param>
    protected void Push(Creature me, bool toTheLeft, bool up, bool turns = true)
    {
        me.Accelerate(toTheLeft, TopSpeed(me), Factor(me));
        me.Velocity.Y = me.Pushed(me.Velocity.Y, up ? 1 : -1, TopSpeed(me), Factor(me));
        if (turns) me.FaceTheWayItMoves();
        me.Loop(Loop);
    }

    void Stop(Creature me)
    {
        me.Velocity = default;
        me.Loop(Loop);
    }

    void Follow(Creature me, CreatureMovingPathData point)
    {
        var box = me.Box;
        float slack = Slack(me);

        // Its pushes settle it just where it counts as arrived, so what it passes between two frames must count too: trembling
        // there, it might never find both its place and its height right in the same frame.
        var step = Vector2.Abs(me.Velocity) * me.Delta;
        float window = MathF.Max(box.Width / 2 - slack, LeastWindow) + step.X;
        bool isHighEnough = Trim == Trim.Bottom ? box.Bottom >= point.Row - slack : box.Top + step.Y >= point.Row;
        float aside = box.Center.X - point.Column;
        bool isAtTheWallBeside = (aside > 0 ? me.Contacts.Left : me.Contacts.Right) && MathF.Abs(aside) <= box.Width / 2 + window;
        bool isAbreast = MathF.Abs(aside) < window || isAtTheWallBeside;
        if (isAbreast && isHighEnough)
        {
            Arrive(me);
            return;
        }

        float height = Trim switch { Trim.Top => box.Top, Trim.Bottom => box.Bottom, _ => box.Bottom - slack };
        bool isBelowPrey = me.State == CreatureAIStateType.PositiveAttack && box.Top < me.TargetBox?.Top;

        // Between two steps of the physics it can be a little inside the ledge, where it touches nothing.
        float front = me.Figure.faceLeft ? box.Left : box.Right;
        bool isCaughtOnALedge = box.Bottom < point.Row
            && (me.FacesWall || me.Scene.IsObstacle(Round.Down(box.Bottom), Round.Down(front)));
        bool up = isBelowPrey || isCaughtOnALedge || height < point.Row;

        // Half under an eave, it first has to come out from there.
        var (isLeftCovered, isRightCovered) = up ? FindCeiling(me, box) : default;
        bool toTheLeft = isLeftCovered == isRightCovered ? box.Left >= point.Column - slack : isRightCovered;
        Push(me, toTheLeft, up, turns: !isAbreast);
    }

    /// <summary>Whether there is one close above its left side, and above its right.</summary>
    static (bool Left, bool Right) FindCeiling(Creature me, Rect box)
    {
        const float Near = 0.2f;
        int above = Round.Down(box.Top + Near);
        return (me.Scene.IsObstacle(above, Round.Down(box.Left)), me.Scene.IsObstacle(above, Round.Down(box.Right)));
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
