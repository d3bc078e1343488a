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

    /// <summary>Mechanisms and markers have buttons of their own, but stand in the list of furniture.</summary>
    static readonly CategoryButton[] CategoryButtons =
    [
        new("Block", Category.Block), new("Wall", Category.Wall), new("Furniture", Category.Placement),
        new("Plant", Category.Plant), new("Liquid", Category.Liquid), new("Creature", Category.Creature),
        new("Material", Category.Material), new("Equipment", Category.Equipment), new("Food", Category.Food),
        new("Alchemy", Category.Alchemy), new("Mechanism", Category.Placement),
        new("Function", Category.Placement, OpensAtTheEnd: true),
    ];

    readonly List<(SceneObject Mark, Func<bool> IsChosen)> choices = [];
    CategoryButton? shownCategory;

    [NotCopied] public MapEditorPalette Palette => field ??= new();

    public static string ButtonOf(Category category) => CategoryButtons.First(button => button.Category == category).Path;

    void WireChoices()
    {
        foreach (var (name, tool) in ToolButtons)
            WireChoice($"LeftToolBar/GridLaylot/[CLK]{name}", () => Tools.Tool = tool, () => Tools.Tool == tool);
        foreach (var layer in new[] { MapEditorLayer.Foreground, MapEditorLayer.Wall })
            WireChoice($"Bottom/[CLK]{layer}", () => Tools.Layer = layer, () => Tools.Layer == layer);
        foreach (var button in CategoryButtons)
            WireChoice(button.Path, () => SelectCategory(button), () => shownCategory == button);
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

    void SelectCategory(CategoryButton chosen)
    {
        shownCategory = chosen;
        MapEditorPaletteButton.HideTip();
        foreach (var button in paletteContent.Children.Where(child => child != paletteItemTemplate).ToList()) button.DestroyNow();
        foreach (var entry in Palette.GetItems(chosen.Category))
        {
            var button = paletteItemTemplate.Instantiate(paletteContent);
            button.Name = entry.Name;
            button.Add(new MapEditorPaletteButton(entry, Tools));
            button.Active = true;
        }
        paletteContent.GetInParents<ScrollRect>()!.NormalizedPosition = chosen.OpensAtTheEnd ? Vector2.UnitX : Vector2.Zero;
    }

    /// <summary>What grows by itself, such as turf, is not in the palette, but it has a name.</summary>
    void ShowPickedUp(MapCell part)
    {
        if (Palette.All.FirstOrDefault(Tools.Holds) is not { } entry)
        {
            string name = ConfigManager.Instance.GetTileDataByTypeAndState(part.tileType, part.tileState).Name;
            TipsManager.GetInstance().AddTips(part.wallType == WallTypeConst.Empty ? $"吸管里是{name}" : "吸管里是这面墙");
            return;
        }

        SelectCategory(CategoryButtons.First(button => button.Category == entry.Category));
        var entries = Palette.GetItems(entry.Category).ToList();
        float place = entries.IndexOf(entry) / Math.Max(1f, entries.Count - 1);
        paletteContent.GetInParents<ScrollRect>()!.NormalizedPosition = new(place, 0);
    }

    sealed record CategoryButton(string Name, Category Category, bool OpensAtTheEnd = false)
    {
        public string Path => $"Bottom/CategoryContent/GridLaylot/[CLK]{Name}";
    }
}
