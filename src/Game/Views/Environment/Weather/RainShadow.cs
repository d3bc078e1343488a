namespace ThornveilWeather;

/// <summary>Where it stays dry around the camera: in each column, all below the first block or pool under the sky.</summary>
public sealed class RainShadow
{
    /// <summary>Rows above the view in which a roof still counts.</summary>
    const int TopCapExtend = 5;

    /// <summary>A cell with less liquid than this lets the rain through to its floor.</summary>
    const int Pool = 128;

    int firstColumn;

    /// <summary>For each column the highest dry row.</summary>
    readonly List<int> roofs = [];

    public void Measure(TileGrid grid, Rect area)
    {
        int top = Math.Min((int)MathF.Ceiling(area.Top) + TopCapExtend, grid.Height - 1);
        int bottom = Round.Down(area.Bottom);
        firstColumn = Round.Down(area.Left);
        roofs.Clear();
        for (int column = firstColumn; column <= area.Right; column++) roofs.Add(RoofBelow(grid[top, column], bottom));
    }

    public bool Covers(int column, int row) => (uint)(column - firstColumn) < roofs.Count && row <= roofs[column - firstColumn];

    static int RoofBelow(Cell cell, int bottom)
    {
        // A closed wall up there belongs to a building or a mountain whose roof is further off.
        if (!WeatherRainLayerUtil.IsSeeThroughWall(cell.WallType)) return cell.I;
        while (cell.I >= bottom && !cell.IsFullBlock && cell.Water + cell.Lava < Pool) cell = cell.Below;
        return cell.I;
    }
}

public static class WeatherRainLayerUtil
{
    public static bool IsSeeThroughWall(short wall) =>
        wall is WallTypeConst.Empty or WallTypeConst.Mirror
        || (ConfigManager.Instance.WallDataMap.TryGetValue(wall, out var data) && data.Transparent);
}
