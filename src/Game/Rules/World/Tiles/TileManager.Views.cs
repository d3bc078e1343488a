using Engine.Scene;

namespace Thornveil;

// The scene objects that show tiles. The renderer adds them as their cells come into view; without one there are none.
public sealed partial class TileManager
{
    readonly Dictionary<int, SceneObject> tileGoDic = [];

    /// <summary>What the views hang under; in the game, nothing.</summary>
    public SceneObject? ViewParent { get; init; }

    public int ViewCount => tileGoDic.Count;

    /// <summary>Returns the object that was there before.</summary>
    public SceneObject? AddTileGoAtTileIndex(int index, SceneObject view)
    {
        var replaced = RemoveTileGoAtTileIndex(index);
        tileGoDic[index] = view;
        return replaced;
    }

    public SceneObject? RemoveTileGoAtTileIndex(int index) => tileGoDic.Remove(index, out var view) ? view : null;

    public SceneObject? GetTileGoByTileIndex(int index) =>
        tileGoDic.TryGetValue(index, out var view) && view.Alive() ? view : null;

    public SceneObject? GetTileGoByTilePos(int i, int j) => GetTileGoByTileIndex(GetTileIndexByPos(i, j));

    /// <summary>The view of the tile that the cell belongs to, while it is shown.</summary>
    public ITileView? ViewOf(Cell cell) =>
        cell.Root is { Exists: true } root ? GetTileGoByTileIndex(root.Index)?.GetInChildren<ITileView>() : null;

    /// <summary>The cell keeps it, for a view comes and goes with the camera.</summary>
    public void SetInUse(Cell tile, bool isInUse)
    {
        tile.Root.Mark<TileInUseComponent>(isInUse);
        ViewOf(tile)?.ShowInUse(isInUse);
    }

    /// <summary>Destroys all the scene objects.</summary>
    public void Reset()
    {
        foreach (var view in tileGoDic.Values) view.Destroy();
        tileGoDic.Clear();
    }
}
