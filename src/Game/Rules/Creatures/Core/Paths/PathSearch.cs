using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static ThornveilCreatureComponent.CreatureMovingPathData;

namespace ThornveilCreatureSystem;

/// <summary>
/// A best-first search whose nodes are only the cells where something happens: a take-off, a landing, a corner. What those
/// are, and what they cost, is for the kind of search to say. One instance serves any number of searches, one at a time.
/// </summary>
/// <remarks>
/// The inner loops are fully optimised from the start. The runtime's first quick code is several times slower, and it would be
/// in use in the very first seconds of a chase.
/// </remarks>
public abstract class PathSearch(ObstacleMap map, int maxExpansions)
{
    /// <summary>How many cells one scan looks ahead.</summary>
    protected const int ScanLength = 30;

    /// <summary>What the lists have space for from the start, so that a long search need not wait for memory.</summary>
    protected const int NodeCapacity = 4096, LegCapacity = 1024;

    const int MaxColumnsFromStart = 70;

    readonly List<Node> open = new(NodeCapacity), closed = new(NodeCapacity);
    readonly HashSet<int> known = new(NodeCapacity);

    public ObstacleMap Map { get; } = map;

    protected Spot Start { get; private set; }
    protected Spot End { get; private set; }

    /// <summary>What the scans of the node in hand have found.</summary>
    protected List<Leg> Legs { get; } = new(LegCapacity);

    /// <summary>Whether the search is over as soon as the end is a take-off.</summary>
    protected abstract bool EndsAtTakeOff { get; }

    /// <summary>
    /// Fills the path with the points after the start, up to the end or as near to it as the search came. It is never left
    /// empty: where no step can be made, it holds the start.
    /// </summary>
    /// <returns>Whether it came to the end.</returns>
    protected bool Search(Spot start, Spot end, List<CreatureMovingPathData> path)
    {
        Start = start;
        End = end;
        open.Clear();
        closed.Clear();
        known.Clear();
        known.Add(KeyOf(start));
        open.Add(new(start, Parent: null, G: 0, Distance(start, end), Way.Move));
        bool isFound = Explore();
        Trace(isFound ? closed.Count - 1 : NearestToEnd(), path);
        return isFound;
    }

    protected abstract bool Reaches(Spot node);
    protected abstract void Scan(in Node node);
    protected abstract int Distance(Spot from, Spot to);
    protected abstract int CostSoFar(Spot cell, in Node parent);

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    bool Explore()
    {
        for (int expansions = 0; expansions < maxExpansions && open.Count > 0; expansions++)
        {
            var best = TakeBest();
            closed.Add(best);
            if (Reaches(best.Cell)) return true;
            if (Math.Abs(best.Cell.J - Start.J) > MaxColumnsFromStart) return false;

            Legs.Clear();
            Scan(best);
            foreach (var leg in Legs)
            {
                if (!known.Add(KeyOf(leg.Landing))) continue;
                var takeOff = best;
                if (leg.TakeOff != best.Cell)
                {
                    takeOff = Child(best, leg.TakeOff, Way.Move);
                    closed.Add(takeOff);
                    known.Add(KeyOf(takeOff.Cell));
                    if (EndsAtTakeOff && Reaches(takeOff.Cell)) return true;
                }

                open.Add(Child(takeOff, leg.Landing, leg.Way) with { NamesTakeOff = leg.NamesTakeOff });
            }
        }

        return false;
    }

    /// <summary>Of equals the oldest.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    Node TakeBest()
    {
        var nodes = CollectionsMarshal.AsSpan(open);
        int best = 0;
        for (int index = 1; index < nodes.Length; index++)
            if (nodes[index].F < nodes[best].F) best = index;
        var node = open[best];
        open.RemoveAt(best);
        return node;
    }

    Node Child(in Node parent, Spot cell, Way way) => new(cell, parent.Cell, CostSoFar(cell, parent), Distance(cell, End), way);

    int NearestToEnd()
    {
        int nearest = 0;
        long least = long.MaxValue;
        for (int index = 0; index < closed.Count; index++)
        {
            long rows = closed[index].Cell.I - End.I, columns = closed[index].Cell.J - End.J;
            if (rows * rows + columns * columns >= least) continue;
            least = rows * rows + columns * columns;
            nearest = index;
        }

        return nearest;
    }

    /// <summary>A cell can be closed twice; a node's parent is then the later one before it.</summary>
    void Trace(int last, List<CreatureMovingPathData> path)
    {
        path.Clear();
        Spot? wanted = closed[last].Cell;
        bool isNamed = false;
        for (int index = last; index >= 0; index--)
        {
            var node = closed[index];
            if (node.Cell != wanted) continue;
            if (isNamed && (node.Way != Way.Move || node.Parent is null)) path.Add(new(new(node.Cell.I, node.Cell.J), Way.Move));
            isNamed = node.NamesTakeOff;
            path.Add(new(new(node.Cell.I, node.Cell.J), node.Way));
            wanted = node.Parent;
        }

        if (path.Count > 1) path.RemoveAt(path.Count - 1);
        path.Reverse();
    }

    protected static int KeyOf(Spot cell) => cell.I << 16 | (ushort)cell.J;

    /// <summary>From the scanned node straight to the take-off, and from there in some way to the landing.</summary>
    /// <param name="NamesTakeOff">The path has a point for the take-off in any case, even where it is the start.</param>
    protected readonly record struct Leg(Spot TakeOff, Spot Landing, Way Way = Way.Move, bool NamesTakeOff = false);

    protected readonly record struct Node(Spot Cell, Spot? Parent, int G, int H, Way Way)
    {
        public bool NamesTakeOff { get; init; }

        public int F => G + H;

        /// <summary>The signs of the step that led here; both 0 at the start.</summary>
        public Spot Heading => Parent is { } parent ? new(Math.Sign(Cell.I - parent.I), Math.Sign(Cell.J - parent.J)) : default;
    }
}
