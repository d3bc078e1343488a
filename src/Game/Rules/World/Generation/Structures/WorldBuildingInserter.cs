using Thornveil.MapEditor;

namespace Thornveil.WorldGeneration;

/// <summary>
/// Writes structures into a world that is being generated, and keeps them apart. A site that is refused is left
/// untouched.
/// </summary>
public sealed partial class WorldBuildingInserter(WorldDraft world)
{
    const int SpawnExclusion = 64;

    readonly record struct OccupiedRect(int MinI, int MinJ, int MaxIExclusive, int MaxJExclusive);

    readonly List<OccupiedRect> occupiedRects = [];

    /// <summary>In the order in which they were placed.</summary>
    public List<WorldBuildingInsertionResult> Results { get; } = [];

    public void RegisterSpawnExclusion(int spawnJ) =>
        RegisterOccupied(0, spawnJ - SpawnExclusion, world.Height, 2 * SpawnExclusion + 1);

    public void RegisterOccupied(int originI, int originJ, int height, int width) =>
        occupiedRects.Add(new(originI, originJ, originI + height, originJ + width));

    /// <summary>Touching counts: one cell must stay free between two structures.</summary>
    public bool OverlapsOccupied(int originI, int originJ, int height, int width) => occupiedRects.Exists(other =>
        originI <= other.MaxIExclusive && originI + height >= other.MinI
        && originJ <= other.MaxJExclusive && originJ + width >= other.MinJ);

    /// <summary>Liquid inside the footprint, or beside one of its fires.</summary>
    public bool PlacementConflictsWithLiquid(Structure structure, int originI, int originJ)
    {
        return world.Grid.Box(originI, originJ, structure.Height, structure.Width).Any(IsWet)
            || structure.Cells.Where(place => IsFireSourceTile(place.Cell))
                .Select(fire => world.Grid[originI + fire.I, originJ + fire.J])
                .Any(fire => IsWet(fire.Above) || IsWet(fire.Below) || IsWet(fire.Left) || IsWet(fire.Right));

        bool IsWet(Cell cell) => world.HasLiquid(cell.I, cell.J);
    }

    public bool TryInsertAbsolute(Structure structure, int originI, int originJ, out string error)
    {
        var height = structure.Height;
        var width = structure.Width;
        if (!Fits(structure, originI, originJ)) return Refuse("建筑范围超出世界边界", out error);
        if (OverlapsOccupied(originI, originJ, height, width)) return Refuse("建筑与已有建筑重叠", out error);
        if (PlacementConflictsWithLiquid(structure, originI, originJ)) return Refuse("目标位置有水或岩浆，不能放置建筑或篝火", out error);
        if (!MapDocumentRuntimeHydrator.TryPrepare(structure.Document, out var prepared, out error))
            return Refuse($"建筑运行时数据预校验失败: {error}", out error);

        var origin = world.Grid[originI, originJ];
        foreach (var (i, j, cell) in structure.Cells) Write(origin.Offset(i, j), cell, isOverRoof: structure.IsOverRoof(i, j));
        ApplyMultiTileShapes(structure, origin);
        CrossTileLinks.Repair(world.Grid, originI - 1, originJ - 1, height + 2, width + 2);
        ClearWhatLostItsHold(origin, height, width);
        RegisterOccupied(originI, originJ, height, width);

        if (!MapDocumentRuntimeHydrator.TryApplyExtras(prepared, structure.Document, origin, out error))
            return Refuse($"建筑交互数据还原失败: {error}", out error);
        foreach (var sign in structure.Signs.Where(sign => origin.Offset(sign.I, sign.J).Type == TileTypeConst.Sign))
            world.SetExtra(originI + sign.I, originJ + sign.J, new TileSignExtraData { message = sign.Text }.InCode());

        Results.Add(new(structure.ResourcePath, originI, originJ, height, width,
            prepared.entities.ConvertAll(entity => entity with { x = entity.x + originJ, y = entity.y + originI })));
        Debug.Log($"[WorldBuilding] 已嵌入 {structure.ResourcePath} @ ({originI},{originJ})");
        return true;
    }

    static bool Refuse(string why, out string error)
    {
        error = why;
        return false;
    }

    bool Fits(Structure structure, int originI, int originJ) =>
        world.Contains(originI, originJ) && world.Contains(originI + structure.Height - 1, originJ + structure.Width - 1);

    static bool IsFireSourceTile(MapCell cell) =>
        cell is { tileType: TileTypeConst.Light }
            or { tileType: TileTypeConst.LargeDecoration, tileState: TileStateConst.Fireplace };

    void Write(Cell target, MapCell cell, bool isOverRoof)
    {
        // A giant tree is not sawn off: its trunk goes on behind the structure, and its bark comes down to the roof.
        bool isTrunk = target.WallType == WallTypeConst.LivingWood;
        if (isTrunk && isOverRoof && target.Type == TileTypeConst.LivingWood) return;

        world.Remove(target.I, target.J);
        target.Write(cell.tileType, cell.tileState);

        // Below the ground a missing wall would show the sky.
        bool isUnderground = target.I < world.G(target.J);
        if (cell.wallType != WallTypeConst.Empty || !(isUnderground || isTrunk)) target.WriteWall(cell.wallType, cell.wallState);
        else if (!target.HasWall) target.WriteWall(WallTypeConst.NatureStone);

        if (IsFireSourceTile(cell)) return;
        if (cell.waterVolume > 0) world.SetLiquid(target.I, target.J, GeneratedLiquid.Water);
        else if (cell.lavaVolume > 0) world.SetLiquid(target.I, target.J, GeneratedLiquid.Lava);
    }

    void ApplyMultiTileShapes(Structure structure, Cell origin)
    {
        foreach (var piece in structure.Document.MultiTiles.Values)
        {
            structure.Document.GetCoordinates(piece.rootCellIndex, out int i, out int j);
            world.SetShape(origin.I + i, origin.J + j, piece.ShapeWithFacing);
        }
    }
}
