namespace Thornveil;

/// <summary>A spawn point may have been buried or undermined since it was set.</summary>
static class ResurrectionSpot
{
    const int FIX_WIDTH = 11, FIX_TOP_HEIGHT = 3, FIX_BOTTOM_HEIGHT = 20;

    /// <summary>The nearest place where a player can stand; the point itself when there is none nearby.</summary>
    public static Vector2 FixLocalPlayerResurrectionPos(Vector2 spawnPos)
    {
        var spot = TileManager.Instance.Grid.At(spawnPos);
        if (IsFirmAndFree(spot) && spot.Above.Lava == 0) return FeetIn(spot);

        return Outwards(2 * FIX_BOTTOM_HEIGHT - 1).Where(row => row <= FIX_TOP_HEIGHT)
            .SelectMany(row => Outwards(FIX_WIDTH).Select(column => spot.Offset(row, column)))
            .Where(cell => cell != spot && cell.Exists && IsFirmAndFree(cell))
            .Select(FeetIn)
            .FirstOrDefault(spawnPos);
    }

    static bool IsFirmAndFree(Cell cell) =>
        cell is { IsFullBlock: false, Lava: 0, Above.IsFullBlock: false }
        && cell.Below is { Exists: false } or { IsFullBlock: true } or { Data.IsPlatform: true };

    static Vector2 FeetIn(Cell cell) => new(cell.Center.X, cell.I);

    /// <summary>0, -1, 1, -2, 2 and so on.</summary>
    static IEnumerable<int> Outwards(int count) => Enumerable.Range(0, count).Select(n => n % 2 == 0 ? n / 2 : -(n + 1) / 2);
}
