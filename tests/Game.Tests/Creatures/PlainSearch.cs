using ThornveilCreatureComponent;
using static ThornveilCreatureComponent.CreatureMovingPathData;

namespace Thornveil.Tests;

/// <summary>
/// The searches in their slowest form, as a yardstick for the fast ones: a cell at a time, in plain lists, and with every
/// direction spelled out. It shares no code with them.
/// </summary>
abstract class PlainSearch(Func<int, int, bool> isObstacle, (int I, int J) start, (int I, int J) end, Vector2 size)
{
    protected const int ScanLength = 30;

    protected readonly int SizeI = (int)Math.Ceiling(size.Y), SizeJ = (int)Math.Ceiling(size.X);
    protected readonly int EndI = end.I, EndJ = end.J;

    protected sealed record Node((int I, int J) Cell, (int I, int J)? Parent, int G, int H, Way Way)
    {
        public bool ThroughPlatform { get; init; }
    }

    protected sealed record Step(
        (int I, int J) TakeOff, (int I, int J) Landing, Way Way = Way.Move, bool ThroughPlatform = false);

    protected abstract bool Walks { get; }
    protected abstract int MaxExpansions { get; }

    public List<CreatureMovingPathData> Find()
    {
        List<Node> open = [new(start, null, 0, Cost(start, end), Way.Move)], closed = [];
        var last = Explore(open, closed)
            ? closed[^1]
            : closed.MinBy(node => MathF.Sqrt(MathF.Pow(EndI - node.Cell.I, 2) + MathF.Pow(EndJ - node.Cell.J, 2)))!;
        List<Node> chain = [last];
        for (int index = closed.FindIndex(node => ReferenceEquals(node, last)) - 1; index >= 0; index--)
            if (closed[index].Cell == chain[0].Parent) chain.Insert(0, closed[index]);
        List<CreatureMovingPathData> path = [];
        for (int index = chain.Count > 1 ? 1 : 0; index < chain.Count; index++)
        {
            bool isUnnamed = index == 1 || (index > 1 && chain[index - 1].Way != Way.Move);
            if (chain[index].ThroughPlatform && isUnnamed) path.Add(Point(chain[index - 1].Cell, Way.Move));
            path.Add(Point(chain[index].Cell, chain[index].Way));
        }

        return path;

        static CreatureMovingPathData Point((int I, int J) cell, Way way) => new(new(cell.I, cell.J), way);
    }

    protected abstract bool IsAtEnd(int i, int j);
    protected abstract IEnumerable<Step> Expand(Node node, int di, int dj);

    protected bool Solid(int i, int j) => isObstacle(i, j);

    protected bool Clear(int i1, int i2, int j1, int j2) =>
        Between(i1, i2).All(i => Between(j1, j2).All(j => !Solid(i, j)));

    protected static IEnumerable<int> Between(int a, int b) => Enumerable.Range(Math.Min(a, b), Math.Abs(a - b) + 1);

    bool Explore(List<Node> open, List<Node> closed)
    {
        for (int expansions = 0; expansions < MaxExpansions && open.Count > 0; expansions++)
        {
            var best = open.MinBy(node => node.G + node.H)!;
            open.Remove(best);
            closed.Add(best);
            if (IsAtEnd(best.Cell.I, best.Cell.J)) return true;
            if (Math.Abs(start.J - best.Cell.J) > 70) return false;

            var parent = best.Parent ?? best.Cell;
            foreach (var step in Expand(best, Math.Sign(best.Cell.I - parent.I), Math.Sign(best.Cell.J - parent.J)))
            {
                if (open.Concat(closed).Any(node => node.Cell == step.Landing)) continue;
                var takeOff = step.TakeOff == best.Cell ? best : Child(best, step.TakeOff, Way.Move);
                if (takeOff != best) closed.Add(takeOff);
                if (Walks && takeOff.Cell == end) return true;
                open.Add(Child(takeOff, step.Landing, step.Way) with { ThroughPlatform = step.ThroughPlatform });
            }
        }

        return false;
    }

    Node Child(Node parent, (int I, int J) cell, Way way) =>
        new(cell, parent.Cell, (Walks ? parent.G : 0) + Cost(start, cell), Cost(cell, end), way);

    int Cost((int I, int J) a, (int I, int J) b) =>
        (Walks ? 15 : 10) * Math.Abs(a.I - b.I) + (Walks ? 10 : 15) * Math.Abs(a.J - b.J);
}

sealed class PlainWalk(
    Func<int, int, bool> isObstacle, Func<int, int, bool> isPlatform, (int I, int J) start, (int I, int J) end, Rect body,
    CreatureData walker, bool mustGetBack, int worldWidth)
    : PlainSearch(isObstacle, start, end, body.Size)
{
    protected override bool Walks => true;
    protected override int MaxExpansions => 120;

    protected override bool IsAtEnd(int i, int j) => i == EndI && j == EndJ;

    protected override IEnumerable<Step> Expand(Node node, int di, int dj)
    {
        int wide = walker.JumpWidth;
        (int Side, int Rise, int JumpWidth)[] scans = (di, dj) switch
        {
            _ when node.Parent is null => [(1, 0, wide), (-1, 0, wide)],
            (0, _) when node.Way == Way.JumpWidth => [(dj, 0, wide), (-dj, 0, 0)],
            (0, _) => [(dj, 0, wide)],
            _ when Math.Abs(node.Cell.J - node.Parent.Value.J) < SizeJ => dj > 0
                ? [(1, 0, wide), (-1, 0, wide)]
                : [(-1, 0, wide), (1, 0, wide)],
            (_, 1) => [(1, 0, wide), (-1, di, wide)],
            _ => [(-1, 0, wide), (1, di, wide)],
        };
        return scans.SelectMany(scan => Scan(node.Cell.I, node.Cell.J, scan.Side, scan.Rise, scan.JumpWidth));
    }

    List<Step> Scan(int i, int from, int d, int rise, int jumpWidth)
    {
        List<Step> found = [];
        Step arrival = new((i, EndJ), (i, EndJ));
        if (!Fits(i, from)) return found;
        int? lastLanding = null;
        int deepest = mustGetBack ? Math.Min(walker.DropHeight, walker.JumpHeight) : walker.DropHeight;
        for (int k = 0; k < ScanLength; k++)
        {
            int j = from + k * d;
            if (j < 0 || j >= worldWidth) return found;
            if (IsAtEnd(i, j) && !Solid(i, j)) return [.. found, arrival];

            bool blocked = false;
            for (int c = 0; c < SizeJ && !blocked; c++)
            {
                int column = j + c * d;
                if (rise < 0) blocked = !Fits(i, column);
                else if (IsOpen(i - 1, column - d, column - SizeJ * d)) continue;
                else blocked = Ledge(found, i, column, d);
                if (!blocked && IsAtEnd(i, column)) return [.. found, arrival];
            }

            int tail = j + (SizeJ - 1) * d;
            if (rise >= 0 && !blocked) Ledge(found, i, j - d, -d);
            if (rise >= 0 && !blocked) PlatformAbove(found, i, j, tail, k == 0 ? null : j - d);
            bool overEdge = IsOpen(i - 1, j, tail);
            while (overEdge && !Holds(i - 1, j)) j -= d;
            if (rise <= 0 && overEdge) Drop(found, i, j, d, walker.DropHeight);
            if (rise <= 0 && !overEdge && k == 0) DropAtStart(found, i, j, d);
            if (blocked) return found;
            for (int back = k == 0 ? SizeJ - 1 : 0; back >= 0 && !overEdge && rise <= 0; back--)
            {
                int first = j - back * d, last = tail - back * d;
                bool canDrop = !IsOpen(i - 1, first, last) && Clear(i - 1, i + SizeI - 1, first, last);
                int? landing = canDrop ? Landing(i, first, last, deepest) : null;
                if (landing is { } row && landing != lastLanding)
                    found.Add(new((i, first), (row, last), Way.Drop, ThroughPlatform: true));
                lastLanding = landing;
            }
            if (!overEdge) continue;
            Gap(found, i, j, d, jumpWidth);
            return found;
        }

        return found;
    }

    bool Fits(int i, int j) => Clear(i, i + SizeI - 1, j, j);

    bool Holds(int i, int j) => Solid(i, j) || isPlatform(i, j);

    bool IsOpen(int i, int j1, int j2) => Between(j1, j2).All(j => !Holds(i, j));

    int? Landing(int i, int j1, int j2, int deepest)
    {
        for (int m = 1; m <= deepest && i - m >= 0; m++)
            if (!IsOpen(i - 1 - m, j1, j2)) return i - m;
        return null;
    }

    void PlatformAbove(List<Step> found, int i, int j, int tail, int? before)
    {
        for (int m = 0; m < walker.JumpHeight; m++)
        {
            if (!isPlatform(i + m, j)) continue;
            bool isItsFirstCell = before is not { } last || !isPlatform(i + m, last);
            if (isItsFirstCell && Between(j, tail).All(column => Holds(i + m, column)) && Clear(i, i + m + SizeI, j, tail))
                found.Add(new((i, j), (i + m + 1, tail), Way.JumpHeight, ThroughPlatform: true));
            return;
        }
    }

    bool Ledge(List<Step> found, int i, int column, int d)
    {
        bool blocked = false;
        for (int m = 0; m < walker.JumpHeight; m++)
        {
            if (!Solid(i + m, column)) continue;
            if (m < SizeI) blocked = true;
            if (!Fits(i + m + 1, column) || !Clear(i + m, i + 2 * m + SizeI - 1, column - d, column - SizeJ * d)) continue;
            found.Add(new((i, column - SizeJ * d), (i + m + 1, column), Way.JumpHeight));
            break;
        }

        return blocked;
    }

    void Drop(List<Step> found, int i, int edge, int d, int deepest)
    {
        if (!Clear(i, i + SizeI - 1, edge + d, edge + SizeJ * d)) return;
        if (Landing(i, edge + d, edge + SizeJ * d, deepest) is { } row)
            found.Add(new((i, edge), (row, edge + SizeJ * d), Way.Drop));
    }

    void DropAtStart(List<Step> found, int i, int j, int d)
    {
        int minJ = (int)body.Left, maxJ = (int)body.Right, half = (int)Math.Ceiling(SizeJ * 0.5), hollow = 0;
        for (int c = d > 0 ? minJ : maxJ; d > 0 ? c <= j + half : c >= j - half; c += d)
        {
            hollow = Holds(i - 1, c) ? 0 : hollow + 1;
            if (hollow != SizeJ) continue;
            int edge = c - d * SizeJ;
            if (minJ <= j && j <= maxJ && minJ <= edge && edge <= maxJ)
                Drop(found, i, edge, d, d > 0 ? walker.DropHeight : walker.DropHeight - 1);
            return;
        }
    }

    void Gap(List<Step> found, int i, int edge, int d, int jumpWidth)
    {
        for (int n = SizeJ; n <= jumpWidth; n++)
        {
            int landing = edge + (n + 1) * d;
            if (!Holds(i - 1, landing)) continue;
            if (Fits(i, landing) && Clear(i, i + SizeI, edge, landing - d))
                found.Add(new((i, edge), (i, landing), Way.JumpWidth));
            return;
        }
    }
}

sealed class PlainFlight(Func<int, int, bool> isObstacle, (int I, int J) start, (int I, int J) end, Vector2 size, int most)
    : PlainSearch(isObstacle, start, end, size with { X = 2 * MathF.Ceiling(size.X / 2 - 0.5f) + 1 })
{
    readonly float width = size.X, height = size.Y;

    enum Look { GoesOn, Stopped, FoundEnd }

    protected override bool Walks => false;
    protected override int MaxExpansions => most;

    protected override bool IsAtEnd(int i, int j) => EndI >= i && EndI <= Top(i) && EndJ >= Left(j) && EndJ <= Right(j);

    protected override IEnumerable<Step> Expand(Node node, int di, int dj) =>
        new (int T, int S)[] { (1, 1), (1, -1), (-1, 1), (-1, -1) }
            .Where(diagonal => diagonal != (-dj, -di))
            .SelectMany(diagonal => Scan(node.Cell, diagonal.S, diagonal.T));

    int Top(int i) => (int)Math.Ceiling(i + height) - 1;
    int Left(int j) => (int)Math.Floor(j + 0.5 - width / 2);
    int Right(int j) => (int)Math.Ceiling(j + 0.5 + width / 2) - 1;

    List<Step> Scan((int I, int J) from, int s, int t)
    {
        List<Step> found = [];
        for (int k = 0; k < ScanLength; k++)
        {
            int i = from.I + k * s, j = from.J + k * t;
            if (k >= 1 && (!Clear(i, Top(i), Left(j), Right(j)) || IsSqueezed(i, j, s, t))) return found;
            if (k >= 1 && IsAtEnd(i, j)) return [.. found, new(from, (i, j))];

            Look across = Look.GoesOn, along = Look.GoesOn;
            for (int d = 1; d < ScanLength; d++)
            {
                if (across == Look.GoesOn) across = LookAcross(found, i, j, s, t, d);
                if (across == Look.FoundEnd) return found;
                if (along == Look.GoesOn) along = LookAlong(found, i, j, s, t, d);
                if (along == Look.FoundEnd) return found;
            }
        }

        return found;
    }

    bool IsSqueezed(int i, int j, int s, int t) => (s, t) switch
    {
        (1, 1) => Solid(Top(i), Left(j) - 1) && Solid(i - 1, Right(j)),
        (-1, 1) => Solid(Top(i) + 1, Right(j)) && Solid(i, Left(j) - 1),
        (1, -1) => Solid(Top(i), Right(j) + 1) && Solid(i - 1, Left(j)),
        _ => Solid(Top(i) + 1, Left(j)) && Solid(i, Right(j) + 1),
    };

    Look LookAcross(List<Step> found, int i, int j, int s, int t, int d)
    {
        int c = t > 0 ? Right(j) + d : Left(j) - d, y = s > 0 ? Top(i) + 1 : i - 1;
        int obstacles = Between(i, Top(i)).Count(row => Solid(row, c));
        if (obstacles == 1 && Solid(s > 0 ? i : Top(i), c) && Clear(y, y, c - t * SizeJ, c))
            found.Add(new((i, j), (i + s, c - t * (SizeJ / 2))));
        if (obstacles > 0) return Look.Stopped;

        if (c == EndJ && EndI >= i && EndI <= Top(i))
        {
            found.Add(new((i, j), (i, (int)Math.Floor(t > 0 ? c + 1 - width / 2 : c + width / 2))));
            return Look.FoundEnd;
        }

        int x = c - t * (SizeJ - 1);
        if (Solid(y, x) && Clear(y, y, x + t, c + t) && Clear(i, Top(i), c + t, c + t))
            found.Add(new((i, j), (i + s, x + t * (1 + SizeJ / 2))));
        return Look.GoesOn;
    }

    Look LookAlong(List<Step> found, int i, int j, int s, int t, int d)
    {
        int left = Left(j), right = Right(j), r = s > 0 ? Top(i) + d : i - d;
        int obstacles = Between(left, right).Count(column => Solid(r, column));
        int other = t > 0 ? left - 1 : right + 1, first = t > 0 ? left - 1 : left + 1;
        int corner = t > 0 ? right : left, inner = corner - t;
        if (obstacles == 1 && Solid(r, corner) && !Solid(r, inner)
            && Clear(r - s, r - s * SizeI, other, other) && Clear(r, r, first, first + SizeJ - 1))
            found.Add(new((i, j), (s > 0 ? r - SizeI + 1 : r, inner - t * (SizeJ / 2))));
        if (obstacles > 0) return Look.Stopped;

        if (r == EndI && EndJ >= left && EndJ <= right)
        {
            found.Add(new((i, j), (s > 0 ? r + 1 - SizeI : r, j)));
            return Look.FoundEnd;
        }

        int z = t > 0 ? right + 1 : left - 1, x = r - s * (SizeI - 1);
        if (Solid(x, z) && Clear(x + s, r + s, z, z) && Clear(r + s, r + s, left, right))
            found.Add(new((i, j), (s > 0 ? x + 1 : r - 1, j + t)));
        return Look.GoesOn;
    }
}
