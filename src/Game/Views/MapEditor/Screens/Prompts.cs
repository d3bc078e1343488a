using Engine.Interface;
using Engine.Scene;

namespace Thornveil.MapEditor;

/// <summary>Asks for a name. A blank answer stands for the one that was offered.</summary>
static class MapEditorTextPrompt
{
    const int LongestName = 32, SmallHeading = 16;

    public static void Show(SceneObject screen, string title, string initialValue, Action<string> onConfirm)
    {
        var prompt = new MapEditorOverlay(screen, "MapEditorNamePromptCanvas");
        var heading = prompt.Find<Label>("Title");
        heading.Text = title;
        if (title.Length > LongestName) heading.FontSize = SmallHeading;
        var input = prompt.Find<InputField>("Input");
        input.Text = initialValue;
        input.Limit = LongestName;
        input.Activate();
        prompt.WireAnswers("确定", Confirm);

        void Confirm()
        {
            prompt.Close();
            onConfirm(string.IsNullOrWhiteSpace(input.Text) ? initialValue : input.Text.Trim());
        }
    }
}

/// <summary>For a developer: the six numbers of a cell, to change by hand. Any other answer does nothing.</summary>
static class MapEditorCellPrompt
{
    const string Title = "格子属性：tileType,tileState,wallType,wallState,water,lava";

    public static void Show(SceneObject screen, MapEditorSession session, MapPoint point) =>
        MapEditorTextPrompt.Show(screen, Title, Format(session.Document!.GetCell(point)), answer =>
        {
            if (!TryParse(answer, out var cell)) return;
            var edit = new MapGesture(session.Document!);
            edit.SetCell(point, cell);
            session.Record(edit, "修改属性");
        });

    static string Format(MapCell cell) =>
        $"{cell.tileType},{cell.tileState},{cell.wallType},{cell.wallState},{cell.waterVolume},{cell.lavaVolume}";

    static bool TryParse(string text, out MapCell cell)
    {
        cell = default;
        return text.Split(',') is [var tileType, var tileState, var wallType, var wallState, var water, var lava]
            && short.TryParse(tileType, out cell.tileType) && byte.TryParse(tileState, out cell.tileState)
            && short.TryParse(wallType, out cell.wallType) && byte.TryParse(wallState, out cell.wallState)
            && byte.TryParse(water, out cell.waterVolume) && byte.TryParse(lava, out cell.lavaVolume);
    }
}

/// <summary>Asks how large the map should be, and answers only with a size that a map can have.</summary>
static class MapEditorSizePrompt
{
    const int MaxDigits = 6;
    const string NoSize = "请输入有效整数尺寸";

    static readonly (int Width, int Height)[] Presets = [(128, 96), (256, 128), (512, 256), (2560, 512)];

    public static void Show(SceneObject screen, int currentWidth, int currentHeight, Action<int, int> onConfirm)
    {
        var prompt = new MapEditorOverlay(screen, "MapEditorSizePromptCanvas");
        var warning = prompt.Find<Label>("Warn");
        var widthInput = prompt.Find<InputField>("WidthInput");
        var heightInput = prompt.Find<InputField>("HeightInput");
        foreach (var input in new[] { widthInput, heightInput })
        {
            input.Kind = InputKind.Digits;
            input.Limit = MaxDigits;
            input.ValueChanged += _ => Warn();
        }

        Offer(currentWidth, currentHeight);
        widthInput.Activate();
        foreach (var (width, height) in Presets) prompt.Wire($"{width}×{height}", () => Offer(width, height));
        prompt.WireAnswers("应用", Apply);

        void Offer(int width, int height)
        {
            widthInput.Text = $"{width}";
            heightInput.Text = $"{height}";
        }

        (int Width, int Height)? Entered() =>
            int.TryParse(widthInput.Text, out int width) && int.TryParse(heightInput.Text, out int height)
            && width > 0 && height > 0 ? (width, height) : null;

        void Warn() => warning.Text = Entered() switch
        {
            null => NoSize,
            (var width, var height) when width < currentWidth || height < currentHeight => "缩小将裁切右上区域外的内容，请确认后应用",
            _ => "",
        };

        void Apply()
        {
            if (Entered() is not (var width, var height)) warning.Text = NoSize;
            else if (MapDocument.FaultOfDimensions(width, height) is { } fault) warning.Text = fault;
            else
            {
                prompt.Close();
                onConfirm(width, height);
            }
        }
    }
}
