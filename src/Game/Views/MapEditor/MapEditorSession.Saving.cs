using Engine.Storage;
using Engine.Time;
using static Thornveil.MapEditor.MapEditorConstants;

namespace Thornveil.MapEditor;

// Saving takes only a map that makes sense. An automatic save takes any, so that no work is lost meanwhile.
public sealed partial class MapEditorSession
{
    double nextAutosaveTime = Clock.UnscaledElapsed + AutosaveIntervalSeconds;

    /// <summary>Whoever else writes waits for it: the newer file wins, so an older map must not be written last.</summary>
    Task writing = Task.CompletedTask;

    /// <summary>For the copy that is written. Fresh memory is slow, so another thread gets it ready on opening.</summary>
    Task<MapCell[]>? spareCells;

    /// <summary>The manual save whose end has not been reported yet.</summary>
    Task<string?>? saving;

    /// <summary>The automatic save whose end has not been looked at yet.</summary>
    Task<string?>? autosaving;

    bool isSaveWanted;
    bool isAutosaveFailing;

    /// <summary>Of <see cref="BeginSave"/>: why the map or the disk has refused, or null.</summary>
    public event Action<string?>? SaveEnded;

    /// <summary>Why an automatic save has failed. Those that fail right after it are not reported.</summary>
    public event Action<string>? AutosaveFailed;

    /// <summary>At once. Returns why the map was refused, or null. What the disk refuses is thrown.</summary>
    public string? Save()
    {
        if (Document is not { } document) return "当前没有可保存的地图";
        FinishWriting();
        isSaveWanted = false;
        if (Write(document) is { } refusal) return refusal;
        OnSaved();
        return null;
    }

    /// <summary>Another thread saves a copy, once it is free. What is edited meanwhile is unsaved afterwards.</summary>
    public void BeginSave()
    {
        isSaveWanted = Document is not null && !writing.IsCompleted;
        if (isSaveWanted || Document is not { } document) return;

        FinishWriting();
        var copy = document.CloneInto(spareCells!.Result);
        document.ClearDirty();
        BeginWriting(saving = Task.Run(() => TryWrite(copy)));
    }

    /// <summary>False, with <see cref="LastError"/>, for a map that needs mending first or could not be kept anywhere.</summary>
    public bool CloseDocument(bool save)
    {
        if (save && !TrySaveForClosing()) return false;
        Replace(null);
        return true;
    }

    /// <summary>Leaves the editor for the title, unless the map was to be saved and could not be.</summary>
    public void Close(bool save)
    {
        if (State == MapEditorSessionState.Closing) return;
        if (save && !TrySaveForClosing())
        {
            Debug.LogError($"[MapEditor] 退出前保存失败: {LastError}");
            return;
        }

        State = MapEditorSessionState.Closing;
        MapEditorSceneLoader.ExitToPortal();
    }

    /// <summary>The editor goes, perhaps with the whole program: what is unsaved is found again at the next opening.</summary>
    public void ShutdownSession()
    {
        State = MapEditorSessionState.Closing;
        SaveAutosave();
        Replace(null);
    }

    /// <summary>At once, if anything is unsaved. False when the disk has refused.</summary>
    public bool SaveAutosave()
    {
        FinishWriting();
        return Document is not { IsDirty: true } document || TryWriteAutosave(document) is null;
    }

    /// <summary>A whole world takes many frames to write, so another thread writes a copy of it.</summary>
    public void BeginAutosave()
    {
        if (Document is not { IsDirty: true } document || !writing.IsCompleted) return;
        var copy = document.CloneInto(spareCells!.Result);
        BeginWriting(autosaving = Task.Run(() => TryWriteAutosave(copy)));
        PostponeAutosave();
    }

    void BeginWriting(Task task)
    {
        writing = task;

        // Scripted frames must not depend on the speed of the disk.
        if (Clock.IsScripted) Task.WaitAny(task);
    }

    void GoOnSaving()
    {
        if ((saving ?? autosaving) is { IsCompleted: true }) FinishWriting();
        if (isSaveWanted) BeginSave();
    }

    void FinishWriting()
    {
        Task.WaitAny(writing);
        FinishAutosave();
        if (saving is not { } ended) return;
        saving = null;
        if (ended is { IsCompletedSuccessfully: true, Result: null }) OnSaved();
        else Document!.MarkMetadataDirty();
        SaveEnded?.Invoke(ended.GetAwaiter().GetResult());
    }

    void FinishAutosave()
    {
        if (autosaving is not { } ended) return;
        autosaving = null;
        bool hasFailedBefore = isAutosaveFailing;
        isAutosaveFailing = ended.Result is not null;
        if (ended.Result is { } reason && !hasFailedBefore) AutosaveFailed?.Invoke(reason);
    }

    void OnSaved()
    {
        isAutosaveFailing = false;
        PostponeAutosave();
    }

    void PostponeAutosave() => nextAutosaveTime = Clock.UnscaledElapsed + AutosaveIntervalSeconds;

    string? Write(MapDocument document)
    {
        if (MapDocumentValidator.Validate(document) is { IsValid: false } verdict) return verdict.Summary;
        if (document.Markers.Find(marker => marker.type == MapMarkerType.SpawnPoint) is { } spawn)
        {
            document.Manifest.spawnI = spawn.i;
            document.Manifest.spawnJ = spawn.j;
        }
        Repository.Save(document, MapThumbnailGenerator.GeneratePng(document));
        return null;
    }

    string? TryWrite(MapDocument document)
    {
        try
        {
            return Write(document);
        }
        catch (Exception failure) when (IsStorageFailure(failure))
        {
            return $"保存失败：{ReasonOf(failure)}";
        }
    }

    bool TrySaveForClosing()
    {
        if (Document is null) return true;
        try
        {
            LastError = Save();
            if (LastError is not null) SaveAutosave();
            return LastError is null;
        }
        catch (Exception failure) when (IsStorageFailure(failure))
        {
            Debug.LogError($"[MapEditor] 返回作品列表时关闭文档失败: {failure.Message}");
            LastError = $"保存失败：{ReasonOf(failure)}";
            return SaveAutosave();
        }
    }

    /// <summary>Null, or why it has failed.</summary>
    string? TryWriteAutosave(MapDocument document)
    {
        try
        {
            Repository.SaveAutosave(document);
            return null;
        }
        catch (Exception failure)
        {
            Debug.LogWarning($"[MapEditor] 自动保存失败: {failure.Message}");
            return $"自动保存失败：{ReasonOf(failure)}";
        }
    }

    /// <summary>In words for the player. The system's own are English; the log has them.</summary>
    internal static string ReasonOf(Exception failure) => failure switch
    {
        _ when SafeFile.IsDiskFull(failure) => "磁盘已满",
        UnauthorizedAccessException => "没有读写文件的权限",
        _ => failure.Message,
    };

    /// <summary>The disk has refused, or what was written does not read back.</summary>
    internal static bool IsStorageFailure(Exception failure) => SafeFile.IsFailure(failure) || failure is InvalidDataException;
}
