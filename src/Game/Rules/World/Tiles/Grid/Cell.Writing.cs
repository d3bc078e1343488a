namespace Thornveil;

// Writing. Whoever fills a new grid writes the cells, links the large tiles and then calls Initialize on each cell.
// In a running world a tile is changed by request, so that its neighbours and the picture hear of it.
public readonly partial record struct Cell
{
    /// <summary>Only the two numbers, and nobody is told. Threads may write different cells at once.</summary>
    public void Write(short type, byte state)
    {
        if (Exists)
        {
            Grid.Types[Index] = new(type);
            Grid.States[Index] = new(state);
        }
    }

    /// <inheritdoc cref="Write"/>
    public void WriteWall(short type, byte state = 0)
    {
        if (Exists)
        {
            Grid.WallTypes[Index] = new(type);
            Grid.WallStates[Index] = new(state);
        }
    }

    public void WriteLiquids(byte water, byte lava)
    {
        Mark(water > 0, new LiquidWaterComponent(water));
        Mark(lava > 0, new LiquidLavaComponent(lava));
    }

    /// <summary>Gives a freshly written cell the components that its tile needs, and hands it to the running game.</summary>
    public void Initialize(byte shape = 0)
    {
        var tile = Data;
        if (tile.IsCrossTile) Add<CrossTileComponent>();
        if (tile.HaveEcsObject) Add<HaveEcsObject>();
        if (tile.HaveGameObject) Add<HaveGameObject>();
        if (tile.CanDrop) LetFall();
        if (HasShape(tile)) Add(new TileShapeComponent(shape));
        if (tile.DoUpdate && !Has<TilePartComponent>()) StartCountdown(tile);
        if (IsTurf(tile)) Add<TurfLazyComponent>();
        Add<TileInitedComponent>();
    }

    /// <summary><see cref="Initialize"/> would give it only tags that whole runs of cells can get at once.</summary>
    internal static bool IsPlain(TileData tile) =>
        !(tile.IsCrossTile || tile.HaveGameObject || tile.CanDrop || HasShape(tile) || tile.DoUpdate || IsTurf(tile));

    static bool IsTurf(TileData tile) => tile.State == TurfGrowthRules.StateTurf && TurfGrowthRules.IsGrowthType(tile.Type);

    /// <summary>Asks for another tile; <see cref="ThornveilTileSystem.TileChangeSystem"/> makes the change.</summary>
    public void RequestChange(short type, byte state)
    {
        Add(new TileTypeChangeComponent(type));
        Add(new TileStateChangeComponent(state));
    }

    public void RequestWallChange(short type, byte state)
    {
        Add(new WallTypeChangeComponent(type));
        Add(new WallStateChangeComponent(state));
    }

    public void RequestPlacement(TilePlaceComponent placement)
    {
        // Bytes that wait from here on are meant for the new tile, so the old one takes its own now.
        if (!IsEmpty) CommitExtraData();
        EndPlacement();
        Add(placement);
        foreach (var part in Footprint.For(this, placement.tileId).Parts) part.Add(new TileReservedComponent(Entity));
    }

    /// <summary>Takes the request off, be it answered or given up, and frees the cells that it had reserved.</summary>
    public void EndPlacement()
    {
        if (!TryGet(out TilePlaceComponent placement)) return;
        Remove<TilePlaceComponent>();
        foreach (var part in Footprint.For(this, placement.tileId).Parts)
            if (part.GetOrDefault<TileReservedComponent>().rootEntity == Entity) part.Remove<TileReservedComponent>();
    }

    /// <summary>Adds to what the next step of the liquids folds into the cell; a negative volume takes some away.</summary>
    public void Pour(LiquidKind liquid, int volume)
    {
        volume += Poured(liquid);
        if (liquid == LiquidKind.Water) Mark(volume != 0, new LiquidWaterAddBufferData(volume));
        else Mark(volume != 0, new LiquidLavaAddBufferData(volume));
        Add<LiquidActiveComponent>();
    }

    /// <summary>Also what only falls through: on a guest, that sleeps until something changes below it.</summary>
    public void WakeLiquid()
    {
        bool isWet = Water > 0 || Lava > 0 || Has<LiquidWaterAddBufferData>() || Has<LiquidLavaAddBufferData>();
        if (isWet) Add<LiquidActiveComponent>();
    }

    /// <summary>Makes the waiting bytes the cell's own.</summary>
    internal void CommitExtraData()
    {
        if (TryGet(out TileExtraDataChangeComponent waiting)) Add(new TileExtraDataComponent(waiting.data));
        Remove<TileExtraDataChangeComponent>();
    }

    internal static bool HasShape(TileData tile) => tile.VariousShapes || TileFacingRules.KeepsFacingShape(tile.Type, tile.State);

    internal void LetFall()
    {
        Add<CanDropComponent>();
        Add<TileDropActiveComponent>();
    }

    /// <summary>A new fruit tree bears at once; everything else waits its interval.</summary>
    internal void StartCountdown(TileData tile) =>
        Add(new UpdateInterval(tile.GenFruits && !Has<UpdateInterval>() ? 0 : tile.UpdateInterval));
}
