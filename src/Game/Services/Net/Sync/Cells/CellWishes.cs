using ThornveilPlayerSystem;

namespace Thornveil.Network;

/// <summary>A guest asks the host to dig, build, pour and enchant. <see cref="CellVerdicts"/> is the host's side.</summary>
public sealed class CellWishes : RoomSubject
{
    DigHandleSystem Digging => World.GetSystem<DigHandleSystem>();

    protected internal override void Begin()
    {
        if (IsHost) return;
        OnReport<TileReport.Placed>(AskToPlace);
        OnReport<TileReport.Dug>(AskToDig);
        OnReport<TileReport.ChangedByMagic>(spell => Room.SendToHost(new C2H_TileStateChange(
            spell.I, spell.J, ConfigManager.GetTileTypeById(spell.TileId), ConfigManager.GetTileStateById(spell.TileId))));

        FromHost<H2P_DigAchievementAck>(ack =>
        {
            if (ack.TileId > 0) AchievementService.Instance.Report(AchievementConditionType.DigTile, ack.TileId);
        });
        FromHost<H2P_PlaceAchievementAck>(ack => AchievementService.Instance.ReportPlacedItem(ack.ItemId, ack.I, ack.J));
        FromHost<H2P_PlaceRejectedRefund>(refund =>
        {
            if (Sanitizer.IsItem(refund.ItemId)) ItemProxy.Instance.RestoreRejectedPlacementItem(refund.ItemId, 1);
        });
        FromHost<H2R_TileChanged>(changed =>
        {
            foreach (var row in changed.Rows)
            {
                Digging.OnCellReported(Tiles.Grid[row.I, row.J]);
                if (row.Type == TileTypeConst.Empty) CollectionService.ConfirmPendingMineIfCreated(row.I, row.J, wall: false);
            }
        });
        FromHost<H2R_WallChanged>(changed =>
        {
            foreach (var row in changed.Rows)
            {
                Digging.OnCellReported(Tiles.Grid[row.I, row.J]);
                CollectionService.ConfirmPendingMineIfCreated(row.I, row.J, wall: true);
            }
        });
    }

    void AskToPlace(TileReport.Placed wish)
    {
        var (i, j, id) = wish;
        if (ConfigManager.IsWall(id))
            Room.SendToHost(new C2H_WallChanged(IsPlace: true, i, j, ConfigManager.GetWallTypeById(id), id));
        else if (Vessels.IsVessel(id))
            Room.SendToHost(new C2H_TileChanged(IsPlace: true, i, j, TileType: 0, TileState: 0, id, ItemCount: 1));
        else
            Room.SendToHost(new C2H_TileChanged(
                IsPlace: true, i, j, ConfigManager.GetTileTypeById(id), ConfigManager.GetTileStateById(id), id, ItemCount: 1));
    }

    void AskToDig(TileReport.Dug wish)
    {
        var (i, j, id) = wish;
        if (ConfigManager.IsWall(id))
            Room.SendToHost(new C2H_WallChanged(IsPlace: false, i, j, ConfigManager.GetWallTypeById(id)));
        else
            Room.SendToHost(new C2H_TileChanged(
                IsPlace: false, i, j, ConfigManager.GetTileTypeById(id), ConfigManager.GetTileStateById(id)));
    }
}
