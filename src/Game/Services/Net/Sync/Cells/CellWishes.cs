namespace Thornveil.Network;

/// <summary>A guest asks the host to dig, build and enchant. <see cref="CellVerdicts"/> is the host's side.</summary>
public sealed class CellWishes : RoomSubject
{
    /// <summary>Tiles and walls that he has paid for, in the order in which the host will answer.</summary>
    readonly List<TileReport.Placed> unanswered = [];

    bool hasLostAnswers;

    protected internal override void Begin()
    {
        if (IsHost) return;
        OnReport<TileReport.Placed>(AskToPlace);
        OnReport<TileReport.Dug>(AskToDig);
        OnReport<TileReport.Enchanted>(spell => Room.SendToHost(new C2H_TileStateChange(
            spell.I, spell.J, ConfigManager.GetTileTypeById(spell.TileId), ConfigManager.GetTileStateById(spell.TileId))));

        FromHost<H2P_DigAchievementAck>(ack =>
        {
            if (ack.TileId > 0) AchievementService.Instance.Report(AchievementConditionType.DigTile, ack.TileId);
        });
        FromHost<H2P_PlaceAchievementAck>(ack =>
        {
            Settle(ack.ItemId);
            AchievementService.Instance.ReportPlacedItem(ack.ItemId, ack.I, ack.J);
        });
        FromHost<H2P_PlaceRejectedRefund>(refund =>
        {
            Settle(refund.ItemId);
            if (Hearsay.IsItem(refund.ItemId)) ItemProxy.Instance.RestoreRejectedPlacementItem(refund.ItemId, 1);
        });
        FromHost<H2R_TileChanged>(changed =>
        {
            foreach (var row in changed.Rows.Where(row => row.Type == TileTypeConst.Empty))
                CollectionService.ConfirmPendingMineIfCreated(row.I, row.J, wall: false);
        });
        FromHost<H2R_WallChanged>(changed =>
        {
            foreach (var row in changed.Rows) CollectionService.ConfirmPendingMineIfCreated(row.I, row.J, wall: true);
        });
    }

    protected internal override void OnResync() => hasLostAnswers = true;

    /// <summary>After a dropped line the new copy of the world shows which of his wishes have reached the host.</summary>
    protected internal override void OnTick()
    {
        if (!hasLostAnswers) return;
        hasLostAnswers = false;
        var built = unanswered.Where(HasComeTrue).Distinct().ToList();
        foreach (var wish in built) unanswered.Remove(wish);
        foreach (var wish in unanswered) ItemProxy.Instance.RestoreRejectedPlacementItem(wish.ItemId, 1);
        unanswered.Clear();
    }

    static bool HasComeTrue(TileReport.Placed wish)
    {
        var cell = Tiles.Grid[wish.I, wish.J];
        return ConfigManager.IsWall(wish.ItemId)
            ? CellSync.WallOf(cell).Type == ConfigManager.GetWallTypeById(wish.ItemId)
            : cell.Type == ConfigManager.GetTileTypeById(wish.ItemId);
    }

    void AskToPlace(TileReport.Placed wish)
    {
        var (i, j, id) = wish;
        if (Vessels.IsVessel(id)) return;
        if (ConfigManager.IsPlaceItem(id)) unanswered.Add(wish);

        if (ConfigManager.IsWall(id))
            Room.SendToHost(new C2H_WallChanged(IsPlace: true, i, j, ConfigManager.GetWallTypeById(id), id));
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

    void Settle(int itemId)
    {
        if (unanswered.FindIndex(wish => wish.ItemId == itemId) is >= 0 and var oldest) unanswered.RemoveAt(oldest);
    }
}
