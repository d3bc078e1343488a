using Engine.Graphics;
using Engine.Input;
using Engine.Interface;
using Thornveil.MapEditor;

namespace Thornveil.Tests;

/// <summary>The game with the map editor open on its list of works.</summary>
public class EditorFixture : GameFixture
{
    public EditorFixture(short height = 64, short width = 64) : base(height, width) => EnterEditor();

    public static MapEditorBootstrap Editor => MapEditorSceneLoader.Scene!;
    public static MapEditorSession Session => Editor.Session;
    public static MapEditorTools Tools => Editor.EditorView.canvasInput.Tools;
    public static MapDocument Map => Session.Document!;

    public static void EnterEditor()
    {
        MapEditorSceneLoader.Enter();
        FramesUntil(() => Editor.state == VState.appeared);
    }

    /// <summary>A section whose lowest two rows are stone. Returns its guid.</summary>
    public static string CreateWork(int width = 40, int height = 30)
    {
        Editor.WorkList.CreateAndOpen(MapWorkType.Section, width, height, "小屋");
        UntilEditing();
        Choose(Stone);
        Use(MapEditorToolKind.RectFill, new(0, 0), new(1, width - 1));
        return Map.Manifest.workGuid;
    }

    public static void Open(string workGuid)
    {
        Editor.WorkList.OpenWork(workGuid);
        UntilEditing();
    }

    public static void UntilEditing() => FramesUntil(() => Session.State == MapEditorSessionState.Editing);

    public static void Choose(int id) => Tools.SelectPaletteItem(Editor.EditorView.Palette.All.First(entry => entry.Id == id));

    public static void Place(int id, int i, int j)
    {
        Choose(id);
        Use(MapEditorToolKind.Brush, new MapPoint(i, j));
    }

    public static void Use(MapEditorToolKind tool, params MapPoint[] way)
    {
        Tools.Tool = tool;
        Tools.Press(way[0]);
        foreach (var point in way.Skip(1)) Tools.DragTo(point);
        Tools.Release(way[^1]);
    }

    public static T Node<T>(string name) where T : class =>
        Editor.skin.Walk().Last(node => node.Name == name && node.ActiveInHierarchy).Get<T>()!;

    public static void Click(string name) => Node<Button>(name).OnPointerClick(new(0));

    public static void Touch(int finger, int i, int j, TouchStage stage)
    {
        InputFeed.Finger(finger, Camera.Main!.WorldToScreen(new(j + 0.5f, i + 0.5f)), stage);
        Frames();
    }
}
