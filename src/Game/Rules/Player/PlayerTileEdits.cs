using Thornveil.Network;

namespace ThornveilPlayerSystem;

/// <summary>
/// The local player's changes to tiles and walls. Alone or as the host he makes them and they count; a guest asks the host,
/// and only the tiles that he places appear ahead of the answer. The room hears the same from both.
/// </summary>
public static class PlayerTileEdits
{
    static TileManager Tiles => TileManager.Instance;

    public static bool CanPlace(Cell cell, int itemId) =>
        ConfigManager.IsWall(itemId)
            ? Tiles.CanPlaceWall(cell.I, cell.J)
            : ConfigManager.IsTile(itemId) && Tiles.CanPlaceTile(cell.I, cell.J, itemId);

    /// <summary>Places a tile or wall, and pays for it.</summary>
    public static bool TryPlace(Cell cell, ItemModel item)
    {
        int id = item.ItemId;
        if (!CanPlace(cell, id)) return false;
        if (ConfigManager.IsTile(id) && !Tiles.PlaceTile(cell.I, cell.J, id)) return false;
        if (ConfigManager.IsWall(id) && NetGameManager.HasAuthority) Tiles.PlaceWall(cell.I, cell.J, id);

        NetGameManager.Instance?.Report(new TileReport.Placed((short)cell.I, (short)cell.J, id));
        item.OnUse();
        if (NetGameManager.HasAuthority) AchievementService.Instance.ReportPlacedItem(id, cell.I, cell.J);
        return true;
    }

    /// <param name="isMining">False when he only takes back what he has placed.</param>
    public static void DigTile(Cell cell, bool isMining)
    {
        NetGameManager.Instance?.Report(new TileReport.Dug((short)cell.I, (short)cell.J, cell.TileId));
        if (isMining) Count(cell, cell.TileId);
        if (NetGameManager.HasAuthority) Tiles.DigTile(cell.I, cell.J);
    }

    /// <inheritdoc cref="DigTile"/>
    public static void DigWall(Cell cell, bool isMining)
    {
        NetGameManager.Instance?.Report(new TileReport.Dug((short)cell.I, (short)cell.J, cell.WallId));
        if (isMining) Count(cell, cell.WallId);
        if (NetGameManager.HasAuthority) Tiles.DigWall(cell.I, cell.J);
    }

    static void Count(Cell cell, int itemId)
    {
        if (!NetGameManager.HasAuthority)
        {
            CollectionService.Instance.RegisterPendingMine(cell.I, cell.J, itemId, ConfigManager.IsWall(itemId));
            return;
        }
        if (ConfigManager.IsTile(itemId)) AchievementService.Instance.Report(AchievementConditionType.DigTile, itemId);
        CollectionService.Instance.ReportItemMined(itemId);
    }
}
