namespace Thornveil.MapEditor;

/// <summary>A row and a column, inside a map or not.</summary>
public readonly record struct MapPoint(int I, int J)
{
    /// <summary>Without gaps, both ends included.</summary>
    public IEnumerable<MapPoint> LineTo(MapPoint end)
    {
        int columns = Math.Abs(end.J - J), rows = Math.Abs(end.I - I), error = columns - rows;
        for (var point = this; point != end;)
        {
            yield return point;
            int doubled = 2 * error;
            if (doubled >= -rows)
            {
                error -= rows;
                point = point with { J = point.J + Math.Sign(end.J - J) };
            }
            if (doubled <= columns)
            {
                error += columns;
                point = point with { I = point.I + Math.Sign(end.I - I) };
            }
        }
        yield return end;
    }
}

/// <summary>A box of cells; both corners belong to it.</summary>
public readonly record struct MapBox(MapPoint Min, MapPoint Max)
{
    public static MapBox Between(MapPoint a, MapPoint b) =>
        new(new(Math.Min(a.I, b.I), Math.Min(a.J, b.J)), new(Math.Max(a.I, b.I), Math.Max(a.J, b.J)));

    public Rect Area => new(Min.J, Min.I, Max.J - Min.J + 1, Max.I - Min.I + 1);

    public bool Contains(MapPoint point) => point.I >= Min.I && point.I <= Max.I && point.J >= Min.J && point.J <= Max.J;

    public MapBox Offset(int rows, int columns) => new(new(Min.I + rows, Min.J + columns), new(Max.I + rows, Max.J + columns));

    public MapBox Grow(int cells) => new(new(Min.I - cells, Min.J - cells), new(Max.I + cells, Max.J + cells));

    /// <summary>Row by row from the bottom.</summary>
    public IEnumerable<MapPoint> Points()
    {
        for (int i = Min.I; i <= Max.I; i++)
            for (int j = Min.J; j <= Max.J; j++)
                yield return new(i, j);
    }
}

public static class MapDocumentLookups
{
    extension(MapEntitySnapshot entity)
    {
        public MapPoint Point => new(entity.Cell.I, entity.Cell.J);
    }

    public static bool Contains(this MapDocument document, MapPoint point) => document.Contains(point.I, point.J);

    /// <summary>The point itself, or the cell at the edge that is closest to it.</summary>
    public static MapPoint Nearest(this MapDocument document, MapPoint point) =>
        new(Math.Clamp(point.I, 0, document.Height - 1), Math.Clamp(point.J, 0, document.Width - 1));

    public static MapCell GetCell(this MapDocument document, MapPoint point) => document.GetCell(point.I, point.J);

    public static int GetIndex(this MapDocument document, MapPoint point) => document.GetIndex(point.I, point.J);

    public static MapPoint PointOf(this MapDocument document, int index) => new(index / document.Width, index % document.Width);

    public static MapEntitySnapshot? EntityAt(this MapDocument document, MapPoint point) =>
        document.Entities.FindLast(entity => entity.Cell == (point.I, point.J));

    public static MapMarker? MarkerAt(this MapDocument document, MapPoint point) =>
        document.Markers.FindLast(marker => marker.i == point.I && marker.j == point.J);

    public static MultiTileSnapshot? FurnitureAt(this MapDocument document, MapPoint point)
    {
        int index = document.GetIndex(point);
        return document.MultiTiles.Values.FirstOrDefault(piece => piece.occupiedCellIndices.Contains(index));
    }
}
