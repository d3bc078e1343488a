using Thornveil.MapEditor;
using static ThornveilFortressGuardianSystem.FortressRuin;

namespace ThornveilFortressGuardianSystem;

/// <summary>
/// For worlds from before the ruin, or from before its own walls and platforms: builds it around the guardian, or brings it in
/// line. A world gets this once; its next save says so.
/// </summary>
public static class FortressRuinEnvironmentMigration
{
    const int MinimumCompleteSignatureTiles = 100;

    public static void Apply(MapDocument template, Vector2 home)
    {
        // Where the floor was missing, an older game let it begin to fall before it found its home.
        var origin = TileManager.Instance.Grid[Round.HalfToEven(home.Y) - BossLocalI, Round.Down(home.X) - BossLocalJ];
        if (!origin.Exists || !origin.Offset(template.Height - 1, template.Width - 1).Exists) return;

        var footprint = origin.Grid.Box(origin.I, origin.J, template.Height, template.Width)
            .Select(cell => (Cell: cell, Plan: template.GetCell(cell.I - origin.I, cell.J - origin.J)))
            .ToList();
        bool isThere = footprint.Count(place => IsFortressSignatureTile(place.Cell)) >= MinimumCompleteSignatureTiles;
        if (isThere) Calibrate(footprint);
        else if (!footprint.Exists(place => place.Cell.Root.Has<TileMadeByPlayerComponent>()))
            RestoreSkippedStructure(template, origin, footprint);
    }

    static void Calibrate(List<(Cell Cell, MapCell Plan)> footprint)
    {
        int walls = 0, platforms = 0;
        foreach (var (cell, plan) in footprint)
        {
            if (IsFortressWall(plan.wallType) && IsLegacyFortressWall(cell.WallType))
            {
                if (cell.WallType != plan.wallType) walls++;
                cell.WriteWall(plan.wallType, plan.wallState);
                cell.Add<ReRenderWallSignComponent>();
            }
            if (IsFortressPlatform(plan.tileType, plan.tileState) && IsLegacyPlatform(cell))
            {
                if (cell.State != plan.tileState) platforms++;
                cell.Write(plan.tileType, plan.tileState);
                cell.Add<TileShapeStateLockComponent>();
                cell.Add<TileShapeInitingComponent>();
                cell.Add<ReRenderTileSignComponent>();
            }
        }
        if (walls + platforms > 0) Debug.Log($"[FortressRuin] PC 环境资源已校准：墙 {walls}，平台 {platforms}。");
    }

    static void RestoreSkippedStructure(MapDocument template, Cell origin, List<(Cell Cell, MapCell Plan)> footprint)
    {
        var world = TileManager.Instance;
        int tiles = 0, walls = 0;
        foreach (var (cell, plan) in footprint)
        {
            if ((cell.WallType, cell.WallState) != (plan.wallType, plan.wallState)) walls++;
            if ((cell.Type, cell.State) != (plan.tileType, plan.tileState))
            {
                tiles++;

                // What the old tile held would be nonsense to the new one.
                cell.Remove<TileExtraDataComponent>();
                cell.Remove<TileExtraDataChangeComponent>();
            }
            cell.Remove<TileRootComponent>();
            cell.Remove<TilePartComponent>();
            world.SetTile(cell.I, cell.J, plan.tileType, plan.tileState);
            world.SetWallTypeAndState(cell.I, cell.J, plan.wallType, plan.wallState);
            if (IsFortressPlatform(plan.tileType, plan.tileState)) cell.Add<TileShapeStateLockComponent>();
        }

        foreach (var piece in template.MultiTiles.Values)
        {
            template.GetCoordinates(piece.rootCellIndex, out int i, out int j);
            origin.Offset(i, j).Add(new TileShapeChangeComponent(piece.ShapeWithFacing));
        }
        world.RepairCrossTileLinksInRegion(origin.I, origin.J, template.Height, template.Width);
        Debug.Log($"[FortressRuin] 检测到结构生成被跳过，已按 PC 模板重建：方块 {tiles}，墙 {walls}。");
    }

    static bool IsLegacyFortressWall(short type) => type == WallTypeConst.NatureMud || IsExclusiveFortressWall(type);

    /// <summary>Of wood, or of the fortress.</summary>
    static bool IsLegacyPlatform(Cell cell) =>
        cell is { Type: TileTypeConst.Platform, State: <= 2 } || IsFortressPlatform(cell.Type, cell.State);
}
