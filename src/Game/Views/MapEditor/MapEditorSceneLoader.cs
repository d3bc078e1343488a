namespace Thornveil.MapEditor;

/// <summary>The way from the title into the editor, and back.</summary>
public static class MapEditorSceneLoader
{
    /// <summary>Null unless the editor is open.</summary>
    public static MapEditorBootstrap? Scene => Views.currentScene as MapEditorBootstrap;

    static ViewCore Views => Facade.Instance.ViewCore;

    public static void Enter()
    {
        if (Scene is not null) return;
        Views.HideAllPanelViews();
        Views.ShowView<MapEditorBootstrap>();
    }

    public static void ExitToPortal()
    {
        if (Scene is not null) Main.ReturnToTitle();
    }
}
