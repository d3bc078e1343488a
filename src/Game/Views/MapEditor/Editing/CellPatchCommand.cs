namespace Thornveil.MapEditor;

public readonly record struct MapCellPatch(int index, MapCell before, MapCell after);

/// <summary>Painted tiles, walls and liquids.</summary>
public sealed class CellPatchCommand(string? name, MapCellPatch[] patches) : IMapEditCommand
{
    const int BytesPerPatch = sizeof(int) + 2 * MapEditorConstants.CellByteCount;

    public string Name { get; set; } = name ?? "编辑格子";
    public IReadOnlyList<MapCellPatch> Patches => patches;
    public int Count => patches.Length;
    public int EstimatedBytes => BytesPerPatch * patches.Length;

    public void Execute(MapDocument document)
    {
        foreach (var patch in patches) document.SetCellByIndex(patch.index, patch.after);
    }

    public void Undo(MapDocument document)
    {
        for (int n = patches.Length - 1; n >= 0; n--) document.SetCellByIndex(patches[n].index, patches[n].before);
    }
}

/// <summary>
/// Gathers one gesture, a stroke or a fill. The document changes at once, so the finished command is recorded with
/// <see cref="MapCommandStack.PushExecuted"/> and not executed again.
/// </summary>
public sealed class CellPatchBuilder(MapDocument document)
{
    readonly Dictionary<int, MapCellPatch> patches = [];

    public int Count => patches.Count;

    /// <summary>False outside the map.</summary>
    public bool SetCell(int i, int j, MapCell after)
    {
        if (!document.Contains(i, j)) return false;
        int index = document.GetIndex(i, j);
        var before = patches.TryGetValue(index, out var earlier) ? earlier.before : document.GetCell(i, j);
        patches[index] = new(index, before, after);
        document.SetCell(i, j, after);
        return true;
    }

    /// <summary>Cells that were painted and painted back are left out.</summary>
    public CellPatchCommand Build(string? name) =>
        new(name, [.. patches.Values.Where(patch => patch.before != patch.after).OrderBy(patch => patch.index)]);
}
