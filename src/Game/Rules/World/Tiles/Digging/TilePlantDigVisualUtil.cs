namespace Thornveil;

/// <summary>Shakes a plant for as long as somebody digs at it.</summary>
public static class TilePlantDigVisualUtil
{
    /// <summary>False when the tile has no view that can shake.</summary>
    public static bool ApplyDigStart(int i, int j) => Show(i, j, isDigging: true);

    public static void ApplyDigEnd(int i, int j) => Show(i, j, isDigging: false);

    static bool Show(int i, int j, bool isDigging) =>
        TileManager.Current is { } tiles && tiles.ViewOf(tiles.Grid[i, j])?.ShowDigging(isDigging) == true;
}
