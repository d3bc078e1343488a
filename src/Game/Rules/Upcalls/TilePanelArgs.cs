namespace Thornveil;

// The panels that a tile opens when it is used.

/// <summary>A chest or a workplace.</summary>
public sealed record StationArgs(string View, Cell Root) : ViewArgs(View);

/// <param name="Table">Null for crafting by hand.</param>
public sealed record CraftingArgs(Cell? Table = null) : ViewArgs(ViewName.PanelCrafting);

/// <summary>A frame, stand, rack or plate.</summary>
/// <param name="Chosen">Called as the panel closes, if the player has chosen: with an item, or null to empty the tile.</param>
public sealed record SetSingleItemArgs(Cell Root, Action<ItemModel?> Chosen) : ViewArgs(ViewName.PanelSetSingleItem);
