using Thornveil.Network;

namespace Thornveil;

// Writing without any rule of placement: for the host's messages, structures, the editor, and what tiles remember.
public sealed partial class TileManager
{
    int? crossTileRepairPadding;

    /// <summary>The cell reads as the new tile at once; the rest follows as after any change.</summary>
    public void SetTile(int i, int j, short type, byte state)
    {
        var cell = Grid[i, j];
        if ((cell.Type, cell.State) == (type, state) && !cell.IsChanging) return;
        cell.Write(type, state);
        cell.RequestChange(type, state);
    }

    public void SetTileTypeAndState(int i, int j, short type, byte state, bool repairCrossTileLinks = true)
    {
        SetTile(i, j, type, state);
        if (repairCrossTileLinks) RepairCrossTileLinksAround(i, j);
    }

    /// <summary>Leaves the links to one repair after the whole batch.</summary>
    public void ApplyNetworkTileChange(int i, int j, short type, byte state) => SetTile(i, j, type, state);

    public void ApplyNetworkTileShape(int i, int j, byte shape)
    {
        if (Grid[i, j].Data.VariousShapes) Grid[i, j].Add(new TileShapeChangeComponent(shape));
    }

    /// <summary>Unlike a tile, the wall reads as before until the change is through.</summary>
    public void SetWallTypeAndState(int i, int j, short type, byte state)
    {
        var cell = Grid[i, j];
        if ((cell.WallType, cell.WallState) != (type, state) || cell.Has<WallTypeChangeComponent>())
            cell.RequestWallChange(type, state);
    }

    public void SetLiquid(int i, int j, LiquidKind liquid, byte volume)
    {
        Grid[i, j].WriteLiquids(liquid == LiquidKind.Water ? volume : default, liquid == LiquidKind.Lava ? volume : default);
        Grid[i, j].WakeLiquid();
    }

    /// <summary>The newest bytes of the tile, to be read only: new data is a new array.</summary>
    public byte[] GetTileExtraData(int i, int j) => Grid[i, j].ExtraData;

    /// <summary>A copy, which the caller may keep and change.</summary>
    public byte[] GetTileExtraDataBytes(int i, int j) => [.. GetTileExtraData(i, j)];

    /// <summary>Stores a copy on the root of the tile. What players store goes through <c>TileExtraDataNetSync</c>.</summary>
    public void SetTileExtraData(int i, int j, ReadOnlySpan<byte> bytes) =>
        Grid[i, j].Root.Add(new TileExtraDataChangeComponent(bytes.ToArray()));

    /// <summary>Shakes the fruit off a plant; false when it bears none.</summary>
    public bool TryHarvestTileFruit(int i, int j)
    {
        var plant = Grid[i, j].Root;
        if (!plant.Data.GenFruits || !new TileFruitData(plant.ExtraData).HasFruit) return false;
        if (!NetGameManager.HasAuthority)
        {
            byte[] bare = new TileFruitData().InCode();
            NetGameManager.Instance?.Report(new TileReport.ExtraData((short)plant.I, (short)plant.J, plant.Type, bare));
            return true;
        }

        // What falls is the fruit of the record that is replaced, so fruit that has only just grown must be in that one.
        plant.CommitExtraData();
        SetTileExtraData(i, j, new TileFruitData().InCode());
        return true;
    }

    /// <summary>The middle of the whole tile, in world units.</summary>
    public bool LineInteractive(Entity tileEntity, out Vector2 tileCenterPos)
    {
        var cell = Grid[tileEntity];
        tileCenterPos = cell.Exists ? Footprint.Of(cell).Center : -Vector2.One;
        return cell.Exists;
    }

    public void CollectPlacementOccupiedCells(int anchorI, int anchorJ, int tileItemId, List<Cell> outCells)
    {
        outCells.Clear();
        outCells.AddRange(Footprint.For(Grid[anchorI, anchorJ], tileItemId).Cells);
    }

    /// <summary>How far from a written cell the links of a large tile can be touched.</summary>
    public int GetCrossTileRepairPadding() => crossTileRepairPadding ??= 1 + ConfigManager.Instance.TileDataMap.Values
        .SelectMany(tile => tile.OccupationData?.Offsets ?? [])
        .Select(offset => Math.Max(Math.Abs(offset.I), Math.Abs(offset.J)))
        .Append(0).Max();

    public void RepairCrossTileLinksAround(int centerI, int centerJ)
    {
        int padding = GetCrossTileRepairPadding();
        RepairCrossTileLinksInRegion(centerI - padding, centerJ - padding, 2 * padding + 1, 2 * padding + 1);
    }

    public void RepairCrossTileLinksInRegion(int regionMinI, int regionMinJ, int regionHeight, int regionWidth) =>
        CrossTileLinks.Repair(Grid, regionMinI, regionMinJ, regionHeight, regionWidth);
}
