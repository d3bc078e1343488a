using static Thornveil.CreatureFigure;
using static Thornveil.CreatureIDConst;

namespace ThornveilCreatureSystem;

public static partial class Bestiary
{
    static Species Frog => new()
    {
        Ids = [FROG, GIANT_FROG],
        Threat = ThreatRule.Fearless with { BlindTo = BuffId.FrogSuit },
        Mind = Mind.Pursuer,
        Hurt = new() { Cries = false, HasVoice = false, IgnoresHolds = true },
        Attack = new Lash(),
        Gait = new FrogHopper(),
        Liquid = LiquidRule.Bobbing,
    };
}

/// <summary>Settles after every hop before it makes the next, and jumps at a ledge only from right below it.</summary>
public sealed record FrogHopper : Hopper
{
    public override void Move(Creature me)
    {
        if (me.IsGrounded && !me.Contacts.PreBottom) me.Act(AnimationType.Land);
        if (me.IsGrounded) me.Loop(AnimationType.Idle);
        base.Move(me);
    }

    protected override void Crouch(Creature me, float towardsX)
    {
        if (me.Figure.actAnima == AnimationType.Land) me.Face(towardsX);
        else base.Crouch(me, towardsX);
    }

    protected override bool HasReached(Creature me, CreatureMovingPathData point) =>
        me.Box.Left <= point.Middle && point.Middle <= me.Box.Right;

    protected override void HopTowards(Creature me, CreatureMovingPathData point) =>
        Hop(me, point.Row, fromX: point.Middle < me.Box.Left ? me.Box.Left : me.Box.Right, point.Middle);

    protected override void ComeUpToLedge(Creature me, CreatureMovingPathData takeOff, CreatureMovingPathData ledge)
    {
        var box = me.Box;
        int side = SideOf(ledge, takeOff);

        // A small frog cannot cover the cell, and slides too far after each hop to hit its middle.
        bool coversCell = side * (takeOff.Middle - me.Place.X) <= MathF.Max((box.Width - 1) / 2, Reach);
        if (coversCell) JumpOnto(me, ledge, ledge.Middle - box.Width / 2);
        else if (side > 0) Hop(me, takeOff.Row, box.Left, takeOff.Column);
        else Hop(me, takeOff.Row, box.Right, takeOff.Column + 1);
    }
}
