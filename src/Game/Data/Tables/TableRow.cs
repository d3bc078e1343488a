namespace Thornveil;

/// <summary>
/// One row of a content table while it is being read: <c>row["hp"].Float()</c>. The same object serves the next row,
/// so keep values, or a <see cref="Copy"/>.
/// </summary>
public sealed class TableRow(string file)
{
    readonly List<(string Column, string Text)> cells = [];
    int expected;

    /// <summary>The first row is number 1.</summary>
    public int Number { get; private set; }

    public int Line { get; private set; }

    public IEnumerable<string> Columns => cells.Select(cell => cell.Column);

    /// <summary>A column that every row must have, though it may be empty.</summary>
    public TableCell this[string column] => new(this, column, Find(column) ?? throw Fault(column, "is missing"));

    /// <summary>A column that reads as empty where it is left out.</summary>
    public TableCell Optional(string column) => new(this, column, Find(column) ?? "");

    /// <summary>A column with two spellings; the second counts only where the first is left out.</summary>
    public TableCell Optional(string column, string otherName) => Optional(Find(column) is null ? otherName : column);

    public ContentException Fault(string column, string problem) =>
        new(file, Line, $"row {Number}, column \"{column}\": {problem}");

    public TableRow Copy()
    {
        var copy = new TableRow(file) { Number = Number, Line = Line };
        copy.cells.AddRange(cells);
        return copy;
    }

    internal void Begin(int line)
    {
        cells.Clear();
        Number++;
        Line = line;
        expected = 0;
    }

    /// <summary>If a column is written twice, the first counts.</summary>
    internal void Add(string column, string text)
    {
        // The XML reader hands out one string object for each name.
        foreach (var cell in cells)
            if (ReferenceEquals(cell.Column, column)) return;
        cells.Add((column, text));
    }

    /// <summary>Columns are mostly asked for in the order of the file, so the search goes on from the last hit.</summary>
    string? Find(string column)
    {
        for (int tried = 0; tried < cells.Count; tried++)
        {
            if (expected == cells.Count) expected = 0;
            var cell = cells[expected++];
            if (cell.Column == column) return cell.Text;
        }
        return null;
    }
}
