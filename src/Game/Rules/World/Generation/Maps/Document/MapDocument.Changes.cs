using static Thornveil.MapEditor.MapEditorConstants;

namespace Thornveil.MapEditor;

// Changes are tracked by chunks of 32 x 32 cells, so that a viewer redraws only what is new.
public sealed partial class MapDocument
{
    readonly HashSet<int> dirtyChunks = [];
    readonly int[] chunkVersions;

    /// <summary>Raised with a chunk's index when it turns dirty: once for a whole brush stroke.</summary>
    public event Action<int>? ChunkChanged;

    public int ChunkColumns => (Width + ChunkSize - 1) / ChunkSize;
    public int ChunkRows => (Height + ChunkSize - 1) / ChunkSize;
    public IReadOnlyCollection<int> DirtyChunks => dirtyChunks;

    /// <summary>The document differs from what was last read or saved.</summary>
    public bool IsDirty { get; private set; }

    public int GetChunkIndex(int i, int j) =>
        Contains(i, j) ? i / ChunkSize * ChunkColumns + j / ChunkSize : throw new ArgumentOutOfRangeException("i,j");

    /// <summary>The first cell of a chunk and its size; those at the top and right edges are smaller.</summary>
    public (int I, int J, int Rows, int Columns) GetChunkBounds(int chunkIndex)
    {
        int i = CheckedChunk(chunkIndex) / ChunkColumns * ChunkSize, j = chunkIndex % ChunkColumns * ChunkSize;
        return (i, j, Math.Min(ChunkSize, Height - i), Math.Min(ChunkSize, Width - j));
    }

    public int GetChunkVersion(int chunkIndex) => chunkVersions[CheckedChunk(chunkIndex)];

    public void MarkChunkDirty(int chunkIndex)
    {
        chunkVersions[CheckedChunk(chunkIndex)]++;
        IsDirty = true;
        if (dirtyChunks.Add(chunkIndex)) ChunkChanged?.Invoke(chunkIndex);
    }

    public void MarkAllDirty()
    {
        for (int chunk = 0; chunk < chunkVersions.Length; chunk++) MarkChunkDirty(chunk);
    }

    /// <summary>A viewer has shown this version of the chunk. One that has changed again stays dirty.</summary>
    public void AcknowledgeWorldSync(int chunkIndex, int expectedVersion)
    {
        if ((uint)chunkIndex < chunkVersions.Length && chunkVersions[chunkIndex] == expectedVersion)
            dirtyChunks.Remove(chunkIndex);
    }

    public int[] ConsumeDirtyChunks()
    {
        int[] taken = [.. dirtyChunks];
        dirtyChunks.Clear();
        return taken;
    }

    public void ClearDirty()
    {
        dirtyChunks.Clear();
        IsDirty = false;
    }

    /// <summary>For changes of the sparse data, which belong to no chunk.</summary>
    public void MarkMetadataDirty() => IsDirty = true;

    public void TouchModifiedTime()
    {
        Manifest.modifiedUtcTicks = DateTime.UtcNow.Ticks;
        IsDirty = true;
    }

    int CheckedChunk(int chunkIndex) =>
        (uint)chunkIndex < chunkVersions.Length ? chunkIndex : throw new ArgumentOutOfRangeException(nameof(chunkIndex));
}
