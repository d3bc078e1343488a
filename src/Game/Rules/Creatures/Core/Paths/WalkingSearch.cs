using System.Runtime.CompilerServices;
using static ThornveilCreatureComponent.CreatureMovingPathData;

namespace ThornveilCreatureSystem;

/// <summary>
/// Paths on foot. A scan runs along the ground and reports the ledges, drops and gaps that it meets, and where a platform is to
/// be passed from below or from above; the body is taken to reach from the scanned column onwards.
/// </summary>
public sealed class WalkingSearch() : PathSearch(new(ObstacleMap.Manner.Walking), maxExpansions: 120)
{
    const int RowCost = 15, ColumnCost = 10, DeepestSafeFall = 20;

    /// <summary>Columns. Whoever can get no further is in a pit, or on top of a pillar.</summary>
    const int FarAside = 10;

    /// <summary>After a jump up it does not look for a way back down, nor the reverse.</summary>
    [Flags]
    enum Wanted { Ledges = 1, Drops = 2, Gaps = 4, All = Ledges | Drops | Gaps }

    readonly ObstacleMap platforms = new(ObstacleMap.Manner.FallingOntoPlatforms);
    readonly List<CreatureMovingPathData> wayOut = [];

    CreatureData walker = null!;
    int deepestThroughFloor;
    int farEnough = int.MaxValue;
    int tall, wide, firstColumn, lastColumn;

    // The scan in hand: the row of the feet, and the direction.
    int row, ahead;

    protected override bool EndsAtTakeOff => true;

    /// <summary>From here on it searches the land as it is now.</summary>
    public void Refresh(TileGrid grid)
    {
        Map.Refresh(grid);
        platforms.Refresh(grid);
    }

    /// <param name="mustGetBack">
    /// Through a platform it drops only as far as it can jump back up: whoever just strolls would end up in a cellar for good.
    /// </param>
    public void Find(
        Spot start, Spot end, Rect body, CreatureData abilities, bool mustGetBack, List<CreatureMovingPathData> path)
    {
        var ground = Place(start, body, abilities, mustGetBack);
        Search(ground, end, path);
        if (ground.I == start.I) return;
        path.Insert(0, new(new(start.I, start.J), Way.Move));
        path.Insert(1, new(new(ground.I, ground.J), Way.Drop));
    }

    /// <summary>Whether it gets anywhere from there: that far to either side, or back to where it came from.</summary>
    public bool CanLeave(Spot start, Spot? origin, Vector2 size, CreatureData abilities, int columns = FarAside)
    {
        var body = new Rect(new(start.J - size.X / 2, start.I), size);
        var ground = Place(start, body, abilities, mustGetBack: true);
        farEnough = columns;
        bool isFound = Search(ground, origin ?? ground with { I = -1 }, wayOut);
        farEnough = int.MaxValue;
        return isFound;
    }

    /// <summary>Where the search begins.</summary>
    Spot Place(Spot start, Rect body, CreatureData abilities, bool mustGetBack)
    {
        walker = abilities;
        deepestThroughFloor = mustGetBack ? Math.Min(walker.DropHeight, walker.JumpHeight) : walker.DropHeight;
        tall = (int)MathF.Ceiling(body.Height);
        wide = (int)MathF.Ceiling(body.Width);
        firstColumn = (int)body.Left;
        lastColumn = (int)body.Right;

        // A rounded position can lie in the wall, or over the drop, to the right of where the body really stands.
        var left = start with { J = start.J - 1 };
        if (IsFloor(start)) return start;
        return IsFloor(left) && left.J >= firstColumn ? left : OnGround(start);
    }

    /// <summary>Furniture, vines and stairs are open air here: from the top of one it first drops to the ground below.</summary>
    Spot OnGround(Spot start)
    {
        for (int column = firstColumn; column <= lastColumn; column++)
            if (IsGround(start.I - 1, column)) return start;

        for (int depth = 1; depth <= DeepestSafeFall; depth++)
            if (IsGround(start.I - 1 - depth, start.J)) return start with { I = start.I - depth };
        return start;
    }

    protected override bool Reaches(Spot node) => node == End || Math.Abs(node.J - Start.J) >= farEnough;
    protected override int Distance(Spot from, Spot to) =>
        RowCost * Math.Abs(from.I - to.I) + ColumnCost * Math.Abs(from.J - to.J);
    protected override int CostSoFar(Spot cell, in Node parent) => parent.G + Distance(Start, cell);

    protected override void Scan(in Node node)
    {
        var (rise, side) = node.Heading;
        int onwards = side > 0 || node.Parent is null ? 1 : -1;
        ScanGround(node.Cell, onwards, Wanted.All);

        bool hasPassedAPlatform = rise != 0 && Math.Abs(node.Cell.J - node.Parent!.Value.J) < wide;
        if (node.Parent is null || hasPassedAPlatform) ScanGround(node.Cell, -onwards, Wanted.All);
        else if (rise > 0) ScanGround(node.Cell, -onwards, Wanted.Ledges | Wanted.Gaps);
        else if (rise < 0) ScanGround(node.Cell, -onwards, Wanted.Drops | Wanted.Gaps);
        else if (node.Way == Way.JumpWidth) ScanGround(node.Cell, -onwards, Wanted.Ledges | Wanted.Drops);
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void ScanGround(Spot from, int direction, Wanted wanted)
    {
        row = from.I;
        ahead = direction;
        if (!BodyFits(from.J)) return;

        int below = row;
        bool meetsPlatforms = MeetsPlatforms(from.J - (wide - 1) * ahead);
        for (int step = 0, j = from.J; step < ScanLength && j >= 0 && j < Map.Width; step++, j += ahead)
        {
            if (TryFinishAt(j)) return;
            bool isBlocked = false;
            for (int part = 0, column = j; part < wide && !isBlocked; part++, column += ahead)
            {
                if ((wanted & Wanted.Ledges) == 0) isBlocked = !BodyFits(column);
                else if (HasGround(column - ahead, -ahead)) isBlocked = LookForLedge(column, ahead);
                else continue;
                if (!isBlocked && TryFinishAt(column)) return;
            }

            if ((wanted & Wanted.Ledges) != 0 && !isBlocked)
            {
                LookForLedge(j - ahead, -ahead);
                if (meetsPlatforms) LookForPlatformAbove(j, isFirst: step == 0);
            }

            if (!HasGround(j, ahead))
            {
                while (!IsGround(row - 1, j)) j -= ahead;
                if ((wanted & Wanted.Drops) != 0) LookForDrop(j, walker.DropHeight);
                if ((wanted & Wanted.Gaps) != 0 && !isBlocked) LookAcrossGap(j);
                return;
            }

            if (step == 0 && (wanted & Wanted.Drops) != 0) LookForDropUnderfoot(j);
            if (isBlocked) return;
            if (!meetsPlatforms || (wanted & Wanted.Drops) == 0) continue;

            // Before its first step it may also drop from where it has stood so far.
            for (int column = step == 0 ? j - (wide - 1) * ahead : j; column != j + ahead; column += ahead)
                LookThroughFloor(column, ref below);
        }
    }

    /// <summary>Never in a wall or a shut door: it would walk into it for ever.</summary>
    bool TryFinishAt(int column)
    {
        var cell = new Spot(row, column);
        if (!Reaches(cell) || Map[row, column]) return false;
        Legs.Add(new(cell, cell));
        return true;
    }

    /// <summary>Notes the lowest top in the column that can be jumped on. True when the column is in the body's way.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    bool LookForLedge(int column, int direction)
    {
        bool isInTheWay = false;
        for (int height = 0; height < walker.JumpHeight; height++)
        {
            int block = row + height, takeOff = column - wide * direction;
            if (!Map[block, column]) continue;
            isInTheWay |= height < tall;
            if (!Map.IsClear(block + 1, block + tall, column, column)) continue;
            if (!Map.IsClear(block, block + height + tall - 1, column - direction, takeOff)) continue;
            Legs.Add(new(new(row, takeOff), new(block + 1, column), Way.JumpHeight));
            break;
        }

        return isInTheWay;
    }

    /// <summary>A platform holds only what comes from above. Each is noted where it begins.</summary>
    void LookForPlatformAbove(int column, bool isFirst)
    {
        int far = column + (wide - 1) * ahead;
        for (int height = 0; height < walker.JumpHeight; height++)
        {
            int floor = row + height;
            if (!IsPlatform(floor, column)) continue;
            bool isWhereItBegins = isFirst || !IsPlatform(floor, column - ahead);
            if (isWhereItBegins && HoldsAll(floor, column, far) && Map.IsClear(row, floor + tall, column, far))
                Legs.Add(new(new(row, column), new(floor + 1, far), Way.JumpHeight, NamesTakeOff: true));
            return;
        }
    }

    /// <summary>Where nothing but platforms holds it, it can drop. That is noted wherever it would land in another row.</summary>
    /// <param name="below">The row in which it would have landed a column before, or the scanned row.</param>
    void LookThroughFloor(int column, ref int below)
    {
        int far = column + (wide - 1) * ahead, before = below;
        bool canDrop = !platforms.IsClear(row - 1, row - 1, column, far) && Map.IsClear(row - 1, row + tall - 1, column, far);
        below = canDrop ? LandingBelow(column, far, deepestThroughFloor) ?? row : row;
        if (below < row && below != before)
            Legs.Add(new(new(row, column), new(below, far), Way.Drop, NamesTakeOff: true));
    }

    /// <param name="edge">The last column with ground.</param>
    void LookForDrop(int edge, int deepest)
    {
        int near = edge + ahead, far = edge + wide * ahead;
        if (Map.IsClear(row, row + tall - 1, near, far) && LandingBelow(near, far, deepest) is { } landing)
            Legs.Add(new(new(row, edge), new(landing, far), Way.Drop));
    }

    int? LandingBelow(int near, int far, int deepest)
    {
        for (int landing = row - 1; landing >= Math.Max(row - deepest, 0); landing--)
            if (!Map.IsClear(landing - 1, landing - 1, near, far) || !platforms.IsClear(landing - 1, landing - 1, near, far))
                return landing;
        return null;
    }

    /// <summary>One that stands with part of its body over an edge may drop there at once.</summary>
    void LookForDropUnderfoot(int j)
    {
        if (j < firstColumn || j > lastColumn) return;
        int hollow = 0, last = j + (wide + 1) / 2 * ahead;
        for (int column = ahead > 0 ? firstColumn : lastColumn; (last - column) * ahead >= 0; column += ahead)
        {
            hollow = IsGround(row - 1, column) ? 0 : hollow + 1;
            if (hollow < wide) continue;
            int edge = column - wide * ahead;
            if (edge >= firstColumn && edge <= lastColumn)
                LookForDrop(edge, ahead > 0 ? walker.DropHeight : walker.DropHeight - 1);
            return;
        }
    }

    void LookAcrossGap(int edge)
    {
        for (int gap = wide; gap <= walker.JumpWidth; gap++)
        {
            int landing = edge + (gap + 1) * ahead;
            if (!IsGround(row - 1, landing)) continue;
            if (BodyFits(landing) && Map.IsClear(row, row + tall, edge, landing - ahead))
                Legs.Add(new(new(row, edge), new(row, landing), Way.JumpWidth));
            return;
        }
    }

    bool IsFloor(Spot cell) => !Map[cell.I, cell.J] && IsGround(cell.I - 1, cell.J);
    bool IsGround(int i, int j) => Map[i, j] || platforms[i, j];
    bool IsPlatform(int i, int j) => platforms[i, j] && !Map[i, j];

    /// <summary>From the row underfoot to the highest ledge that it can jump on. Most land has none.</summary>
    bool MeetsPlatforms(int from)
    {
        for (int i = row - 1; i < row + walker.JumpHeight; i++)
            if ((platforms.AlongRow(i, from, ahead)
                | platforms.AlongRow(i, from + ObstacleMap.RunBits * ahead, ahead)) != 0)
                return true;
        return false;
    }

    bool HoldsAll(int i, int near, int far)
    {
        for (int j = near; j != far + ahead; j += ahead)
            if (!IsGround(i, j)) return false;
        return true;
    }

    bool BodyFits(int column) => Map.IsClear(row, row + tall - 1, column, column);

    /// <summary>Under any part of a body that reaches from the column in that direction.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    bool HasGround(int column, int direction)
    {
        for (int part = 0; part < wide; part++)
            if (IsGround(row - 1, column + part * direction)) return true;
        return false;
    }
}
