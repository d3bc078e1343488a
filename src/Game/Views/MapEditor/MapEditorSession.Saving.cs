using Engine.Storage;
using Engine.Time;
using static Thornveil.MapEditor.MapEditorConstants;

namespace Thornveil.MapEditor;

// Saving takes only a map that makes sense. An automatic save takes any, so that no work is lost meanwhile.
public sealed partial class MapEditorSession
{
    double nextAutosaveTime = Clock.UnscaledElapsed + AutosaveIntervalSeconds;

    /// <summary>Whoever else writes waits for it: the newer file wins, so an older map must not be written last.</summary>
    Task autosaving = Task.CompletedTask;

    /// <summary>For the copy that is written. Fresh memory is slow, so another thread gets it ready on opening.</summary>
    Task<MapCell[]>? spareCells;

    /// <summary>Returns why the map was refused, or null. What the disk refuses is thrown.</summary>
    public string? Save()
    {
        if (Document is not { } document) return "当前没有可保存的地图";
        if (MapDocumentValidator.Validate(document) is { IsValid: false } verdict) return verdict.Summary;

        if (document.Markers.Find(marker => marker.type == MapMarkerType.SpawnPoint) is { } spawn)
        {
            document.Manifest.spawnI = spawn.i;
            document.Manifest.spawnJ = spawn.j;
        }
        autosaving.Wait();
        Repository.Save(document, MapThumbnailGenerator.GeneratePng(document));
        nextAutosaveTime = Clock.UnscaledElapsed + AutosaveIntervalSeconds;
        return null;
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
        autosaving.Wait();
        return Document is not { IsDirty: true } document || TryWriteAutosave(document);
    }

    /// <summary>A whole world takes many frames to write, so another thread writes a copy of it.</summary>
    public void BeginAutosave()
    {
        if (Document is not { IsDirty: true } document || !autosaving.IsCompleted) return;
        var copy = document.CloneInto(spareCells!.Result);
        autosaving = Task.Run(() => TryWriteAutosave(copy));
        nextAutosaveTime = Clock.UnscaledElapsed + AutosaveIntervalSeconds;

        // Scripted frames must not depend on the speed of the disk.
        if (Clock.IsScripted) autosaving.Wait();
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
            LastError = $"保存失败：{failure.Message}";
            return SaveAutosave();
        }
    }

    bool TryWriteAutosave(MapDocument document)
    {
        try
        {
            Repository.SaveAutosave(document);
            return true;
        }
        catch (Exception failure)
        {
            Debug.LogWarning($"[MapEditor] 自动保存失败: {failure.Message}");
            return false;
        }
    }

    /// <summary>The disk has refused, or what was written does not read back.</summary>
    internal static bool IsStorageFailure(Exception failure) => SafeFile.IsFailure(failure) || failure is InvalidDataException;
}
