namespace Thornveil;

/// <summary>What the panels of all tiles have in common.</summary>
public static class TilePanels
{
    public static void CloseAll() => Facade.Instance.PostNotification(NotifName.HIDE_ALL_PANEL);

    /// <summary>Only one is open at a time: they share the bag, and the same corner of the screen.</summary>
    public static void Open(ViewArgs panel)
    {
        CloseAll();
        panel.Show();
    }

    /// <summary>The tile shows that it is in use, a chest by its open lid. Returns what ends that.</summary>
    public static Action BeginUse(Cell root)
    {
        var tile = new OpenedTile(root);
        root.Remove<TileInteractiveEndComponent>();
        TileManager.Instance.AddTileInteractiveStartComponent(root.I, root.J);
        return () =>
        {
            if (tile.StillStands) TileManager.Instance.AddTileInteractiveEndComponent(root.I, root.J);
        };
    }
}
