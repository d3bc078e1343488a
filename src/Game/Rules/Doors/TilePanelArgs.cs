namespace Thornveil;

// The panels that a tile opens when it is used.

/// <summary>A chest or a workplace.</summary>
public sealed record StationArgs(string View, Cell Root) : ViewArgs(View)
{
    public const string Chest = "PanelChest", Alchemy = "PanelAlchemy";
    public const string Furnace = "PanelFurnace", Enchantment = "PanelEnchantment";
}

/// <param name="Table">Null for crafting by hand.</param>
public sealed record CraftingArgs(Cell? Table = null) : ViewArgs("PanelCrafting");

/// <summary>A frame, stand, rack or plate.</summary>
/// <param name="Chosen">Called as the panel closes, if the player has chosen: with an item's id, or 0 to empty the tile.</param>
public sealed record SetSingleItemArgs(Cell Root, Action<ItemModel?> Chosen) : ViewArgs("PanelSetSingleItem");
