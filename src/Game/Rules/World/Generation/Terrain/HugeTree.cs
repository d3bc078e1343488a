using static Thornveil.BiomeManager;
using static Thornveil.ConfigManager;

namespace Thornveil.WorldGeneration;

/// <summary>
/// One of the ten hollow giants of the jungle: two roots, a tapering trunk, branches with their leaves, and a crown.
/// Each stands in a clearing of its own whose floor is the ground at the trunk's left edge.
/// </summary>
sealed class HugeTree
{
    public const int PerJungle = JUNGLE_TREE_COUNT_MIN;
    public const int ClearingWidth = (JUNGLE_LEFT_MAX - JUNGLE_LEFT_MIN) / PerJungle;

    const int TrunkWidth = (int)(JUNGLE_TREE_WIDTH_COEFFICIENT_MIN * ClearingWidth);
    const int RootInset = 7;
    const int CrownRadius = ClearingWidth / 3, CrownDepth = 10;
    const int BranchSpacing = JUNGLE_TREE_BRANCH_CHUNK_HEIGHT;

    readonly WorldDraft world;
    readonly int bark;

    /// <param name="number">0 to 4 in the left jungle, 5 to 9 in the right one.</param>
    public HugeTree(WorldDraft world, int number)
    {
        this.world = world;
        Number = number;
        int jungle = number < PerJungle ? JUNGLE_LEFT_MIN : JUNGLE_RIGHT_MIN;
        CenterJ = jungle + number % PerJungle * ClearingWidth + ClearingWidth / 2;
        GroundI = world.G(StartJ);
        Height = JUNGLE_TREE_HEIGHT_MIN + (int)((JUNGLE_TREE_HEIGHT_MAX - JUNGLE_TREE_HEIGHT_MIN) * world.GroundR(CenterJ));
        bark = JUNGLE_TREE_THICKNESS_MIN
            + (int)((JUNGLE_TREE_THICKNESS_MAX - JUNGLE_TREE_THICKNESS_MIN) * world.R(world.G(CenterJ) + 1, CenterJ));
    }

    public int Number { get; }
    public int CenterJ { get; }
    public int GroundI { get; }
    public int Height { get; }
    public int StartJ => CenterJ - TrunkWidth / 2;
    public int EndJ => StartJ + TrunkWidth;
    public int TopI => GroundI + Height;

    /// <summary>Null where the tree leaves the ground as it is.</summary>
    public Fill? FillOf(int i, int j)
    {
        if (i < GroundI - JUNGLE_TREE_DEPTH) return null;
        if (i <= GroundI) return Roots(i, j);

        var fill = i <= TopI ? Trunk(i, j) : Fill.Sky;
        bool isCrown = fill.Tile == Blocks.Air && i >= TopI - CrownDepth
            && SquaredLength(i - TopI, j - CenterJ) < CrownRadius * CrownRadius;
        return isCrown ? fill with { Tile = Blocks.Canopy } : fill;
    }

    Fill? Roots(int i, int j)
    {
        int left = StartJ + RootInset, right = EndJ - RootInset;
        if (j < left) return OuterRoot(i, left, fromFork: left - j, beyondTrunk: StartJ - j);
        if (j > right) return OuterRoot(i, right, fromFork: j - right, beyondTrunk: j - EndJ);

        int thickness = 2 + (int)(2 * world.R(i, j < CenterJ ? CenterJ - 1 : CenterJ + 1));
        return Fill.Wood.SolidIf(Math.Min(j - left, right - j) < thickness);
    }

    /// <summary>A root spreads as it goes down, and a wedge of earth opens between it and the hollow middle.</summary>
    Fill? OuterRoot(int i, int fork, int fromFork, int beyondTrunk)
    {
        int depth = GroundI - i;
        if (fromFork <= 0.8f * depth + (int)(3 * world.R(i, fork)) - 1) return null;
        return beyondTrunk <= 0.6f * depth + (int)(2 * world.R(i, fork + 1)) ? Fill.Wood : null;
    }

    Fill Trunk(int i, int j)
    {
        int taper = (i - GroundI) / (Height / bark);
        int side = j < CenterJ ? -1 : 1, edge = side < 0 ? StartJ + taper : EndJ - taper;
        int outwards = (j - edge) * side;
        return outwards <= 0 ? Fill.Wood.SolidIf(-outwards < bark - taper) : Branch(i, j, side, outwards);
    }

    /// <summary>One branch a side every fifteen rows; they grow longer towards the top.</summary>
    Fill Branch(int i, int j, int side, int outwards)
    {
        int lowest = GroundI + JUNGLE_TREE_BRANCH_HEIGHT_MIN;
        if (i < lowest) return Fill.Sky;

        int storey = lowest + (i - lowest) / BranchSpacing * BranchSpacing;
        var (drawJ, lift) = side < 0 ? (StartJ, 3) : (EndJ, 0);
        int foot = storey + (int)(BranchSpacing / 2f * world.R(storey, drawJ)) + lift;
        float vigour = 0.5f * world.R(foot, CenterJ - 1) + 0.5f * 0.01f * (foot - lowest);
        int length = JUNGLE_TREE_BRANCH_LEN_MIN + (int)(vigour * (JUNGLE_TREE_BRANCH_LEN_MAX - JUNGLE_TREE_BRANCH_LEN_MIN));
        if (foot + length > TopI) return Fill.Sky;

        int knees = (int)(JUNGLE_TREE_BRANCH_NODE_COUNT_MAX * length * 0.1f);
        int run = length / knees + (world.R(foot, j) > 0.5f ? 2 : 1), row = foot + outwards / run;
        if (outwards <= length && (i == row || (i == row - 1 && outwards % run == 0))) return new(Blocks.LivingWood);
        return SquaredLength(i - row, outwards - length / 2) <= length * length ? new(Blocks.Canopy) : Fill.Sky;
    }

    static int SquaredLength(int rows, int columns) => rows * rows + columns * columns;
}
