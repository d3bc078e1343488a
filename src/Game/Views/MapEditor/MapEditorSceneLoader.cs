namespace Thornveil.MapEditor;

/// <summary>The way from the title into the editor, and back.</summary>
public static class MapEditorSceneLoader
{
    /// <summary>Null unless the editor is open.</summary>
    public static MapEditorBootstrap? Scene => Views.currentScene as MapEditorBootstrap;

    public static bool IsLoaded => Scene is not null;

    static ViewCore Views => Facade.Instance.ViewCore;

    public static void Enter()
    {
        if (IsLoaded || OpenWorks() is not { } works) return;
        Views.HideAllPanelViews();
        new MapEditorArgs(works).Show();
    }

    public static void ExitToPortal()
    {
        if (IsLoaded) Main.ReturnToTitle();
    }

    /// <summary>The one step of entering that can fail. It comes first, so that there is nothing to take back.</summary>
    static MapEditorRepository? OpenWorks()
    {
        try
        {
            return new();
        }
        catch (Exception failure) when (MapEditorSession.IsStorageFailure(failure))
        {
            Debug.LogError($"[MapEditor] 进入场景失败: {failure}");
            TipsManager.GetInstance().AddTips($"操作失败：{MapEditorSession.ReasonOf(failure)}");
            return null;
        }
    }
}
