using Engine.Hosting;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil.MapEditor;

public sealed record MapEditorArgs(MapEditorRepository Works) : ViewArgs(nameof(MapEditorBootstrap));

/// <summary>The editor's scene: it puts session, camera and the two screens together, and takes them apart again.</summary>
public sealed class MapEditorBootstrap : ViewBase<MapEditorArgs>
{
    public MapEditorSession Session { get; private set; } = null!;
    public MapEditorCamera EditorCamera { get; private set; } = null!;
    public MapEditorWorkListView WorkList { get; private set; } = null!;
    public MapEditorEditorView EditorView { get; private set; } = null!;

    protected override void OnInitDone()
    {
        Session = new(Args.Works);
        Defer(Session.ShutdownSession);
        App.Closing += SaveBeforeClosing;
        Defer(() => App.Closing -= SaveBeforeClosing);
        EditorCamera = Own(new MapEditorCamera());
        PostEffectManager.SetSuspendedForMapEditor(true);
        Defer(() => PostEffectManager.SetSuspendedForMapEditor(false));

        WorkList = AddScreen<MapEditorWorkListView>();
        EditorView = AddScreen<MapEditorEditorView>();
        WorkList.Initialize(Session, OpenDocument);
        EditorView.Initialize(Session, EditorCamera, ShowWorkList);

        var grid = new SceneObject("MapEditorGridVisual") { LocalPosition = new(0, 0, MapEditorGridRenderer.Depth) };
        grid.Add(new MapEditorGridRenderer(Session, EditorView.canvasInput));
        Defer(() => grid.Destroy());
        ShowWorkList();
    }

    // After the input of this frame, so that an edit or a pan is not a frame late.
    protected override void OnLateUpdate()
    {
        if (!active) return;
        EditorCamera.Aim();
        Session.Update(EditorCamera.View);
    }

    bool SaveBeforeClosing() => Main.Instance!.MayClose(isSaved: Session.SaveAutosave());

    T AddScreen<T>() where T : Behaviour
    {
        var screen = ResFacade.Instantiate($"UI/{typeof(T).Name}", skin)!;
        screen.Add<Page>();
        return screen.Get<T>()!;
    }

    void ShowWorkList()
    {
        EditorView.Object.Active = false;
        WorkList.Object.Active = true;
        WorkList.Refresh();
    }

    void OpenDocument(MapDocument document)
    {
        WorkList.Object.Active = false;
        EditorView.Object.Active = true;
        EditorView.ShowDocument(document);
        Session.Begin(document);
    }
}
