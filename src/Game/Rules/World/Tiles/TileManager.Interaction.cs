namespace Thornveil;

// Using tiles. Any cell of a large tile stands for the whole.
public sealed partial class TileManager
{
    public void Interactive(Entity tileEntity)
    {
        var root = Grid[tileEntity].Root;
        if (HandlerOf(root) is not { } handler) return;
        handler.InteractiveEvent();
        root.Remove<AddTileHightlightComponent>();
        root.Add<RemoveTileHightlightComponent>();
    }

    public void ChangeShape(Entity tileEntity) => HandlerOf(Grid[tileEntity].Root)?.ShapeEvent();

    /// <summary>What one button does: uses the tile, or turns one that has no other use.</summary>
    public void UseOrTurn(Cell tile)
    {
        if (tile.Data.CanInteractive) Interactive(tile.Entity);
        else ChangeShape(tile.Entity);
    }

    /// <summary>A panel says that it has opened over its tile.</summary>
    public void AddTileInteractiveStartComponent(int i, int j) => Grid[i, j].Add<TileInteractiveStartComponent>();

    /// <summary>A panel has closed, or the player wants to get up.</summary>
    public void AddTileInteractiveEndComponent(int i, int j) => Grid[i, j].Add<TileInteractiveEndComponent>();

    internal static TileInteractiveEventBase? HandlerOf(Cell root) =>
        root.Exists ? TileInteractiveEventBase.CreateTileInteractiveEventBase(root) : null;
}
