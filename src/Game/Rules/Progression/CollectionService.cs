namespace Thornveil;

/// <summary>Where the game reports what the encyclopedia counts.</summary>
public sealed class CollectionService : MonoSingle<CollectionService>
{
    /// <summary>With the id of the tile or wall.</summary>
    public event Action<int>? ItemMined;

    /// <summary>A guest's dig, which counts only when the host has confirmed it: row, column and id.</summary>
    public event Action<int, int, int>? MinePending;

    public void ReportItemMined(int itemId) => ItemMined?.Invoke(itemId);

    public void RegisterPendingMine(int i, int j, int itemId) => MinePending?.Invoke(i, j, itemId);
}
