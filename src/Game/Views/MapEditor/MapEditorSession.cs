using System.Diagnostics.CodeAnalysis;
using Engine.Time;
using static Thornveil.MapEditor.MapEditorSessionState;

namespace Thornveil.MapEditor;

public enum MapEditorSessionState { None, InitializingWorld, ApplyingDocument, Editing, Previewing, Closing, Failed }

/// <summary>The open map, its history and the world that shows it. This file: from opening it to editing.</summary>
public sealed partial class MapEditorSession(MapEditorRepository repository)
{
    /// <summary>While a map opens nothing is drawn yet, so more chunks fit into a frame.</summary>
    const int ApplyChunksPerFrame = 8, OpeningChunksPerFrame = 32;

    /// <summary>A frame takes no further chunk once it has this many cells to draw anew.</summary>
    const int RedrawsPerFrame = 1024;

    const float ShareOfTheGrid = 0.55f;

    readonly Queue<int> waitingChunks = [];
    MapEditorWorldAdapter? worldAdapter;
    bool areObjectsWaiting;
    long openingFrame;

    public event Action<MapEditorSessionState>? StateChanged;

    /// <summary>Of opening, from 0 to 1.</summary>
    public event Action<float>? ProgressChanged;

    public MapEditorRepository Repository => repository;
    public MapCommandStack CommandStack { get; } = new();
    public MapDocument? Document { get; private set; }

    /// <summary>Each document gets a world of its own, in the frame after it was opened.</summary>
    public MapEditorWorldHost? WorldHost { get; private set; }

    public string? LastError { get; private set; }
    public string? LastResizeSummary { get; private set; }

    public MapEditorSessionState State
    {
        get;
        private set
        {
            field = value;
            StateChanged?.Invoke(value);
        }
    }

    public void Begin(MapDocument document)
    {
        if (State is not (None or Failed)) throw new InvalidOperationException("地图编辑器会话已经开始");
        Replace(document);
    }

    /// <summary>One frame, with the part of the map that is seen.</summary>
    public void Update(Rect view)
    {
        // Showing the editor's screen, each step of opening and the first picture all get frames of their own.
        bool isOpening = State is InitializingWorld or ApplyingDocument;
        if (isOpening && Clock.Frame > openingFrame) GoOnOpening(Document!);
        GoOnSaving();
        if (isOpening) return;

        // A frame that shows a large change has enough to do.
        bool isBusy = waitingChunks.Count > ApplyChunksPerFrame;
        if (State == Editing && !isBusy && Clock.UnscaledElapsed >= nextAutosaveTime) BeginAutosave();
        if (State is not (Editing or Previewing)) return;
        CatchUp(ApplyChunksPerFrame, RedrawsPerFrame);
        WorldHost!.Update(view, Clock.UnscaledDelta);
    }

    /// <summary>Does a whole step of the history at once.</summary>
    public void Execute(IMapEditCommand command)
    {
        CommandStack.Execute(command, Document);
        ShowChanges();
    }

    /// <summary>Makes one step of the history of what a gesture has done already.</summary>
    internal void Record(MapGesture gesture, string name)
    {
        CommandStack.RecordExecuted(gesture.Build(name));
        ShowChanges(withObjects: gesture.HasChangedObjects);
    }

    public bool TryUndo() => State == Editing && CommandStack.TryUndo(Document) && ShowChanges();

    public bool TryRedo() => State == Editing && CommandStack.TryRedo(Document) && ShowChanges();

    /// <summary>Has the world take over what has changed in the document; false while there is none to edit.</summary>
    public bool ShowChanges(bool withObjects = true)
    {
        if (State != Editing) return false;
        foreach (int chunk in Document!.ConsumeDirtyChunks().Except(waitingChunks)) waitingChunks.Enqueue(chunk);
        areObjectsWaiting |= withObjects;
        return true;
    }

    /// <summary>A large change reaches the world over several frames, unless somebody needs it there at once.</summary>
    public void CatchUp(int maxChunks = int.MaxValue, int maxRedraws = int.MaxValue)
    {
        for (; maxChunks > 0 && maxRedraws > 0 && waitingChunks.TryDequeue(out int chunk); maxChunks--)
            maxRedraws -= worldAdapter!.ApplyChunk(chunk);
        if (waitingChunks.Count > 0 || !areObjectsWaiting) return;
        areObjectsWaiting = false;
        worldAdapter!.ApplyObjects();
    }

    /// <summary>The history cannot outlive a new size, because it knows cells by their index.</summary>
    public bool TryResize(int width, int height, [NotNullWhen(false)] out string? error)
    {
        LastResizeSummary = null;
        error = State == Editing ? MapDocument.FaultOfDimensions(width, height) : "编辑器尚未就绪，无法修改尺寸";
        if (error is not null) return false;
        if (width == Document!.Width && height == Document.Height) return true;

        var resized = MapDocument.CloneResized(Document, width, height);
        string losses = resized.HasDroppedContent ? $"；{resized.BuildDropSummary()}；撤销记录已清空" : "，撤销记录已清空";
        LastResizeSummary = $"地图尺寸已改为 {width}×{height}{losses}";
        Replace(resized.Document);
        return true;
    }

    /// <summary>A preview is a check that a world could take the map, and a clean look at it. Nothing is played.</summary>
    public bool EnterPreview(out string error)
    {
        error = "编辑器尚未就绪";
        if (State != Editing || !MapDocumentRuntimeHydrator.TryPrepare(Document, out _, out error)) return false;
        State = Previewing;
        return true;
    }

    public void ExitPreview()
    {
        if (State == Previewing) State = Editing;
    }

    void Replace(MapDocument? document)
    {
        FinishWriting();
        WorldHost?.Dispose();
        WorldHost = null;
        worldAdapter = null;
        waitingChunks.Clear();
        CommandStack.Clear();
        LastError = null;
        Document = document;
        openingFrame = Clock.Frame;
        spareCells = document is null ? null : Task.Run(document.CloneCells);
        State = document is null ? None : InitializingWorld;
    }

    void GoOnOpening(MapDocument document)
    {
        try
        {
            if (State == InitializingWorld) BuildWorld(document);
            else ApplyNextChunks(document);
        }
        catch (Exception failure)
        {
            LastError = failure.ToString();
            Debug.LogError($"[MapEditor] {LastError}");
            State = Failed;
        }
    }

    void BuildWorld(MapDocument document)
    {
        WorldHost ??= new(document.Width, document.Height);
        if (!WorldHost.TryAttachGrid()) return;
        worldAdapter = new(WorldHost, document);
        for (int chunk = 0; chunk < document.ChunkRows * document.ChunkColumns; chunk++) waitingChunks.Enqueue(chunk);
        areObjectsWaiting = true;
        State = ApplyingDocument;
        ProgressChanged?.Invoke(ShareOfTheGrid);
    }

    void ApplyNextChunks(MapDocument document)
    {
        CatchUp(OpeningChunksPerFrame);
        float shareLeft = (float)waitingChunks.Count / (document.ChunkRows * document.ChunkColumns);
        ProgressChanged?.Invoke(float.Lerp(1, ShareOfTheGrid, shareLeft));
        if (waitingChunks.Count == 0) State = Editing;
    }
}
