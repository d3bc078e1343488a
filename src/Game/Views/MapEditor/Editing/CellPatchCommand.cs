using System.Collections;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static System.Runtime.CompilerServices.MethodImplOptions;

namespace Thornveil.MapEditor;

public readonly record struct MapCellPatch(int index, MapCell before, MapCell after);

/// <summary>
/// Painted tiles, walls and liquids. The loops over a fill's cells are optimized from the start, here and in the builder: they
/// run too seldom for the runtime to do it in time.
/// </summary>
public sealed class CellPatchCommand(string? name, List<MapCellPatch> patches) : IMapEditCommand
{
    const int BytesPerPatch = sizeof(int) + 2 * MapEditorConstants.CellByteCount;

    public string Name { get; set; } = name ?? "编辑格子";
    public IReadOnlyList<MapCellPatch> Patches => patches;
    public int Count => patches.Count;
    public int EstimatedBytes => BytesPerPatch * patches.Count;

    [MethodImpl(AggressiveOptimization)]
    public void Execute(MapDocument document)
    {
        foreach (var patch in patches) document.SetCellByIndex(patch.index, patch.after);
    }

    [MethodImpl(AggressiveOptimization)]
    public void Undo(MapDocument document)
    {
        for (int n = patches.Count - 1; n >= 0; n--) document.SetCellByIndex(patches[n].index, patches[n].before);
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
    readonly List<MapCellPatch> touched = [];
    bool isInOrder = true;

    public int Count => touched.Count;

    /// <summary>False outside the map.</summary>
    [MethodImpl(AggressiveOptimization)]
    public bool SetCell(int i, int j, MapCell after)
    {
        if (!document.Contains(i, j)) return false;
        int index = document.GetIndex(i, j);
        isInOrder &= touched.Count == 0 || touched[^1].index <= index;
        if (!isTouched[index]) touched.Add(new(index, document.GetCellByIndex(index), after));
        isTouched[index] = true;
        document.SetCell(i, j, after);
        return true;
    }

    /// <summary>Changes every cell of a box, as far as that lies in the map.</summary>
    [MethodImpl(AggressiveOptimization)]
    public void Repaint(MapBox box, Func<MapCell, MapCell> paint)
    {
        var (min, max) = box;
        touched.EnsureCapacity(Count + (int)(box.Area.Width * box.Area.Height));
        for (int i = Math.Max(0, min.I); i <= Math.Min(max.I, document.Height - 1); i++)
            for (int j = Math.Max(0, min.J); j <= Math.Min(max.J, document.Width - 1); j++)
                SetCell(i, j, paint(document.GetCell(i, j)));
    }

    /// <summary>Ends the gathering. Cells that were painted and painted back are left out.</summary>
    [MethodImpl(AggressiveOptimization)]
    public CellPatchCommand Build(string? name)
    {
        var patches = CollectionsMarshal.AsSpan(touched);
        int kept = 0;
        foreach (var patch in patches)
        {
            var after = document.GetCellByIndex(patch.index);
            if (after != patch.before) patches[kept++] = patch with { after = after };
        }
        touched.RemoveRange(kept, touched.Count - kept);

        // A fill has reserved space for its whole box, however little it changed.
        touched.TrimExcess();
        if (!isInOrder) touched.Sort(static (a, b) => a.index - b.index);
        return new(name, touched);
    }
}
