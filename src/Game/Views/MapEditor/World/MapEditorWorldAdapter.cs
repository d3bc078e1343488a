using System.Runtime.CompilerServices;

namespace Thornveil.MapEditor;

/// <summary>Brings the editor's grid in line with a document, and has whatever changed in view drawn anew.</summary>
public sealed class MapEditorWorldAdapter(MapEditorWorldHost host, MapDocument document)
{
    readonly TileGrid grid = host.TileManager.Grid;
    readonly MapObjectPictures objects = new(host.GameObjectRoot);

    /// <summary>Cells of large tiles that were written and are not tied to each other yet.</summary>
    readonly List<Cell> untied = [];

    // The cells that were given a facing or extra data, and must lose it when the document no longer has it.
    int[] faced = [], filled = [];

    int redrawn;

    /// <summary>The other way round: a document takes over the cells of a grid that is at least as large.</summary>
    public static void CaptureDocument(TileGrid source, MapDocument target)
    {
        foreach (var cell in source.Box(0, 0, target.Height, target.Width)) target.SetCell(cell.I, cell.J, new()
        {
            tileType = cell.Type,
            tileState = cell.State,
            wallType = cell.WallType,
            wallState = cell.WallState,
            waterVolume = cell.Water,
            lavaVolume = cell.Lava,
        });
    }

    /// <summary>Returns how many cells must be drawn anew.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public int ApplyChunk(int chunkIndex)
    {
        redrawn = 0;
        var (firstI, firstJ, rows, columns) = document.GetChunkBounds(chunkIndex);
        for (int i = firstI; i < firstI + rows; i++)
            for (int j = firstJ; j < firstJ + columns; j++)
                ApplyCell(grid[i, j], document.GetCell(i, j));

        for (int i = firstI - 1; i <= firstI + rows; i++)
            for (int j = firstJ - 1; j <= firstJ + columns; j++)
                JoinPlatform(grid[i, j]);
        return redrawn;
    }

    /// <summary>All that belongs to no chunk. The cells must have been applied.</summary>
    public void ApplyObjects()
    {
        ApplyMultiTiles();
        ApplyExtras();
        objects.Show(document);
    }

    void ApplyCell(Cell cell, MapCell wanted)
    {
        if (cell.Type != wanted.tileType || cell.State != wanted.tileState) ApplyTile(cell, wanted);
        if (cell.WallType != wanted.wallType || cell.WallState != wanted.wallState)
        {
            cell.WriteWall(wanted.wallType, wanted.wallState);
            Redraw(cell);
        }

        // A map may keep liquid under a block, but no world shows it.
        if (cell.IsFullBlock) wanted = default;
        if (cell.Water != wanted.waterVolume || cell.Lava != wanted.lavaVolume)
            cell.WriteLiquids(wanted.waterVolume, wanted.lavaVolume);
    }

    void ApplyTile(Cell cell, MapCell wanted)
    {
        if (!cell.IsEmpty)
        {
            cell.Remove<TilePartComponent>();
            cell.Remove<TileRootComponent>();
            cell.Remove<TileShapeComponent>();
        }

        cell.Write(wanted.tileType, wanted.tileState);
        var tile = cell.Data;
        if (tile.HaveEcsObject) cell.Add<HaveEcsObject>();
        if (tile.HaveGameObject) cell.Add<HaveGameObject>();
        if (tile.IsCrossTile) untied.Add(cell);
        Redraw(cell);
    }

    /// <summary>It keeps the slope it was given, as it will in a world, and only chooses the piece that fits.</summary>
    void JoinPlatform(Cell cell)
    {
        if (TileFacingRules.UsesPlatformCycle(cell.Type, cell.State)) Reshape(cell, PlatformPieces.ChoosePiece(cell, cell.State));
    }

    void ApplyMultiTiles()
    {
        foreach (var cell in faced.Where(index => !document.MultiTiles.ContainsKey(index)).Select(index => grid[index]))
            if (TileFacingRules.KeepsFacingShape(cell.Type, cell.State)) Reshape(cell, 0);
        faced = [.. document.MultiTiles.Keys];

        foreach (var piece in document.MultiTiles.Values)
        {
            var root = grid[piece.rootCellIndex];
            var footprint = new Footprint(root, root.Data);
            if (footprint.IsLarge && !CrossTileLinks.IsWhole(root) && footprint.Cells.All(cell => cell.Exists)) footprint.Link();
            Reshape(root, piece.ShapeWithFacing);
        }

        // A package from elsewhere may hold large tiles without a record of them.
        foreach (var cell in untied.Where(cell => !cell.Has<TileRootComponent>() && !cell.Has<TilePartComponent>()))
            CrossTileLinks.Repair(grid, cell.I, cell.J, 1, 1);
        untied.ForEach(Redraw);
        untied.Clear();
    }

    void ApplyExtras()
    {
        foreach (var cell in filled.Where(index => !document.Extras.ContainsKey(index)).Select(index => grid[index]))
        {
            cell.Remove<TileExtraDataComponent>();
            Redraw(cell);
        }
        filled = [.. document.Extras.Keys];

        foreach (var (index, extra) in document.Extras)
        {
            if (grid[index].OwnExtraData == extra.payload) continue;
            grid[index].Add(new TileExtraDataComponent(extra.payload));
            Redraw(grid[index]);
        }
    }

    void Reshape(Cell cell, byte shape)
    {
        if (cell.Shape == shape) return;
        cell.Add(new TileShapeComponent(shape));
        Redraw(cell);
    }

    /// <summary>A cell far from the view has no picture and borders none, so a large fill costs only its writing.</summary>
    void Redraw(Cell cell)
    {
        bool isNear = host.Window.Grow(1, 1).Contains(cell);
        if (!isNear && !cell.Has<RenderTileSignComponent>() && !cell.Has<AddRenderTileSignComponent>()) return;
        cell.Add<ReRenderTileSignComponent>();
        cell.Add<ReRenderWallSignComponent>();
        redrawn++;
    }
}
