namespace Thornveil;

/// <summary>What would go where if the player let go now. The picture shows it as a copy in a green light or a red one.</summary>
public sealed class Ghost
{
    public bool IsShown { get; private set; }
    public bool IsAllowed { get; private set; }
    public Vector2 Place { get; private set; }
    public int ItemId { get; private set; }

    /// <summary>Null for anything but a statue.</summary>
    public ItemCreatureStatueModel? Statue { get; private set; }

    /// <param name="place">The corner of the cell for a tile or wall, the middle of its picture for anything else.</param>
    public void ShowItem(int itemId, Vector2 place, bool isAllowed)
    {
        IsShown = true;
        IsAllowed = isAllowed;
        Place = place;
        ItemId = itemId;
        Statue = null;
    }

    public void ShowStatue(ItemCreatureStatueModel statue, Vector2 feet, bool isAllowed)
    {
        ShowItem(statue.ItemId, feet, isAllowed);
        Statue = statue;
    }

    public void Hide() => IsShown = false;
}
