using ThornveilUnitSystem;
using static Thornveil.CreatureFigure;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

public enum Lift
{
    /// <summary>In deep liquid, and where it pushes against a bank.</summary>
    AfloatOrAtABank,
    Always,
    UnlessStunned,
}

/// <summary>
/// How a species that does not live in water or lava gets about there: without a path, straight on or at its target.
/// </summary>
public sealed record LiquidRule
{
    const float LiftSpeed = 5;

    /// <summary>How many tiles above the water a bank may be: that speed carries it no further.</summary>
    const int HighestBank = 1;

    public static readonly LiquidRule Bobbing = Showing(AnimationType.Idle);

    public static readonly LiquidRule Fluttering = Showing(AnimationType.Fly) with
    {
        StunnedLoop = null,
        Lift = Lift.UnlessStunned,
        Flinches = false,
        SetsGravity = true,
    };

    public AnimationType CalmLoop { get; init; } = AnimationType.Walk;
    public AnimationType ChasingLoop { get; init; } = AnimationType.Run;
    public AnimationType FleeingLoop { get; init; } = AnimationType.Run;

    /// <summary>None keeps the one it has.</summary>
    public AnimationType? StunnedLoop { get; init; } = AnimationType.Idle;

    public Lift Lift { get; init; }
    public bool Flinches { get; init; } = true;

    /// <summary>Until it climbs out: from the bank its path would lead back in.</summary>
    public bool KeepsPath { get; init; }

    /// <summary>It has its table's gravity, and its full weight while it is stunned.</summary>
    public bool SetsGravity { get; init; }

    /// <summary>It goes on beginning its attack.</summary>
    public bool Attacks { get; init; }

    /// <summary>Before its hits. True ends its frame.</summary>
    public Func<Creature, bool>? First { get; init; }

    public static LiquidRule Showing(AnimationType loop) => new() { CalmLoop = loop, ChasingLoop = loop, FleeingLoop = loop };

    /// <summary>In a liquid, and at a bank until its feet are out of it, or it would fall back each time.</summary>
    public bool Governs(Creature me) => me.IsInLiquid || (Lift != Lift.UnlessStunned && IsClimbingOut(me));

    public void Control(Creature me)
    {
        if (!KeepsPath || !me.IsInLiquid) me.Path.Clear();
        if (First?.Invoke(me) == true) return;
        me.Species.Hurt.TakeHitsInLiquid(me, Flinches);

        // By a blow. A buff that holds it does not stop it here, only its attack.
        bool isStunned = me.Timers.beStunTimer > 0;
        if (SetsGravity) me.Gravity = isStunned ? 1 : me.Row.Gravity;
        if (me.Species.Hides?.Invoke(me) != true)
        {
            if (!isStunned) Steer(me);
            else if (StunnedLoop is { } loop) me.Loop(loop);
        }

        if (Attacks && !me.IsStunned) me.Species.Attack?.Begin(me);

        bool rises = Lift switch
        {
            Lift.AfloatOrAtABank => me.FacesWall || me.Has<CanFloatCpt>(),
            Lift.UnlessStunned => !isStunned,
            _ => true,
        };
        if (rises) me.Velocity.Y = LiftSpeed;
    }

    static bool IsClimbingOut(Creature me) => me.FacesWall && !me.Contacts.Bottom && me.TouchesLiquid;

    /// <summary>There is room for it to step onto the wall that it faces.</summary>
    static bool CanClimbOut(Creature me)
    {
        var box = me.Box;
        var surface = me.Scene.Grid.At(new(box.Center.X, box.Bottom + TileBody.ERROR_VALUE));
        while (surface.Water > 0 || surface.Lava > 0) surface = surface.Above;
        int bank = surface.I + HighestBank;
        int aside = me.Figure.faceLeft ? -1 : 1;
        return me.Scene.IsShaft(box.Left + aside, box.Right + aside, bank, bank + box.Height);
    }

    void Steer(Creature me)
    {
        var state = me.State;
        me.Loop(state switch { PositiveAttack => ChasingLoop, PositiveEscape => FleeingLoop, _ => CalmLoop });

        if (state is PositiveAttack or PassiveEscape or PositiveEscape)
        {
            if (me.TargetPlace is not { X: var x } || (x >= me.Box.Left && x <= me.Box.Right)) return;
            bool targetIsLeft = x < me.Box.Left;
            me.Figure.faceLeft = state == PositiveAttack ? targetIsLeft : !targetIsLeft;
        }
        else if (me.FacesWall && !CanClimbOut(me)) me.Figure.faceLeft = !me.Figure.faceLeft;

        bool hurries = state is PositiveAttack or PositiveEscape;
        me.Accelerate(me.Figure.faceLeft, hurries ? me.Row.RunMaxVelocity : me.Row.WalkMaxVelocity);
    }
}
