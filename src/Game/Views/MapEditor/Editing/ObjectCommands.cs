namespace Thornveil.MapEditor;

/// <summary>
/// Where a record stands in its list. One that is taken out and put back returns to its place, so that undoing gives the same
/// package byte for byte.
/// </summary>
sealed class ListPlace
{
    int index = int.MaxValue;

    /// <summary>Takes out the one that was found, if any, and puts in the record, if it is wanted.</summary>
    public void Set<T>(IList<T> list, int found, bool isWanted, T record)
    {
        if (found >= 0)
        {
            index = found;
            list.RemoveAt(found);
        }
        if (isWanted) list.Insert(Math.Min(index, list.Count), record);
    }
}

/// <summary>Adds or removes the record of a multi-cell object; its cells are painted by another command.</summary>
public sealed class MultiTilePatchCommand(string name, MultiTileSnapshot snapshot, bool add) : IMapEditCommand
{
    readonly ListPlace place = new();

    public string Name { get; set; } = name;
    public int EstimatedBytes => 64 + sizeof(int) * snapshot.occupiedCellIndices.Count;

    public void Execute(MapDocument document) => Apply(document, add);

    public void Undo(MapDocument document) => Apply(document, !add);

    void Apply(MapDocument document, bool shouldAdd)
    {
        int root = snapshot.rootCellIndex;
        place.Set(document.MultiTiles, document.MultiTiles.IndexOf(root), shouldAdd, KeyValuePair.Create(root, snapshot));
        document.MarkMetadataDirty();
    }
}

/// <summary>Adds or removes an entity or a marker, known by its guid.</summary>
public sealed class ObjectPatchCommand : IMapEditCommand
{
    readonly MapEntitySnapshot? entity;
    readonly MapMarker? marker;
    readonly bool add;
    readonly ListPlace place = new();

    public ObjectPatchCommand(string name, MapEntitySnapshot entity, bool add)
    {
        Name = name;
        this.entity = entity;
        this.add = add;
    }

    public ObjectPatchCommand(string name, MapMarker marker, bool add)
    {
        Name = name;
        this.marker = marker;
        this.add = add;
    }

    public string Name { get; set; }
    public int EstimatedBytes => 256 + (entity?.payload.Length ?? 0);

    public void Execute(MapDocument document) => Apply(document, add);

    public void Undo(MapDocument document) => Apply(document, !add);

    void Apply(MapDocument document, bool shouldAdd)
    {
        if (entity is not null) Set(document.Entities, other => other.guid == entity.guid, shouldAdd, entity);
        if (marker is not null) Set(document.Markers, other => other.guid == marker.guid, shouldAdd, marker);
        document.MarkMetadataDirty();
    }

    /// <summary>A stranger's map may use a guid twice; then all that have it go.</summary>
    void Set<T>(List<T> list, Predicate<T> hasGuid, bool shouldAdd, T record)
    {
        int first = list.FindIndex(hasGuid);
        for (int last = list.FindLastIndex(hasGuid); last > first; last = list.FindLastIndex(hasGuid)) list.RemoveAt(last);
        place.Set(list, first, shouldAdd, record);
    }
}

/// <summary>Changes what a tile remembers. It keeps copies, because the editor changes extras in place.</summary>
public sealed class TileExtraPatchCommand(string? name, int cellIndex, TileExtraSnapshot? before, TileExtraSnapshot? after)
    : IMapEditCommand
{
    readonly TileExtraSnapshot? before = Clone(before), after = Clone(after);
    readonly ListPlace place = new();

    public string Name { get; set; } = name ?? "修改交互数据";
    public int EstimatedBytes => 64 + (before?.payload.Length ?? 0) + (after?.payload.Length ?? 0);

    public static TileExtraSnapshot? Clone(TileExtraSnapshot? value) => value?.Copy();

    public void Execute(MapDocument document) => Apply(document, after);

    public void Undo(MapDocument document) => Apply(document, before);

    void Apply(MapDocument document, TileExtraSnapshot? value)
    {
        var record = KeyValuePair.Create(cellIndex, Clone(value)!);
        place.Set(document.Extras, document.Extras.IndexOf(cellIndex), isWanted: value is not null, record);
        document.MarkMetadataDirty();
    }
}

/// <summary>The selected box follows what was moved with it, there and back.</summary>
public sealed class SelectionCommand(Action<MapBox> select, MapBox before, MapBox after) : IMapEditCommand
{
    public string Name { get; set; } = "移动选框";
    public int EstimatedBytes => 64;

    public void Execute(MapDocument document) => select(after);

    public void Undo(MapDocument document) => select(before);
}

/// <summary>Several commands as one step of the history.</summary>
public sealed class CompositeMapEditCommand(string name, params IMapEditCommand[] commands) : IMapEditCommand
{
    public string Name { get; set; } = name;
    public int EstimatedBytes => commands.Sum(command => command.EstimatedBytes);

    public void Execute(MapDocument document)
    {
        foreach (var command in commands) command.Execute(document);
    }

    public void Undo(MapDocument document)
    {
        for (int n = commands.Length - 1; n >= 0; n--) commands[n].Undo(document);
    }
}
