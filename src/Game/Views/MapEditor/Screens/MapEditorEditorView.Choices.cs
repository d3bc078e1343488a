using Engine.Interface;
using Engine.Scene;
using Category = Thornveil.MapEditor.EditorPaletteCategory;
using Tool = Thornveil.MapEditor.MapEditorToolKind;

namespace Thornveil.MapEditor;

// Tools, layers, categories and the palette. The one in use shows its node "Selected".
public sealed partial class MapEditorEditorView
{
    static readonly (string Name, Tool Tool)[] ToolButtons =
    [
        ("Brush", Tool.Brush), ("Erase", Tool.Erase), ("Eyedropper", Tool.Eyedropper), ("Fill", Tool.RectFill),
        ("Select", Tool.Selection), ("Move", Tool.Pan), ("Property", Tool.Property),
    ];

    readonly List<(SceneObject Mark, Func<bool> IsChosen)> choices = [];
    Category shownCategory;

    [NotCopied] public MapEditorPalette Palette => field ??= new();

    public static string ButtonOf(Category category) =>
        $"Bottom/CategoryContent/GridLaylot/[CLK]{(category == Category.Placement ? "Furniture" : category)}";

    void WireChoices()
    {
        foreach (var (name, tool) in ToolButtons)
            WireChoice($"LeftToolBar/GridLaylot/[CLK]{name}", () => Tools.Tool = tool, () => Tools.Tool == tool);
        foreach (var layer in new[] { MapEditorLayer.Foreground, MapEditorLayer.Wall })
            WireChoice($"Bottom/[CLK]{layer}", () => Tools.Layer = layer, () => Tools.Layer == layer);
        foreach (var category in Enum.GetValues<Category>())
            WireChoice(ButtonOf(category), () => SelectCategory(category), () => shownCategory == category);
        Wire("Bottom/[CLK]BrushSize", Tools.CycleBrushSize);
    }

    void WireChoice(string path, Action choose, Func<bool> isChosen)
    {
        Wire(path, choose);
        choices.Add((Object.Find($"{path}/Selected")!, isChosen));
    }

    void ShowChoices()
    {
        foreach (var (mark, isChosen) in choices) mark.Active = isChosen();
        brushSizeText.Text = $"{Tools.BrushSize}×{Tools.BrushSize}";
    }

    void SelectCategory(Category category)
    {
        shownCategory = category;
        MapEditorPaletteButton.HideTip();
        foreach (var button in paletteContent.Children.Where(child => child != paletteItemTemplate).ToList()) button.DestroyNow();
        paletteContent.Rect().AnchoredPosition = Vector2.Zero;
        foreach (var entry in Palette.GetItems(category))
        {
            var button = paletteItemTemplate.Instantiate(paletteContent);
            button.Name = entry.Name;
            button.Add(new MapEditorPaletteButton(entry, Tools));
            button.Active = true;
        }
    }
}
