using Engine.Scene;

namespace Thornveil;

/// <summary>
/// Ties a panel to the tile that has opened it. The tile shows that it is in use, a chest by its open lid; and the panel
/// closes when he walks away, or when the tile is gone.
/// </summary>
public sealed class TileLeash : Behaviour, IDisposable
{
    OpenedTile tile;

    /// <summary>Disposing it ends the use of the tile.</summary>
    public static IDisposable Tie(ViewBase panel, Cell root)
    {
        root.Remove<TileInteractiveEndComponent>();
        TileManager.Instance.AddTileInteractiveStartComponent(root.I, root.J);
        return panel.Object.Add(new TileLeash { tile = new(root) });
    }

    public void Dispose()
    {
        if (tile.StillStands) TileManager.Instance.AddTileInteractiveEndComponent(tile.Root.I, tile.Root.J);
        DestroyNow();
    }

    protected override void OnLateUpdate()
    {
        if (!tile.IsStillInReach) Object.Get<ViewBase>()!.HideSelf();
    }
}
