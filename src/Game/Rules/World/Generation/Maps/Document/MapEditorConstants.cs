namespace Thornveil.MapEditor;

/// <summary>The limits of a map and the folders of the player's works.</summary>
public static class MapEditorConstants
{
    public const int SchemaVersion = 1;
    public const int MinWidth = 3, MinHeight = 3;
    public const int MaxWidth = 2560, MaxHeight = 512;
    public const int ChunkSize = 32;
    public const int CellByteCount = 8;

    /// <summary>Each is placed by a click of its own and shown by a picture of its own.</summary>
    public const int MaxEntities = 10_000, MaxMarkers = 1000;

    /// <summary>Nobody reads more, and a stranger's may have millions of letters.</summary>
    public const int MaxNameLength = 1000;

    public const int MaxUndoSteps = 100;
    public const int MaxUndoBytes = 64 << 20;
    public const float AutosaveIntervalSeconds = 60;

    public const string RootFolderName = "MapEditor";
    public const string ExportsFolderName = "Exports";
    public const string AutosavesFolderName = "Autosaves";
    public const string ThumbnailsFolderName = "Thumbnails";
}
