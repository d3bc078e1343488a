namespace Thornveil.Network;

/// <summary>The one way in which a chest, a sign, a lamp or a frame stores what a player did to it, alone or in a room.</summary>
public static class TileExtraDataNetSync
{
    /// <summary>Row, column and tile type of a record that the whole room has now.</summary>
    [ResetWithGame] public static event Action<short, short, short>? TileExtraDataSynced;

    public static void PersistTileExtraData(int tileI, int tileJ, short tileType, byte[]? saveInfoBytes)
    {
        TileManager.Instance.SetTileExtraData(tileI, tileJ, saveInfoBytes);
        if (NetGameManager.Instance is not { } room) return;
        room.Report(new TileReport.ExtraData((short)tileI, (short)tileJ, tileType, saveInfoBytes ?? []));
        if (room.IsHost) NotifyTileExtraDataSynced(tileI, tileJ, tileType);
    }

    public static void NotifyTileExtraDataSynced(int tileI, int tileJ, short tileType) =>
        TileExtraDataSynced?.Invoke((short)tileI, (short)tileJ, tileType);

    public static short ResolveTileType(int tileI, int tileJ) => TileManager.Current?.GetTileType(tileI, tileJ) ?? 0;
}
