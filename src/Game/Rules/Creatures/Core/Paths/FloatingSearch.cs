using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace ThornveilCreatureSystem;

/// <summary>
/// Paths through air or liquid. A scan runs along a diagonal, looks sideways and up or down from each of its cells, and
/// reports where the body can turn round a corner.
/// </summary>
public sealed class FloatingSearch(ObstacleMap.Manner manner, int maxExpansions) : PathSearch(new(manner), maxExpansions)
{
    const int RowCost = 10, ColumnCost = 15;
    const uint InSight = (1u << ScanLength - 1) - 1;

    enum Look { GoesOn, Stopped, FoundEnd }

    // An end that is itself in the way, such as a player on the shore, makes every search run through all the corners of the
    // lake. No scan can find such an end, so within a pass all those searches share their scans. The comparer is named
    // so that it is made now, not in the first such search.
    readonly Dictionary<long, Range> sharedScans = new(NodeCapacity, EqualityComparer<long>.Default);
    readonly List<Leg> sharedLegs = new(8 * NodeCapacity);
    int sharedPass;

    float halfWidth;
    int tall, wide;

    /// <summary>How many columns the body covers on either side of its own.</summary>
    int flank;

    // The diagonal in hand: its two directions, and the cell that it has come to.
    int up, ahead;
    Spot at;

    public static FloatingSearch ForFlyers() => new(ObstacleMap.Manner.Flying, maxExpansions: 200);
    public static FloatingSearch ForSwimmers() => new(ObstacleMap.Manner.Swimming, maxExpansions: 1000);

    protected override bool EndsAtTakeOff => false;

    // The body's outermost rows and columns, named by the diagonal's directions.
    int Top => at.I + tall - 1;
    int LeadingRow => up > 0 ? Top : at.I;
    int TrailingRow => up > 0 ? at.I : Top;
    int Front => at.J + flank * ahead;
    int Back => at.J - flank * ahead;

    /// <summary>From where the body is now.</summary>
    public void Find(Rect body, Spot end, List<CreatureMovingPathData> path)
    {
        Measure(body.Size);
        Search(Place(body), OutOfItsHole(end), path);
    }

    public void Find(Spot start, Spot end, Vector2 size, List<CreatureMovingPathData> path)
    {
        Measure(size);
        Search(start, end, path);
    }

    /// <summary>
    /// The cell that its feet are in, or the nearest one in which there is room for all of it: from within a wall, the way to the
    /// other side would seem free.
    /// </summary>
    Spot Place(Rect body)
    {
        float x = body.Center.X;
        int i = Round.Down(body.Bottom + Flyer.Near), j = Round.Down(x), aside = x - j < 0.5f ? -1 : 1;
        foreach (var cell in (ReadOnlySpan<Spot>)[new(i, j), new(i, j + aside), new(i - 1, j), new(i - 1, j + aside)])
            if (Map.IsClear(cell.I, cell.I + tall - 1, cell.J - flank, cell.J + flank)) return cell;
        return new(i, j);
    }

    /// <summary>
    /// The end itself, or the first row above it in which the body has room: from there it gets at prey in a narrow hole.
    /// </summary>
    Spot OutOfItsHole(Spot end)
    {
        for (int i = end.I; i < end.I + ScanLength && !Map[i, end.J]; i++)
            for (int j = end.J - flank; j <= end.J + flank; j++)
                if (Map.IsClear(i, i + tall - 1, j - flank, j + flank)) return end with { I = i };
        return end;
    }

    void Measure(Vector2 size)
    {
        halfWidth = size.X / 2;
        tall = (int)MathF.Ceiling(size.Y);
        flank = (int)MathF.Ceiling(halfWidth - 0.5f);
        wide = 2 * flank + 1;
    }

    protected override bool Reaches(Spot node) => End.I >= node.I && End.I < node.I + tall && Math.Abs(End.J - node.J) <= flank;
    protected override int Distance(Spot from, Spot to) =>
        RowCost * Math.Abs(from.I - to.I) + ColumnCost * Math.Abs(from.J - to.J);
    protected override int CostSoFar(Spot cell, in Node parent) => Distance(Start, cell);

    protected override void Scan(in Node node)
    {
        if (!Map[End.I, End.J])
        {
            ScanDiagonals(node);
            return;
        }

        if (sharedPass != Map.Pass)
        {
            sharedPass = Map.Pass;
            sharedScans.Clear();
            sharedLegs.Clear();
        }

        long key = ScanKey(node);
        if (sharedScans.TryGetValue(key, out var known)) Legs.AddRange(CollectionsMarshal.AsSpan(sharedLegs)[known]);
        else
        {
            ScanDiagonals(node);
            sharedScans[key] = sharedLegs.Count..(sharedLegs.Count + Legs.Count);
            sharedLegs.AddRange(CollectionsMarshal.AsSpan(Legs));
        }
    }

    /// <summary>All that a scan depends on: the cell, the way it was reached, and the body's size.</summary>
    long ScanKey(in Node node)
    {
        int heading = 3 * (node.Heading.I + 1) + node.Heading.J + 1;
        return (long)(heading << 24 | tall << 16 | wide << 8) << 32 | (uint)KeyOf(node.Cell);
    }

    void ScanDiagonals(in Node node)
    {
        for (ahead = 1; ahead >= -1; ahead -= 2)
            for (up = 1; up >= -1; up -= 2)
                if (node.Heading != new Spot(-up, -ahead)) ScanDiagonal(node.Cell);
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void ScanDiagonal(Spot from)
    {
        for (int step = 0; step < ScanLength; step++)
        {
            at = new(from.I + step * up, from.J + step * ahead);
            if (step > 0)
            {
                bool isSqueezed = Map[LeadingRow, Back - ahead] && Map[TrailingRow - up, Front];
                if (isSqueezed || !Map.IsClear(at.I, Top, Back, Front)) return;
                if (Reaches(at))
                {
                    Legs.Add(new(from, at));
                    return;
                }
            }

            if (LookAround()) return;
        }
    }

    /// <summary>Sideways and up or down, the nearer first, but only where there is something to see. True at the end.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    bool LookAround()
    {
        uint across = ColumnsOfInterest(), along = RowsOfInterest();
        while ((across | along) != 0)
        {
            int distance = BitOperations.TrailingZeroCount(across | along) + 1;
            uint bit = BitOf(distance);
            var column = (across & bit) != 0 ? LookAtColumn(Front + distance * ahead) : Look.GoesOn;
            if (column == Look.FoundEnd) return true;
            var row = (along & bit) != 0 ? LookAtRow(LeadingRow + distance * up) : Look.GoesOn;
            if (row == Look.FoundEnd) return true;
            across = column == Look.Stopped ? 0 : across & ~bit;
            along = row == Look.Stopped ? 0 : along & ~bit;
        }

        return false;
    }

    /// <summary>A bit for each distance at which there is an obstacle, the end, or the last cell of an edge.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    uint ColumnsOfInterest()
    {
        uint edge = Map.AlongRow(LeadingRow + up, Front + (2 - wide) * ahead, ahead), bits = edge & ~(edge >> 1);
        for (int i = at.I; i <= Top; i++) bits |= Map.AlongRow(i, Front + ahead, ahead);
        return (bits | BitOf((End.J - Front) * ahead)) & InSight;
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    uint RowsOfInterest()
    {
        uint edge = Map.AlongColumn(Front + ahead, LeadingRow + (2 - tall) * up, up), bits = edge & ~(edge >> 1);
        for (int j = at.J - flank; j <= at.J + flank; j++) bits |= Map.AlongColumn(j, LeadingRow + up, up);
        return (bits | BitOf((End.I - LeadingRow) * up)) & InSight;
    }

    static uint BitOf(int distance) => distance is >= 1 and < ScanLength ? 1u << distance - 1 : 0;

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    Look LookAtColumn(int column)
    {
        int beyond = LeadingRow + up, obstacles = 0;
        for (int i = at.I; i <= Top; i++) obstacles += Map[i, column] ? 1 : 0;
        if (obstacles > 0)
        {
            bool stepsOver = obstacles == 1 && Map[TrailingRow, column]
                && Map.IsClear(beyond, beyond, column - wide * ahead, column);
            if (stepsOver) TurnTo(at.I + up, column - wide / 2 * ahead);
            return Look.Stopped;
        }

        if (column == End.J && End.I >= at.I && End.I <= Top)
        {
            TurnTo(at.I, Round.Down(ahead > 0 ? column + 1 - halfWidth : column + halfWidth));
            return Look.FoundEnd;
        }

        int corner = column - (wide - 1) * ahead, next = column + ahead;
        if (Map[beyond, corner] && Map.IsClear(beyond, beyond, corner + ahead, next) && Map.IsClear(at.I, Top, next, next))
            TurnTo(at.I + up, corner + (1 + wide / 2) * ahead);
        return Look.GoesOn;
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    Look LookAtRow(int row)
    {
        int level = up > 0 ? row - tall + 1 : row, obstacles = 0;
        for (int j = at.J - flank; j <= at.J + flank; j++) obstacles += Map[row, j] ? 1 : 0;
        if (obstacles > 0)
        {
            int behind = Back - ahead, shiftedLeft = at.J - flank - ahead;
            bool stepsAside = obstacles == 1 && Map[row, Front] && !Map[row, Front - ahead]
                && Map.IsClear(row - tall * up, row - up, behind, behind)
                && Map.IsClear(row, row, shiftedLeft, shiftedLeft + wide - 1);
            if (stepsAside) TurnTo(level, Front - (1 + wide / 2) * ahead);
            return Look.Stopped;
        }

        if (row == End.I && Math.Abs(End.J - at.J) <= flank)
        {
            TurnTo(level, at.J);
            return Look.FoundEnd;
        }

        int wall = Front + ahead, corner = row - (tall - 1) * up, next = row + up;
        if (Map[corner, wall] && Map.IsClear(corner + up, next, wall, wall) && Map.IsClear(next, next, Back, Front))
            TurnTo(level + up, at.J + ahead);
        return Look.GoesOn;
    }

    void TurnTo(int i, int j) => Legs.Add(new(at, new(i, j)));
}
