namespace ThornveilTileSystem;

/// <summary>
/// Where every change of a tile ends, whoever asked for it. The requests found in one frame take effect together at the
/// start of the next: the new tile, the components that it needs, the tags for the picture, and a change event.
/// </summary>
[In<TileGroup>]
public sealed class TileChangeSystem : TileSystem
{
    [Gate] readonly Query changing = new Query().Any<TileTypeChangeComponent, TileStateChangeComponent>();

    protected override void Update(TileGrid grid)
    {
        // The new events are posted after the old ones are taken off, or a cell that changes twice running would lose one.
        var events = CommandsAt<EndOfInitializationCommands>();
        NextFrame(changing, cell => Change(cell, events));
    }

    static void Change(Cell cell, CommandBuffer events)
    {
        var oldType = cell.Type;
        var oldState = cell.State;
        var oldId = cell.TileId;
        var (type, state) = cell.Effective;
        cell.Remove<TileTypeChangeComponent>();
        cell.Remove<TileStateChangeComponent>();

        var grid = cell.Grid;
        var tile = grid.FindRecord(type, state) ?? grid.FindRecord(type, 0) ?? grid.FindRecord(oldType, oldState);
        if (tile is null) return;
        cell.Write(tile.Type, tile.State);
        grid.Journal?.Tiles.Note(cell);

        if (tile.IsFullBlock) Drain(cell);
        if (cell.IsEmpty) Forget(cell);
        FitTags(cell, tile);
        FitGrowth(cell, tile);
        FitShape(cell, tile, keepsShape: tile.Type == oldType);

        if (TurfGrowthRules.IsStateOnlyTransition(oldType, oldState, tile.Type, tile.State))
            cell.Add<TurfVisualUpdateComponent>();
        else
        {
            cell.Add<ReRenderTileSignComponent>();
            cell.Add<ReRenderWallSignComponent>();
        }
        events.Add(cell.Entity, new TileChangeEventComponent(oldId, tile.Id));
    }

    static void Drain(Cell cell)
    {
        bool holdsLiquid = cell.Water > 0 || cell.Lava > 0 || cell.Has<LiquidActiveComponent>();
        if (holdsLiquid) cell.Grid.Journal?.Liquids.Note(cell);
        cell.WriteLiquids(0, 0);
        cell.Remove<LiquidWaterAddBufferData>();
        cell.Remove<LiquidLavaAddBufferData>();
        cell.Remove<LiquidActiveComponent>();
    }

    /// <summary>The next tile must not inherit what the last one held. Bytes that wait beside a placement are its own.</summary>
    static void Forget(Cell cell)
    {
        cell.Remove<TileExtraDataComponent>();
        cell.Remove<TileNestMemberComponent>();
        cell.Remove<TileMadeByPlayerComponent>();
        cell.Remove<TileInUseComponent>();
        if (!cell.Has<TilePlaceComponent>()) cell.Remove<TileExtraDataChangeComponent>();
    }

    static void FitTags(Cell cell, TileData tile)
    {
        cell.Mark<CrossTileComponent>(tile.IsCrossTile);
        if (!tile.IsCrossTile)
        {
            cell.Remove<TilePartComponent>();
            cell.Remove<TileRootComponent>();
        }

        cell.Mark<HaveEcsObject>(tile.HaveEcsObject);
        if (tile.HaveGameObject) cell.Add<HaveGameObject>();
        else if (cell.Remove<HaveGameObject>()) cell.Add<HaveGameObjectBefore>();

        if (!tile.CanDrop) cell.Remove<CanDropComponent>();
        else if (!cell.Has<CanDropComponent>()) cell.LetFall();
    }

    static void FitGrowth(Cell cell, TileData tile)
    {
        bool growsTurf = TurfGrowthRules.IsGrowthState(tile.Type, tile.State);
        if (tile.DoUpdate && !growsTurf) cell.StartCountdown(tile);
        else cell.Remove<UpdateInterval>();

        if (!growsTurf) cell.Remove<TurfLazyComponent>();
        else if (tile.State != TurfGrowthRules.StateNormal && !cell.Has<TurfLazyComponent>()) cell.Add<TurfLazyComponent>();
    }

    static void FitShape(Cell cell, TileData tile, bool keepsShape)
    {
        if (!Cell.HasShape(tile))
        {
            cell.Remove<TileShapeComponent>();
            return;
        }

        byte shape = keepsShape ? cell.Shape : default;
        if (cell.TryGet(out TileShapeChangeComponent wanted)) shape = wanted.shape;
        cell.Add(new TileShapeComponent(shape));
        cell.Add<TileShapeInitingComponent>();
        cell.Grid.Journal?.Shapes.Note(cell);
    }
}
