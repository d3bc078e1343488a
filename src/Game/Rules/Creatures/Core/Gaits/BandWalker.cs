namespace ThornveilCreatureSystem;

/// <summary>A walker that has reached a point when its body spans a band around the left edge of the point's cell.</summary>
public record BandWalker : Walker
{
    /// <summary>How far the leaf of a shut door stands back from the edge of its cell, plus a little.</summary>
    const float Recess = 0.251f;

    /// <summary>The width of that band, as a share of its own.</summary>
    public required float Band { get; init; }

    /// <summary>It jumps at a ledge half its width sooner, and lands as much further on.</summary>
    public bool BoundsOntoLedges { get; init; }

    protected override void WalkTo(Creature me, CreatureMovingPathData point)
    {
        var box = me.Box;
        float low = point.Column - Band * box.Width / 2, high = point.Column + Band * box.Width / 2;
        if (box.Left < low && box.Right > high)
        {
            Arrive(me);
            return;
        }

        bool toTheLeft = box.Left >= low;
        float aim = toTheLeft ? low : high;
        Walk(me, toTheLeft);

        // Where a wall or a shut door stands at that edge of the cell, the body can never span the band.
        bool isAtTheEdge = me.FacesWall && MathF.Abs((toTheLeft ? box.Left : box.Right) - point.Column) < Recess;
        bool isClose = Vector2.Distance(new(box.Right, box.Bottom), new(aim, point.Row)) < Close;
        if (isAtTheEdge || isClose) Arrive(me);
        else me.ExpectLanding(box.Bottom, aim);
    }

    protected override void ComeUpToLedge(Creature me, CreatureMovingPathData takeOff, CreatureMovingPathData ledge)
    {
        bool toTheLeft = ledge.Column < takeOff.Column;
        int side = toTheLeft ? -1 : 1;
        float half = me.Box.Width / 2, lead = BoundsOntoLedges ? half : 0;
        float landing = ledge.Middle + side * (half + lead - 1);
        if (side * (me.Place.X - takeOff.Middle) >= -lead - 0.5f) JumpOnto(me, ledge, landing);
        else Walk(me, toTheLeft);
        me.Figure.faceLeft = toTheLeft;
    }
}
