namespace Thornveil.Network;

/// <summary>A trace by which the worlds of a host and his guest can be compared in their logs.</summary>
static class NetWorldMapSyncDebug
{
    [System.Diagnostics.Conditional("VERBOSE")]
    public static void LogTileSampleFingerprint(string tag, string extra)
    {
        var grid = TileManager.Instance.Grid;
        int hash = 0;
        foreach (int row in Samples(grid.Height))
            foreach (int column in Samples(grid.Width))
                hash = unchecked(((hash * 31 + row) * 31 + column) * 31 + grid[row, column].Type);

        string size = $"{grid.Width}x{grid.Height}";
        Debug.Log($"[MapSyncDebug][{tag}] sampleWH=({size}) MainManagerWH=({size}) tileSampleHash={hash} {extra}");
    }

    static int[] Samples(int length) => [0, length - 1, length / 2, length / 4, 3 * length / 4];
}
