using static Thornveil.MapEditor.MapEditorConstants;

namespace Thornveil.MapEditor;

/// <summary>
/// One map in memory: a rectangle of cells, row 0 at the bottom, and the sparse data that only some cells carry.
/// The editor changes it, packages store it, and the generator inserts it into new worlds.
/// </summary>
public sealed partial class MapDocument
{
    readonly MapCell[] cells;

    public MapDocument(MapPackageManifest manifest) : this(manifest, storage: null) { }

    MapDocument(MapPackageManifest manifest, MapCell[]? storage)
    {
        ArgumentNullException.ThrowIfNull(manifest);
        ValidateDimensions(manifest.width, manifest.height);
        if (manifest.workGuid == "") manifest.workGuid = NewGuid();
        manifest.schemaVersion = Math.Max(manifest.schemaVersion, SchemaVersion);

        Manifest = manifest;
        cells = storage ?? new MapCell[Width * Height];
        chunkVersions = new int[ChunkColumns * ChunkRows];
    }

    public MapPackageManifest Manifest { get; set; }
    public int Width => Manifest.width;
    public int Height => Manifest.height;
    public int CellCount => cells.Length;

    /// <summary>By cell index.</summary>
    public OrderedDictionary<int, TileExtraSnapshot> Extras { get; } = [];

    /// <summary>By the index of the root cell.</summary>
    public OrderedDictionary<int, MultiTileSnapshot> MultiTiles { get; } = [];

    public List<MapEntitySnapshot> Entities { get; } = [];
    public List<MapMarker> Markers { get; } = [];

    public static MapDocument Create(string? displayName, string? author, MapWorkType workType, int width, int height)
    {
        long now = DateTime.UtcNow.Ticks;
        return new(new MapPackageManifest
        {
            displayName = string.IsNullOrEmpty(displayName) ? "未命名地图" : displayName,
            author = author ?? "",
            workType = workType,
            width = width,
            height = height,
            gameVersion = typeof(MapDocument).Assembly.GetName().Version!.ToString(3),
            createdUtcTicks = now,
            modifiedUtcTicks = now,
        });
    }

    /// <summary>An identity for a work, an entity or a marker.</summary>
    public static string NewGuid() => Guid.NewGuid().ToString("N");

    public static void ValidateDimensions(int width, int height)
    {
        if (FaultOfDimensions(width, MinHeight) is { } ofWidth) throw new MapSizeException(nameof(width), width, ofWidth);
        if (FaultOfDimensions(width, height) is { } ofHeight) throw new MapSizeException(nameof(height), height, ofHeight);
    }

    /// <summary>In words for the player; null for a size that a map can have.</summary>
    public static string? FaultOfDimensions(int width, int height)
    {
        if (width is < MinWidth or > MaxWidth) return "地图宽度超出允许范围";
        return height is < MinHeight or > MaxHeight ? "地图高度超出允许范围" : null;
    }

    public bool Contains(int i, int j) => (uint)i < Height && (uint)j < Width;

    public int GetIndex(int i, int j) =>
        Contains(i, j) ? i * Width + j : throw new ArgumentOutOfRangeException("i,j", $"格子坐标越界: ({i},{j})");

    public void GetCoordinates(int index, out int i, out int j) => (i, j) = Math.DivRem(Checked(index), Width);

    public MapCell GetCell(int i, int j) => cells[GetIndex(i, j)];

    public MapCell GetCellByIndex(int index) => cells[Checked(index)];

    /// <summary>False when the cell already holds this value.</summary>
    public bool SetCell(int i, int j, MapCell cell)
    {
        ref var stored = ref cells[GetIndex(i, j)];
        if (stored == cell) return false;
        stored = cell;
        MarkChunkDirty(GetChunkIndex(i, j));
        return true;
    }

    public bool SetCellByIndex(int index, MapCell cell)
    {
        GetCoordinates(index, out int i, out int j);
        return SetCell(i, j, cell);
    }

    /// <summary>For filling a document that nobody watches yet.</summary>
    public void SetCellWithoutDirty(int i, int j, MapCell cell) => cells[GetIndex(i, j)] = cell;

    /// <summary>
    /// Uncleared and row by row: a collection can interrupt neither clearing nor copying, and would hold the frame meanwhile.
    /// </summary>
    public MapCell[] CloneCells()
    {
        var clone = GC.AllocateUninitializedArray<MapCell>(CellCount);
        for (int first = 0; first < CellCount; first += Width) cells.AsSpan(first, Width).CopyTo(clone.AsSpan(first));
        return clone;
    }

    public bool HasSameCellsAs(MapDocument other) => cells.AsSpan().SequenceEqual(other.cells);

    public void CopyCellsTo(MapCell[]? destination)
    {
        if (destination?.Length != CellCount) throw new ArgumentException("目标数组长度必须与地图一致", nameof(destination));
        cells.CopyTo(destination, 0);
    }

    /// <summary>Takes the snapshots over as they are. Of two for one cell the later wins.</summary>
    public void ReplaceSparseData(IEnumerable<TileExtraSnapshot>? extras, IEnumerable<MultiTileSnapshot>? multiTiles,
        IEnumerable<MapEntitySnapshot>? entities, IEnumerable<MapMarker>? markers)
    {
        Extras.Clear();
        MultiTiles.Clear();
        Entities.Clear();
        Markers.Clear();

        foreach (var extra in extras ?? [])
        {
            ValidateCellIndex(extra.cellIndex);
            Extras[extra.cellIndex] = extra;
        }
        foreach (var multiTile in multiTiles ?? [])
        {
            ValidateCellIndex(multiTile.rootCellIndex);
            MultiTiles[multiTile.rootCellIndex] = multiTile;
        }
        Entities.AddRange(entities ?? []);
        Markers.AddRange(markers ?? []);
    }

    public void ValidateCellIndex(int index)
    {
        if (FaultOfCellIndex(index) is { } fault) throw new InvalidOperationException(fault);
    }

    internal string? FaultOfCellIndex(int index) => (uint)index < CellCount ? null : $"稀疏数据引用了越界格子: {index}";

    int Checked(int index) => (uint)index < CellCount ? index : throw new ArgumentOutOfRangeException(nameof(index));
}

/// <summary>Its message is shown to the player, and so goes without the English tail that its base would add.</summary>
public sealed class MapSizeException(string parameter, int value, string message)
    : ArgumentOutOfRangeException(parameter, value, null)
{
    public override string Message => message;
}
