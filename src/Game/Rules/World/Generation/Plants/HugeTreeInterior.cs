using static Thornveil.TileStateConst;

namespace Thornveil.WorldGeneration;

/// <summary>
/// The way up inside a giant tree: ledges from the left and the right in turn, with vines to climb. Higher up the
/// ledges reach further, and somebody has lived on them.
/// </summary>
sealed partial class HugeTreeInterior(WorldDraft world, HugeTree tree)
{
    const int BareTop = 8, RuneStoneTop = 20;
    const int WallSearch = 38;
    const float FlowerShelfChance = 0.05f;

    XorShift32 random = new(SeedOf(world, tree));

    public void Build()
    {
        int rowsToLedge = random.NextInt(2, 11);
        bool fromRight = Heads();
        bool wantsRuneStone = tree.Number % 2 == 0;

        for (int i = tree.GroundI + 1; i < Math.Min(tree.TopI, world.Height - 2); i++)
        {
            if (InnerColumns(i) is not (var left, var right)) continue;
            int height = i - tree.GroundI;
            bool isUpperHalf = height > tree.Height / 2;

            rowsToLedge--;
            if (rowsToLedge > 0 || i >= tree.TopI - BareTop)
            {
                if (isUpperHalf && random.NextFloat() < FlowerShelfChance) BuildFlowerShelf(i, Heads() ? left : right);
                continue;
            }

            rowsToLedge = height < tree.Height / 2 ? random.NextInt(4, 11) : random.NextInt(5, 8);
            if (right - left >= 2)
            {
                var (first, last) = BuildLedge(i, left, right, fromRight);
                if (wantsRuneStone && i > tree.TopI - RuneStoneTop && TryRaiseRuneStone(i, first, last)) wantsRuneStone = false;
                else if (isUpperHalf) Furnish(i, first, last);
            }
            fromRight = !fromRight;
        }
    }

    static uint SeedOf(WorldDraft world, HugeTree tree) => Math.Max(1,
        BitConverter.SingleToUInt32Bits(world.R(tree.GroundI, tree.CenterJ)) ^ ((uint)tree.CenterJ * 747796405 - 1403630843));

    bool Heads() => random.NextFloat() < 0.5f;

    /// <summary>The first and last column between the bark; null where the trunk is open or closed.</summary>
    (int Left, int Right)? InnerColumns(int i)
    {
        if (FindBark(i, tree.CenterJ - 1, -1) is not { } left) return null;
        if (FindBark(i, tree.CenterJ, 1) is not { } right) return null;
        return right - left >= 2 ? (left + 1, right - 1) : null;
    }

    int? FindBark(int i, int from, int step)
    {
        for (int j = from; Math.Abs(j - tree.CenterJ) <= WallSearch; j += step)
            if (world.TypeAt(i, j) == TileTypeConst.LivingWood) return j;
        return null;
    }

    /// <summary>Solid wood from the bark inwards, then platforms. Returns the columns that can be furnished.</summary>
    (int First, int Last) BuildLedge(int i, int left, int right, bool fromRight)
    {
        int span = right - left;
        int solid = Math.Max(1, (int)((0.2f + 0.3f * random.NextFloat()) * span));
        float shareOfHeight = (float)(i - tree.GroundI) / tree.Height;
        int platforms = (int)((shareOfHeight - 0.25f) * (0.8f + 0.7f * random.NextFloat()) * span);
        var (bark, step) = fromRight ? (right, -1) : (left, 1);

        int length = 0;
        for (; length < solid; length++)
        {
            int j = bark + length * step;
            if (world.IsOpen(i, j) || world.TypeAt(i, j) == TileTypeConst.Platform) world.Set(i, j, Fill.Wood);
            Vines.Hang(world, i - 1, j, length: random.NextInt(8));
        }
        while (length < Math.Min(solid + platforms, span) && TryLayPlatform(i, bark + length * step)) length++;

        return fromRight ? (right - length + 1, right - 1) : (left + 1, left + length - 1);
    }

    void BuildFlowerShelf(int i, int j)
    {
        TryLayPlatform(i, j);
        Stand(i, j, FlowerPot);
    }

    bool TryLayPlatform(int i, int j)
    {
        if (!world.TryPlace(i, j, Blocks.Platform(LIVING_WOODEN_PLATFORM_CENTER))) return false;
        world.SetShape(i, j, PlatformPieces.Between);
        return true;
    }
}
