using Engine.Input;
using Engine.Interface;
using Engine.Scene;
using static Thornveil.MapEditor.MapEditorSessionState;

namespace Thornveil.MapEditor;

/// <summary>The screen around the map. This file: the document and the bar above it.</summary>
public sealed partial class MapEditorEditorView : Behaviour
{
    const string Saved = "已保存";
    const float DimmedAlpha = 0.35f;

    public Label nameText = null!, sizeText = null!, coordinateText = null!, stateText = null!, brushSizeText = null!;
    public SceneObject loadingOverlay = null!, previewUnsupportedTip = null!, paletteContent = null!, paletteItemTemplate = null!;
    public Image progressBar = null!;
    public MapEditorCanvasInput canvasInput = null!;

    MapEditorSession session = null!;
    MapEditorCamera camera = null!;
    Action showWorkList = null!;

    MapEditorTools Tools => canvasInput.Tools;

    /// <summary>No dialog lies over it.</summary>
    bool IsOnTop => Object.Parent!.Children[^1] == Object;

    public void Initialize(MapEditorSession mapSession, MapEditorCamera editorCamera, Action goBack)
    {
        session = mapSession;
        camera = editorCamera;
        showWorkList = goBack;
        canvasInput.Initialize(new(session), camera);
        session.StateChanged += OnSessionStateChanged;
        session.ProgressChanged += ShowProgress;
        session.SaveEnded += OnSaveEnded;
        session.AutosaveFailed += ShowEditorTip;
        Tools.Refused += ShowRefusal;
        Tools.Inspected += Inspect;
        Tools.PickedUp += ShowPickedUp;

        nameText.Object.Wire(PromptRenameCurrentDocument);
        sizeText.Object.Wire(PromptResizeCurrentDocument);
        previewUnsupportedTip.Wire(() => previewUnsupportedTip.Active = false);
        Wire("TopBar/[CLK]Back", OnBack);
        Wire("TopBar/GridLaylot/[CLK]Undo", () => session.TryUndo());
        Wire("TopBar/GridLaylot/[CLK]Redo", () => session.TryRedo());
        Wire("TopBar/GridLaylot/[CLK]Preview", OnPreview);
        Wire("TopBar/GridLaylot/[CLK]Save", session.BeginSave);
        WireChoices();
    }

    public void ShowDocument(MapDocument document)
    {
        nameText.Text = document.Manifest.displayName;
        coordinateText.Text = "0, 0";
        previewUnsupportedTip.Active = false;
        ShowSize(document);
        SelectCategory(CategoryButtons[0]);
        Tools.SelectPaletteItem(Palette.GetItems(shownCategory!.Category).First());
    }

    protected override void OnUpdate()
    {
        if (session?.Document is not { } document) return;
        if (canvasInput.HoveredCell is { } cell && document.Contains(cell)) coordinateText.Text = $"{cell.J}, {cell.I}";
        if (document.IsDirty && stateText.Text == Saved) stateText.Text = $"{session.State}";
        ShowChoices();
        Dim("TopBar/GridLaylot/[CLK]Undo", unless: session.CommandStack.CanUndo);
        Dim("TopBar/GridLaylot/[CLK]Redo", unless: session.CommandStack.CanRedo);

        if (!IsOnTop || Tools.IsInGesture) return;
        if (Keyboard.Control) AnswerShortcuts();
        else AnswerArrows();
    }

    /// <summary>They nudge the selection. The view is moved by keys only for a developer.</summary>
    void AnswerArrows()
    {
        if (Tools.Tool is (MapEditorToolKind.Selection or MapEditorToolKind.MoveSelection) && Tools.Selection is not null)
            Tools.MoveSelection(Axis(Keyboard.WasStruck, Key.Down, Key.Up), Axis(Keyboard.WasStruck, Key.Left, Key.Right));
        else if (MapEditorCamera.AllowsKeyboardCameraMove)
            camera.Steer(new(Axis(Keyboard.IsDown, Key.Left, Key.Right), Axis(Keyboard.IsDown, Key.Down, Key.Up)));

        static int Axis(Func<Key, bool> counts, Key less, Key more) => (counts(more) ? 1 : 0) - (counts(less) ? 1 : 0);
    }

    void AnswerShortcuts()
    {
        if (Keyboard.WasStruck('Z')) session.TryUndo();
        if (Keyboard.WasStruck('Y')) session.TryRedo();
        if (Keyboard.WasPressed('S')) session.BeginSave();
    }

    static void ShowRefusal(string reason)
    {
        Debug.Log($"[MapEditor] {reason}");
        TipsManager.GetInstance().AddTips(reason);
    }

    void Wire(string path, Action action) => Object.Find(path)!.Wire(() =>
    {
        // A second finger can reach a button while the first is still painting.
        Tools.Interrupt();
        action();
    });

    void Dim(string path, bool unless) => Object.Find(path)!.GetOrAdd<OpacityGroup>().Alpha = unless ? 1 : DimmedAlpha;

    void ShowSize(MapDocument document)
    {
        sizeText.Text = $"{document.Width}×{document.Height}";
        camera.ResetTo(document);
        Tools.ForgetSelection();
    }

    void ShowEditorTip(string message)
    {
        previewUnsupportedTip.Active = true;
        previewUnsupportedTip.GetInChildren<Label>()!.Text = message;
    }

    void Inspect(MapPoint point)
    {
        if (MapEditorInteractionEditor.TryOpen(Object, session, Tools.SelectedPaletteItem, point)) return;
        if (Developer.IsOn) MapEditorCellPrompt.Show(Object, session, point);
    }

    void ShowProgress(float progress)
    {
        stateText.Text = $"{MathF.Round(progress * 100)}%";
        progressBar.FillAmount = progress;
    }

    void OnSessionStateChanged(MapEditorSessionState state)
    {
        if (state == InitializingWorld) progressBar.FillAmount = 0;
        loadingOverlay.Active = state is InitializingWorld or ApplyingDocument;
        stateText.Text = $"{state}";
    }

    void OnBack()
    {
        MapEditorPaletteButton.HideTip();
        if (session.CloseDocument(save: true)) showWorkList();
        else ShowEditorTip(session.LastError!);
    }

    void OnSaveEnded(string? error)
    {
        if (error is not null) ShowEditorTip(error);
        else
        {
            previewUnsupportedTip.Active = false;
            stateText.Text = Saved;
        }
    }

    void OnPreview()
    {
        if (!session.EnterPreview(out string error))
        {
            Debug.LogWarning($"[MapEditor] 无法试玩: {error}");
            ShowEditorTip($"无法试玩: {error}");
            return;
        }

        Object.Active = false;
        var overlay = new MapEditorOverlay(Object, "MapEditorPreviewOverlay");
        overlay.Wire("ExitPreview", () =>
        {
            overlay.Close();
            Object.Active = true;
            session.ExitPreview();
        });
    }

    void PromptRenameCurrentDocument() => MapEditorTextPrompt.Show(Object, "修改地图名称", nameText.Text, name =>
    {
        nameText.Text = session.Document!.Manifest.displayName = name;
        session.Document.TouchModifiedTime();
    });

    void PromptResizeCurrentDocument()
    {
        if (session.State != Editing) ShowEditorTip("地图加载中，请稍后再改尺寸");
        else MapEditorSizePrompt.Show(Object, session.Document!.Width, session.Document.Height, Resize);
    }

    void Resize(int width, int height)
    {
        if (!session.TryResize(width, height, out string? error)) ShowEditorTip(error);
        else if (session.LastResizeSummary is { } summary)
        {
            ShowSize(session.Document!);
            ShowEditorTip(summary);
        }
    }
}
