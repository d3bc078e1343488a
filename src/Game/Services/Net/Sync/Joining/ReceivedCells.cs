namespace Thornveil.Network;

/// <summary>
/// Writes a copy of the world into the grid. A blank grid gets bare numbers and comes to life at the end, as after loading.
/// In a living one, which a returning guest has, only the cells that differ are changed, the ordinary way.
/// </summary>
sealed class ReceivedCells
{
    readonly TileManager tiles;
    readonly TileGrid grid;
    readonly bool isBlank;

    /// <summary>Of a blank grid the cells that need more than their numbers; of a living one those that were changed.</summary>
    readonly List<(Cell Cell, byte Shape)> unfinished = [];

    public ReceivedCells(TileManager tiles, bool isBlank)
    {
        this.tiles = tiles;
        this.isBlank = isBlank;
        grid = tiles.Grid;

        // What flows here would mix with the host's liquids as they arrive.
        var flowing = grid.Entities.Query().Any<LiquidActiveComponent, LiquidWaterAddBufferData, LiquidLavaAddBufferData>();
        foreach (var entity in flowing.Snapshot())
        {
            grid.Entities.Remove<LiquidActiveComponent>(entity);
            grid.Entities.Remove<LiquidWaterAddBufferData>(entity);
            grid.Entities.Remove<LiquidLavaAddBufferData>(entity);
        }
    }

    /// <summary>They wait for the end, when large tiles know their roots.</summary>
    public Dictionary<Cell, byte[]> Records { get; } = [];

    /// <summary>The section is dry afterwards; its liquids follow.</summary>
    public void Write(Section section, IReadOnlyList<CellRun> runs)
    {
        int width = section.WidthIn(grid);
        int written = 0;
        foreach (var (count, content) in runs)
            for (int left = count; left > 0;)
            {
                int inRow = Math.Min(left, width - written % width);
                var first = grid[section.FirstI + written / width, section.FirstJ + written % width];
                for (int n = 0; n < inRow; n++) Dry(first.Offset(0, n));
                if (isBlank) Fill(first, inRow, content);
                else for (int n = 0; n < inRow; n++) Mend(first.Offset(0, n), content);
                written += inRow;
                left -= inRow;
            }
    }

    public void Finish()
    {
        // From the lower left, which is how equal tiles side by side are told apart.
        foreach (var (cell, _) in unfinished.Where(entry => entry.Cell.Data.IsCrossTile).OrderBy(entry => entry.Cell.Index))
            tiles.RepairCrossTileLinksInRegion(cell.I, cell.J, 1, 1);
        if (isBlank) BringToLife();

        foreach (var entity in grid.Entities.Query().All<TileExtraDataComponent>().Snapshot())
            if (!Records.ContainsKey(grid[entity])) grid[entity].Remove<TileExtraDataComponent>();
        foreach (var (cell, bytes) in Records)
        {
            if (!isBlank) CellSync.SetRecord(cell, bytes);
            else if (!cell.IsEmpty) cell.Root.Add(new TileExtraDataComponent(bytes));
        }
    }

    static void Dry(Cell cell)
    {
        if (cell.Water > 0 || cell.Lava > 0) cell.WriteLiquids(0, 0);
    }

    void Fill(Cell first, int count, WorldInitTileCell content)
    {
        grid.Types.AsSpan(first.Index, count).Fill(new(content.TileType));
        grid.States.AsSpan(first.Index, count).Fill(new(content.TileState));
        grid.WallTypes.AsSpan(first.Index, count).Fill(new(content.WallType));
        grid.WallStates.AsSpan(first.Index, count).Fill(new(content.WallState));

        // An earlier copy that was torn may have marked them for other tiles.
        var tile = first.Data;
        for (int n = 0; n < count; n++)
        {
            first.Offset(0, n).Mark<HaveEcsObject>(tile.HaveEcsObject);
            if (!Cell.IsPlain(tile)) unfinished.Add((first.Offset(0, n), content.TileShape));
        }
    }

    void Mend(Cell cell, WorldInitTileCell content)
    {
        if (cell.Effective != (content.TileType, content.TileState))
        {
            tiles.SetTile(cell.I, cell.J, content.TileType, content.TileState);
            unfinished.Add((cell, content.TileShape));
        }
        if ((cell.WallType, cell.WallState) != (content.WallType, content.WallState))
            cell.RequestWallChange(content.WallType, content.WallState);
        if (cell.Shape != content.TileShape) cell.Add(new TileShapeChangeComponent(content.TileShape));
    }

    void BringToLife()
    {
        grid.Entities.AddToAll<TileInitedComponent>(grid.Range);
        foreach (var (cell, shape) in unfinished) cell.Initialize(shape);

        // What is in view was drawn while it was empty.
        foreach (var shown in grid.Entities.Query().All<RenderTileSignComponent>().Snapshot())
            grid[shown].Add<ReRenderTileSignComponent>();
        foreach (var shown in grid.Entities.Query().All<RenderWallSignComponent>().Snapshot())
            grid[shown].Add<ReRenderWallSignComponent>();
    }
}
