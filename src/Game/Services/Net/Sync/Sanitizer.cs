namespace Thornveil.Network;

/// <summary>Brings what another game has said into the range that the rules and the figures can bear.</summary>
public static class Sanitizer
{
    const int MaxInAPile = 1_000_000;

    public static T Known<T>(T value) where T : struct, Enum => Enum.IsDefined(value) ? value : default;

    public static bool IsItem(int itemId) => itemId > 0 && ConfigManager.Instance.ItemDataMap.ContainsKey(itemId);

    /// <summary>As much of an item as one slot can hold. Two worn pieces are mended to more than a new one.</summary>
    public static bool IsStack(int itemId, int count) => IsPile(itemId, count)
        && ConfigManager.Instance.ItemDataMap[itemId] is var item && (item.Wears || count <= Math.Max(1, item.StackMax));

    /// <summary>Piles merge beyond a stack, but never so far that their sum could overflow.</summary>
    public static bool IsPile(int itemId, int count) => IsItem(itemId) && count is > 0 and <= MaxInAPile;

    public static bool TryReadPile(InfoBlob info, out ItemUnitComponent pile) =>
        ItemBlob.TryRead(info, out pile) && IsPile(pile.itemId, pile.count);

    /// <summary>A unit may be outside the world, but not far.</summary>
    public static Vector2 NearTheWorld(Vector2 place)
    {
        var world = new Vector2(TileManager.Instance.Width, TileManager.Instance.Height);
        return Vector2.Clamp(place, -world, 2 * world);
    }
}
