using Thornveil.MapEditor;

namespace Thornveil.WorldGeneration;

/// <summary>A hand-made place, ready to be inserted. Packages have no space for signs' texts, so these come separately.</summary>
public sealed record Structure(string ResourcePath, MapDocument Document, params IReadOnlyList<StructureSignData> Signs)
{
    /// <summary>The foundation, and space to walk on it.</summary>
    const int YardRows = 7;

    public int Width => Document.Width;
    public int Height => Document.Height;

    /// <summary>From the bottom row upwards, each row from the left.</summary>
    public IEnumerable<(int I, int J, MapCell Cell)> Cells =>
        Enumerable.Range(0, Document.CellCount).Select(index => (index / Width, index % Width, Document.GetCellByIndex(index)));

    /// <summary>The structure has nothing in this cell or above it, and nobody walks there.</summary>
    public bool IsOverRoof(int i, int j)
    {
        if (i < YardRows) return false;
        while (i < Height && Document.GetCell(i, j).IsEmpty) i++;
        return i == Height;
    }
}

/// <summary>What a sign in a built-in structure says.</summary>
public sealed record StructureSignData(string Structure, int I, int J, string Text)
{
    /// <summary>The author of the built-in structures. The editor names none for the player's maps.</summary>
    public const string Author = "Thornveil";

    /// <summary>A map that the player has drawn may lie in the structure's file, even under its name.</summary>
    public bool BelongsTo(MapPackageManifest map) => map.displayName == Structure && map.author == Author;

    public static StructureSignData Parse(TableRow row) =>
        new(row["structure"].Text, row["i"].Int(), row["j"].Int(), row["text"].Text.Replace(@"\n", "\n"));
}

/// <summary>Where a structure went, and what is left to do for it once the world is complete.</summary>
/// <param name="entities">At their positions in the world.</param>
public sealed record WorldBuildingInsertionResult(
    string resourcePath, int originI, int originJ, int height, int width, List<PreparedMapEntity> entities)
{
    /// <summary>Platforms in and around the structure are joined to their neighbours; its own keep their slope.</summary>
    public void RefreshTileShapes(TileGrid grid)
    {
        foreach (var cell in grid.Box(originI - 1, originJ - 1, height + 2, width + 2).Where(cell => cell.Data.VariousShapes))
        {
            cell.Add<TileShapeInitingComponent>();
            cell.Add<ReRenderTileSignComponent>();
        }
        foreach (var cell in grid.Box(originI, originJ, height, width).Where(cell => cell.Type == TileTypeConst.Platform))
            cell.Add<TileShapeStateLockComponent>();
    }
}
