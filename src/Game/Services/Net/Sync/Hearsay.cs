namespace Thornveil.Network;

/// <summary>Brings what another game has said into the range that the rules and the figures can bear.</summary>
public static class Hearsay
{
    const int MostInAPile = 1_000_000;

    public static T Known<T>(T value) where T : struct, Enum => Enum.IsDefined(value) ? value : default;

    public static bool IsItem(int itemId) => itemId > 0 && ConfigManager.Instance.ItemDataMap.ContainsKey(itemId);

    /// <summary>As much of an item as one slot can hold.</summary>
    public static bool IsStack(int itemId, int count) =>
        IsItem(itemId) && count > 0 && count <= Math.Max(1, ConfigManager.Instance.ItemDataMap[itemId].StackMax);

    /// <summary>Piles merge beyond a stack, but never so far that their sum could overflow.</summary>
    public static bool TryReadPile(InfoBlob info, out ItemUnitComponent pile) =>
        ItemBlob.TryRead(info, out pile) && pile.count <= MostInAPile;

    /// <summary>A unit may be outside the world, but not far.</summary>
    public static Vector2 NearTheWorld(Vector2 place)
    {
        var world = new Vector2(TileManager.Instance.Width, TileManager.Instance.Height);
        return Vector2.Clamp(place, -world, 2 * world);
    }
}
