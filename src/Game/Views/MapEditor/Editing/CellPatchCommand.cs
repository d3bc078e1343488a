using System.Collections;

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
    // A bit for each cell of the map, because a dictionary takes too long for a large fill.
    readonly BitArray isTouched = new(document.CellCount);
    readonly List<(int Index, MapCell Before)> touched = [];
    bool isInOrder = true;

    public int Count => touched.Count;

    /// <summary>False outside the map.</summary>
    public bool SetCell(int i, int j, MapCell after)
    {
        if (!document.Contains(i, j)) return false;
        int index = document.GetIndex(i, j);
        isInOrder &= touched.Count == 0 || touched[^1].Index <= index;
        if (!isTouched[index]) touched.Add((index, document.GetCellByIndex(index)));
        isTouched[index] = true;
        document.SetCell(i, j, after);
        return true;
    }

    /// <summary>Cells that were painted and painted back are left out.</summary>
    public CellPatchCommand Build(string? name)
    {
        var patches = new List<MapCellPatch>(touched.Count);
        foreach (var (index, before) in touched)
            if (document.GetCellByIndex(index) is var after && after != before) patches.Add(new(index, before, after));
        if (!isInOrder) patches.Sort(static (a, b) => a.index - b.index);
        return new(name, [.. patches]);
    }
}
