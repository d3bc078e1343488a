namespace CheckContent;

/// <summary>The ids of a table, for the rows of other tables to name.</summary>
sealed record Keys(string Table, HashSet<int> Ids)
{
    public static Keys Of(Inspection content, string table, string column = "id") =>
        new(table, [.. content.Read(table, row => row[column].Int())]);

    public static Keys OfTiles(Inspection content, string table = "TileData") => new(table, [.. content.Read(table, TileIdOf)]);

    public static int TileIdOf(TableRow row) => ConfigManager.GetTileIdByTypeAndState(row["type"].Short(), row["state"].Byte());

    public Keys Or(Keys other) => new($"{Table} or {other.Table}", [.. Ids, .. other.Ids]);

    /// <summary>An id of 0 or less names nothing, which is allowed.</summary>
    public void Resolve(Inspection content, TableCell cell, int id) =>
        content.Require(id <= 0 || Ids.Contains(id), cell, $"{id} is not in {Table}");

    public void Resolve(Inspection content, TableCell cell) => Resolve(content, cell, cell.IntOr(0));

    /// <summary>For rows that the game's code asks for.</summary>
    public void MustHold(Inspection content, string why, params IEnumerable<int> ids)
    {
        foreach (int id in ids) content.Require(Ids.Contains(id), Table, $"has no row {id}, {why}");
    }
}
