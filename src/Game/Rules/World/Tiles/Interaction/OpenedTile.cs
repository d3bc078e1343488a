namespace Thornveil;

/// <summary>A tile as it was when a dialog about it opened. The world goes on meanwhile, so the answer must ask again.</summary>
public readonly record struct OpenedTile(Cell Root)
{
    readonly int tileId = Root.TileId;

    public bool StillStands => Root.Grid == TileManager.Current?.Grid && Root.TileId == tileId && !Root.IsChanging;
}
