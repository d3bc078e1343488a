using static Thornveil.CreatureIDConst;

namespace ThornveilCreatureSystem;

public static partial class Bestiary
{
    static Species Spider => new()
    {
        Ids = [SPIDER],
        Mind = Mind.OnFoot with { StopsInLiquid = false, First = HuntByNight },
        Hurt = new() { Damage = DamageFormula.Floored, Grudge = Grudges.AngerOrFlight },
        Attack = new SpiderBite(),
        Gait = new SpiderHopper { Arc = Leaps.Skip },
        Liquid = LiquidRule.Bobbing with { Lift = Lift.Always, KeepsPath = true },
        WhenUnseen = Unseen.Recover,
    };

    static bool HuntByNight(Creature me)
    {
        if (me.IsGrounded && me.IsSeen && me.Scene.Hour is (< 6 or > 18)) me.Hunt(me.Nearest(me.Scene.Players));
        return false;
    }
}

/// <summary>It also bites in the air, and while a buff holds it.</summary>
public sealed record SpiderBite : Crush
{
    public override void Continue(Creature me)
    {
        if (me.Timers.beStunTimer <= 0 && TryStrike(me)) me.Sound(me.Row.AttackAudio);
    }

    public override bool Begin(Creature me) => false;
}

/// <summary>Hops a column beyond each point, and at a ledge from its own width away.</summary>
public sealed record SpiderHopper : Hopper
{
    /// <summary>How far it may be off a point that it heads for, as a share of its width.</summary>
    const float Slack = 0.4f;

    /// <summary>A hunter looks at its prey: as it lands, the next point may for a frame be one that it has passed.</summary>
    protected override void Crouch(Creature me, float towardsX) => base.Crouch(me, me.Prey?.Center.X ?? towardsX);

    /// <summary>It does not stop at points: the hop that will take it past one takes that off the path.</summary>
    protected override bool HasReached(Creature me, CreatureMovingPathData point) => false;

    protected override void HopTowards(Creature me, CreatureMovingPathData point)
    {
        float aim = point.Column + (me.Box.Left > point.Column - Slack * me.Box.Width ? -1 : 1);
        Hop(me, point.Row, me.Place.X, aim);
        if (MathF.Abs(aim - me.Place.X) <= me.Row.JumpCoefficient) me.Path.RemoveAt(0);
    }

    protected override void ComeUpToLedge(Creature me, CreatureMovingPathData takeOff, CreatureMovingPathData ledge)
    {
        var box = me.Box;
        int side = SideOf(ledge, takeOff);
        float mark = takeOff.Column - side * box.Width, slack = Slack * box.Width;
        if (side * (mark - box.Right) < slack) JumpOnto(me, ledge, ledge.Column - side * box.Width / 2 + slack);
        else Hop(me, takeOff.Row, box.Right, mark);
    }
}
