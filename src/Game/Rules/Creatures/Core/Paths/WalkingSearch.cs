using System.Runtime.CompilerServices;
using static ThornveilCreatureComponent.CreatureMovingPathData;

namespace ThornveilCreatureSystem;

/// <summary>
/// Paths on foot. A scan runs along the ground and reports the ledges, drops and gaps that it meets; the body is taken to
/// reach from the scanned column onwards.
/// </summary>
public sealed class WalkingSearch() : PathSearch(new(ObstacleMap.Manner.Walking), mostExpansions: 120)
{
    const int RowCost = 15, ColumnCost = 10;

    /// <summary>After a jump up it does not look for a way back down, nor the reverse.</summary>
    [Flags]
    enum Wanted { Ledges = 1, Drops = 2, Gaps = 4, All = Ledges | Drops | Gaps }

    CreatureData walker = null!;
    int tall, wide, firstColumn, lastColumn;

    // The scan in hand: the row of the feet, and the direction.
    int row, ahead;

    protected override bool EndsAtTakeOff => true;

    public void Find(Spot start, Spot end, Rect body, CreatureData abilities, List<CreatureMovingPathData> path)
    {
        walker = abilities;
        tall = (int)MathF.Ceiling(body.Height);
        wide = (int)MathF.Ceiling(body.Width);
        firstColumn = (int)body.Left;
        lastColumn = (int)body.Right;

        // A rounded position can lie in the wall, or over the drop, to the right of where the body really stands.
        var left = start with { J = start.J - 1 };
        Search(!IsFloor(start) && IsFloor(left) && left.J >= firstColumn ? left : OnGround(start), end, path);
    }

    /// <summary>Furniture and platforms are open air here: from the top of one it sets out as if it stood below.</summary>
    Spot OnGround(Spot start)
    {
        for (int column = firstColumn; column <= lastColumn; column++)
            if (Map[start.I - 1, column]) return start;

        for (int depth = 1; depth <= walker.DropHeight; depth++)
            if (Map[start.I - 1 - depth, start.J]) return start with { I = start.I - depth };
        return start;
    }

    protected override bool Reaches(Spot node) => node == End;
    protected override int Distance(Spot from, Spot to) =>
        RowCost * Math.Abs(from.I - to.I) + ColumnCost * Math.Abs(from.J - to.J);
    protected override int CostSoFar(Spot cell, in Node parent) => parent.G + Distance(Start, cell);

    protected override void Scan(in Node node)
    {
        var (rise, side) = node.Heading;
        int onwards = side > 0 || node.Parent is null ? 1 : -1;
        ScanGround(node.Cell, onwards, Wanted.All);

        if (node.Parent is null) ScanGround(node.Cell, -onwards, Wanted.All);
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

            if ((wanted & Wanted.Ledges) != 0 && !isBlocked) LookForLedge(j - ahead, -ahead);

            if (!HasGround(j, ahead))
            {
                while (!Map[row - 1, j]) j -= ahead;
                if ((wanted & Wanted.Drops) != 0) LookForDrop(j, walker.DropHeight);
                if ((wanted & Wanted.Gaps) != 0 && !isBlocked) LookAcrossGap(j);
                return;
            }

            if (step == 0 && (wanted & Wanted.Drops) != 0) LookForDropUnderfoot(j);
            if (isBlocked) return;
        }
    }

    bool TryFinishAt(int column)
    {
        if (row != End.I || column != End.J) return false;
        Legs.Add(new(End, End));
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

    /// <param name="edge">The last column with ground.</param>
    void LookForDrop(int edge, int deepest)
    {
        int near = edge + ahead, far = edge + wide * ahead;
        if (!Map.IsClear(row, row + tall - 1, near, far)) return;
        for (int landing = row - 1; landing >= row - deepest; landing--)
        {
            if (Map.IsClear(landing - 1, landing - 1, near, far)) continue;
            if (landing >= 0) Legs.Add(new(new(row, edge), new(landing, far), Way.Drop));
            return;
        }
    }

    /// <summary>One that stands with part of its body over an edge may drop there at once.</summary>
    void LookForDropUnderfoot(int j)
    {
        if (j < firstColumn || j > lastColumn) return;
        int hollow = 0, last = j + (wide + 1) / 2 * ahead;
        for (int column = ahead > 0 ? firstColumn : lastColumn; (last - column) * ahead >= 0; column += ahead)
        {
            hollow = Map[row - 1, column] ? 0 : hollow + 1;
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
            if (!Map[row - 1, landing]) continue;
            if (BodyFits(landing) && Map.IsClear(row, row + tall, edge, landing - ahead))
                Legs.Add(new(new(row, edge), new(row, landing), Way.JumpWidth));
            return;
        }
    }

    bool IsFloor(Spot cell) => !Map[cell.I, cell.J] && Map[cell.I - 1, cell.J];
    bool BodyFits(int column) => Map.IsClear(row, row + tall - 1, column, column);

    /// <summary>Under any part of a body that reaches from the column in that direction.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    bool HasGround(int column, int direction)
    {
        for (int part = 0; part < wide; part++)
            if (Map[row - 1, column + part * direction]) return true;
        return false;
    }
}
