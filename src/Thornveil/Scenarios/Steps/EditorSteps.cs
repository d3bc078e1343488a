using Engine.Graphics;
using Engine.Input;
using Engine.Interface;
using Thornveil.MapEditor;

namespace Thornveil.Scenarios;

sealed class ChooseEntryStep() : Step("choose entry ID|NAME", "in the map editor, click its category, scroll to it and click it")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var view = EditorReadings.Editor.EditorView;
        string wanted = words.Text();
        var entry = view.Palette.All.FirstOrDefault(entry => entry.Name == wanted || $"{entry.Id}" == wanted)
            ?? throw new StepFailure("the palette has no such entry");
        Click(view.Object.Find(MapEditorEditorView.ButtonOf(entry.Category))!.Box());

        var button = view.paletteContent.Children.Last(child => child.Name == entry.Name).Box();
        var list = view.paletteContent.GetInParents<ScrollRect>()!;
        Layout.Update(view.Object);
        list.NormalizedPosition = new(Math.Min(1, button.Object.SiblingIndex / (view.paletteContent.Children.Count - 2f)), 0);
        Click(button);
        if (view.canvasInput.Tools.SelectedPaletteItem != entry) throw new StepFailure("the click did not choose it");

        void Click(LayoutBox node)
        {
            Layout.Update(view.Object);
            InputFeed.MoveMouse(node.LocalToScreen(node.Rect.Center)!.Value);
            InputFeed.Press(MouseButton.Left);
            InputFeed.Release(MouseButton.Left);
            player.Frames(3);
        }
    }
}

sealed class StrokeStep() : Step("stroke left|middle|right I J [I J ...]", "in the map editor, drag through these cells")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var button = words.Choice<MouseButton>();
        Vector2[] places =
        [
            .. words.Rest().Select(int.Parse).Chunk(2)
                .Select(cell => Camera.Main!.WorldToScreen(new(cell[1] + 0.5f, cell[0] + 0.5f))),
        ];
        if (places.Any(place => Pointers.NodeAt(place)?.Get<MapEditorCanvasInput>() is null))
            throw new StepFailure("one of the cells cannot be reached");

        InputFeed.MoveMouse(places[0]);
        InputFeed.Press(button);
        foreach (var place in places.Skip(1))
        {
            player.Frames(1);
            InputFeed.MoveMouse(place);
        }
        player.Frames(1);
        InputFeed.Release(button);
        player.Frames(1);
    }
}

sealed class EditorReadings : IReadings
{
    public static MapEditorBootstrap Editor => MapEditorSceneLoader.Scene ?? throw new StepFailure("the map editor is not open");

    public IEnumerable<Reading> All =>
    [
        new("editor", "the state of its session, such as Editing", _ => $"{Editor.Session.State}"),
        new("editor column", "the one in the middle of its view", _ => Editor.EditorCamera.Place.X),
        new("map tile I J", "its id, in the map that is being edited", words => TileIdOf(Map.GetCell(words.Int(), words.Int()))),
        new("map entities", "how many items and creatures stand in it", _ => Map.Entities.Count),
    ];

    static MapDocument Map => Editor.Session.Document ?? throw new StepFailure("no map is open");

    static int TileIdOf(MapCell cell) => ConfigManager.GetTileIdByTypeAndState(cell.tileType, cell.tileState);
}
