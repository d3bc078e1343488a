namespace Thornveil;

// What players ask for. The checks answer at once; the systems carry a request out over the next frames and never
// report back, so whoever pays for one asks first.
public sealed partial class TileManager
{
    public bool CanPlaceTile(int i, int j, int tileId)
    {
        var footprint = Footprint.For(Grid[i, j], tileId);
        return footprint.Cells.All(cell => IsFree(cell, footprint.Tile)) && TileSupport.CanStand(footprint);
    }

    /// <param name="force">No rule is checked, and what is in the way is dug first, with its drops.</param>
    public bool PlaceTile(int i, int j, int tileId, bool force = false, bool playAudio = true)
    {
        var cell = Grid[i, j];
        if (!cell.Exists || !ConfigManager.Instance.TileDataMap.TryGetValue(tileId, out var tile)) return false;
        if (force) cell.Remove<TileOccupyComponent>();
        else if (!CanPlaceTile(i, j, tileId)) return false;

        cell.RequestPlacement(new(tileId, force, digDropsWhenRemoving: force, madeByPlayer: true));
        if (playAudio) On3DSoundPlay(tile.PlaceAudio, cell.Corner);
        return true;
    }

    /// <summary>False for an empty cell, and for a tile that holds up one of its neighbours.</summary>
    public bool CanDigTile(int i, int j) => CanDigTile(i, j, Grid[i, j].Data);

    public bool CanDigTile(int i, int j, TileData digTileData)
    {
        if (digTileData.Id == 0) return false;
        var footprint = new Footprint(Grid[i, j].Root, digTileData);
        Cell[] dug = [.. footprint.Cells];
        return footprint.Around.All(neighbour => TileSupport.CheckTileFitWithOutTileArray(Footprint.Of(neighbour), dug));
    }

    public void DigTile(int i, int j) => Grid[i, j].Add(new TileDigComponent(dropItem: true));

    public bool CanPlaceWall(int i, int j) =>
        Grid[i, j] is { Exists: true, HasBuiltWall: false } cell
        && !cell.Has<WallPlaceComponent>() && !cell.Has<WallTypeChangeComponent>();

    public bool PlaceWall(int i, int j, int wallId)
    {
        if (!CanPlaceWall(i, j)) return false;
        Grid[i, j].Add(new WallPlaceComponent(ConfigManager.NormalizePlaceItemId(wallId)));
        return true;
    }

    public bool CanDigWall(int i, int j) =>
        Grid[i, j].HasBuiltWall && TileSupport.CheckTileFitWithOutWall(Footprint.Of(Grid[i, j]));

    public void DigWall(int i, int j)
    {
        if (Grid[i, j].HasBuiltWall) Grid[i, j].Add(new WallDigComponent(dropItem: true, GetNaturalWallRestoreType(i, j)));
    }

    /// <summary>The wall that comes to light behind a built one: rock underground, nothing above.</summary>
    public static short GetNaturalWallRestoreType(int i, int j)
    {
        if (groundHeightArray.Length == 0) return WallTypeConst.Empty;
        int column = Math.Clamp(j, 0, groundHeightArray.Length - 1);
        if (i >= groundHeightArray[column]) return WallTypeConst.Empty;
        bool isSnowy = column is >= BiomeManager.SNOW_MOUNTAIN_MIN and < BiomeManager.SNOW_MOUNTAIN_MAX;
        return isSnowy ? WallTypeConst.NatureSnowStone : WallTypeConst.NatureStone;
    }

    public bool CanPlaceLiquid(int i, int j) => Grid[i, j] is { Exists: true, IsFullBlock: false, IsSpokenFor: false };

    /// <param name="liquidType">A <see cref="LiquidTypeConst"/>.</param>
    public bool PlaceLiquid(int i, int j, int liquidType, byte volume)
    {
        if (!CanPlaceLiquid(i, j)) return false;
        if (liquidType == LiquidTypeConst.Water) Grid[i, j].Pour(LiquidKind.Water, volume);
        if (liquidType == LiquidTypeConst.Lava) Grid[i, j].Pour(LiquidKind.Lava, volume);
        return true;
    }

    /// <summary>What a bucket would get here: nothing while liquid is still on its way in or out.</summary>
    public LiquidKind PeekLiquid(int i, int j) => Grid[i, j] switch
    {
        var cell when cell.Has<LiquidWaterAddBufferData>() || cell.Has<LiquidLavaAddBufferData>() => LiquidKind.None,
        { Water: > 0 } => LiquidKind.Water,
        { Lava: > 0 } => LiquidKind.Lava,
        _ => LiquidKind.None,
    };

    /// <summary>Scoops the cell dry and returns what it held.</summary>
    public LiquidKind RemoveLiquid(int i, int j)
    {
        var cell = Grid[i, j];
        var kind = PeekLiquid(i, j);
        if (kind != LiquidKind.None) cell.Pour(kind, -cell.Held(kind));
        return kind;
    }

    /// <summary>Nobody is walled in; anything but a full block may be placed where a body stands.</summary>
    public static bool IsBlockedByUnitOccupy(Cell cell, TileData tile) => tile.IsFullBlock && cell.Has<TileOccupyComponent>();

    public void On3DSoundPlay(int audioId, Vector2 tilePos) => Sound3DCreateEvent.Post(Grid.Entities, audioId, tilePos);

    static bool IsFree(Cell cell, TileData forTile) =>
        cell is { Exists: true, IsEmpty: true, IsSpokenFor: false } && !IsBlockedByUnitOccupy(cell, forTile);
}
