using System.Text.Json;
using Engine.Input;
using Engine.Scene;
using Thornveil.MapEditor;

namespace Thornveil.Scenarios;

/// <summary>The map editor. Whatever he has drawn must be shown, be fit to save, and survive its history and the disk.</summary>
sealed class EditorHaunt(Monkey monkey) : Haunt(monkey)
{
    /// <summary>The one thing that a player has to see to himself before a whole world can be saved.</summary>
    const string NoSpawnPoint = "完整地图必须且只能设置一个默认出生点";

    static readonly Key[] Shortcuts = [Key.Z, Key.Y, Key.S];
    static readonly Key[] Arrows = [Key.Left, Key.Right, Key.Up, Key.Down];
    static readonly JsonSerializerOptions WithFields = new() { IncludeFields = true };

    static MapEditorBootstrap Editor => EditorReadings.Editor;
    static MapEditorSession Session => Editor.Session;
    static MapEditorTools Tools => Editor.EditorView.canvasInput.Tools;

    /// <summary>The screen or the dialog that lies on top.</summary>
    static SceneObject Front => Editor.skin.Children.Last(child => child.Active);

    Antic[] Antics =>
    [
        new(150, () => InputFeed.MoveMouse(Monkey.Anywhere())),
        new(150, () => InputFeed.MoveMouse(Mouse.Position + Monkey.Spread() * 30)),
        new(80, () => Monkey.Tap(new(Button: MouseButton.Left))),
        new(10, () => Monkey.Toggle(new(Button: MouseButton.Middle))),
        new(15, () => Monkey.Tap(new(Chance.Pick(Shortcuts), WithControlKey: true))),
        new(20, () => Monkey.Tap(new(Chance.Pick(Arrows)))),
        new(60, () => { if (Front != Editor.EditorView.Object) Monkey.ClickWithin(Front); }),
        new(15, () => Tools.SelectPaletteItem(Chance.Pick(Editor.EditorView.Palette.All))),
        new(10, FurnishAndAdjust),
    ];

    public override void PlayBout()
    {
        if (MapEditorSceneLoader.Scene is null) GoToTheTitle();
        MapEditorSceneLoader.Enter();
        Player.Until(() => MapEditorSceneLoader.Scene is { inited: true }, "the editor did not come");

        Monkey.ChangeMood(Antics);
        for (int frame = 0; frame < FramesABout && MapEditorSceneLoader.Scene is not null; frame++) Monkey.PlayFrame();
        TakeHandsOff();
        if (MapEditorSceneLoader.Scene?.Session.Document is not { } map) return;

        Player.Until(() => Session.State is MapEditorSessionState.Editing or MapEditorSessionState.Previewing, "no map opens");
        if (Tools.IsInGesture) MonkeyChecks.Fail("a gesture never ends");
        if (MapDocumentValidator.Validate(map).Errors.Find(fault => fault != NoSpawnPoint) is { } fault) MonkeyChecks.Fail(fault);
        WorldShows(map);
        HistoryLeadsBackTo(map);
        DiskKeeps(map);
    }

    static void WorldShows(MapDocument map)
    {
        Session.CatchUp();
        foreach (var shown in Session.WorldHost!.TileManager.Grid.Box(0, 0, map.Height, map.Width))
        {
            var cell = map.GetCell(shown.I, shown.J);
            if (shown.Type != cell.tileType || shown.State != cell.tileState || shown.WallType != cell.wallType)
                MonkeyChecks.Fail($"{shown} shows tile {shown.TileId} and wall {shown.WallId}, but holds {cell}");
        }
    }

    static void HistoryLeadsBackTo(MapDocument map)
    {
        var cells = map.CloneCells();
        string objects = ObjectsOf(map);
        int undone = 0;
        while (Session.TryUndo()) undone++;
        for (int redone = 0; redone < undone; redone++) Session.TryRedo();
        MustHold(map, cells, objects, after: "undoing and redoing everything");
    }

    static void DiskKeeps(MapDocument map)
    {
        Session.Repository.SaveAutosave(map);
        MustHold(Session.Repository.LoadAutosave(map.Manifest.workGuid), map.CloneCells(), ObjectsOf(map), after: "saving");
    }

    static void MustHold(MapDocument map, MapCell[] cells, string objects, string after)
    {
        if (!map.CloneCells().SequenceEqual(cells)) MonkeyChecks.Fail($"the cells differ after {after}");
        if (ObjectsOf(map) != objects) MonkeyChecks.Fail($"after {after}:\n{ObjectsOf(map)}\nin place of\n{objects}");
    }

    static string ObjectsOf(MapDocument map)
    {
        object[] all = [.. map.Extras.Values, .. map.MultiTiles.Values, .. map.Entities, .. map.Markers];
        return string.Join('\n', all.Select(thing => JsonSerializer.Serialize(thing, WithFields)).Order());
    }

    /// <summary>By chance he would never build a floor, put something on it, and then open that.</summary>
    void FurnishAndAdjust()
    {
        if (Session.State != MapEditorSessionState.Editing || Tools.IsInGesture || Front != Editor.EditorView.Object) return;
        var place = Editor.EditorCamera.CellAt(Monkey.Anywhere());
        var palette = Editor.EditorView.Palette;

        Tools.SelectPaletteItem(palette.GetItems(EditorPaletteCategory.Block).First());
        Work(MapEditorToolKind.RectFill, new(place.I - 1, place.J - 3), new(place.I - 1, place.J + 3));
        Tools.SelectPaletteItem(Chance.Pick([.. palette.GetItems(EditorPaletteCategory.Placement)]));
        Work(MapEditorToolKind.Brush, place, place);
        Tools.SelectPaletteItem(Chance.Pick(palette.All));
        Work(MapEditorToolKind.Property, place, place);

        static void Work(MapEditorToolKind tool, MapPoint from, MapPoint to)
        {
            Tools.Tool = tool;
            Tools.Press(from);
            Tools.Release(to);
        }
    }
}
