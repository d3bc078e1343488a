namespace Thornveil;

static class CellViews
{
    /// <summary>The tile has changed, and its new picture is not there yet.</summary>
    public static bool ShowsOldPicture(this Cell cell) => cell.Has<RenderTileSignComponent>()
        && (cell.Has<ReRenderTileSignComponent>() || cell.Has<AddRenderTileSignComponent>());

    /// <summary>The scene object that shows the cell's tile, if there is one, goes back to the pool it came from.</summary>
    public static void ReleaseView(this Cell cell)
    {
        if (TileManager.Instance.RemoveTileGoAtTileIndex(cell.Index) is { } view) TileViews.Release(view);
    }
}
