using static Thornveil.CreatureFigure;

namespace ThornveilCreatureSystem;

/// <summary>
/// A walker that has reached a point when its body covers the point's whole cell, and jumps at ledges only from there.
/// </summary>
public record CellCoveringWalker : Walker
{
    /// <summary>Shown while it lines up under a ledge; without one it shows the loop of its pace.</summary>
    public AnimationType? LiningUpLoop { get; init; }

    /// <summary>Towards a ledge it never hurries.</summary>
    public bool LinesUpSlowly { get; init; }

    protected override void WalkTo(Creature me, CreatureMovingPathData point)
    {
        var box = me.Box;
        if (Covers(box, point))
        {
            Arrive(me);
            return;
        }

        bool toTheLeft = box.Right >= point.Column + 1;
        Walk(me, toTheLeft);
        me.Figure.faceLeft = toTheLeft;
        var rest = new Vector2(toTheLeft ? box.Left - point.Column : point.Column + 1 - box.Right, box.Bottom - point.Row);
        if (rest.Length() < Close) me.Path.RemoveAt(0);
        else me.ExpectLanding(point.Row, me.Place.X);
    }

    protected override void ComeUpToLedge(Creature me, CreatureMovingPathData takeOff, CreatureMovingPathData ledge)
    {
        var box = me.Box;
        if (LiningUpLoop is { } loop) me.Loop(loop);
        if (Covers(box, takeOff)) JumpOnto(me, ledge, ledge.Middle - box.Width / 2);
        else Walk(me, toTheLeft: box.Center.X > takeOff.Middle, LinesUpSlowly ? me.Row.WalkMaxVelocity : null);
        me.FaceTheWayItMoves();
    }

    /// <summary>
    /// To within a little, or it would shuffle about the exact place. A body narrower than a cell stands in the middle of it.
    /// </summary>
    static bool Covers(Rect box, CreatureMovingPathData point) =>
        MathF.Abs(box.Center.X - point.Middle) <= MathF.Max((box.Width - 1) / 2, 0) + Close;
}
