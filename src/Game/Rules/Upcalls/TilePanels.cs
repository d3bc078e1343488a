namespace Thornveil;

/// <summary>What the panels of all tiles have in common.</summary>
public static class TilePanels
{
    /// <summary>With every other panel over the running world.</summary>
    public static void CloseAll() => Facade.Instance.PostNotification(NotifName.HIDE_ALL_PANEL);

    /// <summary>Only one is open at a time: they share the bag, and the same corner of the screen.</summary>
    public static void Open(ViewArgs panel)
    {
        CloseAll();
        panel.Show();
    }
}
