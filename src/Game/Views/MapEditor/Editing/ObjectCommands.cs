namespace Thornveil.MapEditor;

/// <summary>Adds or removes the record of a multi-cell object; its cells are painted by another command.</summary>
public sealed class MultiTilePatchCommand(string name, MultiTileSnapshot snapshot, bool add) : IMapEditCommand
{
    public string Name { get; set; } = name;
    public int EstimatedBytes => 64 + sizeof(int) * snapshot.occupiedCellIndices.Count;

    public void Execute(MapDocument document) => Apply(document, add);

    public void Undo(MapDocument document) => Apply(document, !add);

    void Apply(MapDocument document, bool shouldAdd)
    {
        document.MultiTiles.Remove(snapshot.rootCellIndex);
        if (shouldAdd) document.MultiTiles.Add(snapshot.rootCellIndex, snapshot);
        document.MarkMetadataDirty();
    }
}

/// <summary>Adds or removes an entity or a marker, known by its guid.</summary>
public sealed class ObjectPatchCommand : IMapEditCommand
{
    readonly MapEntitySnapshot? entity;
    readonly MapMarker? marker;
    readonly bool add;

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
        if (entity is not null)
        {
            document.Entities.RemoveAll(other => other.guid == entity.guid);
            if (shouldAdd) document.Entities.Add(entity);
        }
        if (marker is not null)
        {
            document.Markers.RemoveAll(other => other.guid == marker.guid);
            if (shouldAdd) document.Markers.Add(marker);
        }
        document.MarkMetadataDirty();
    }
}

/// <summary>Changes what a tile remembers. It keeps copies, because the editor changes extras in place.</summary>
public sealed class TileExtraPatchCommand(string? name, int cellIndex, TileExtraSnapshot? before, TileExtraSnapshot? after)
    : IMapEditCommand
{
    readonly TileExtraSnapshot? before = Clone(before), after = Clone(after);

    public string Name { get; set; } = name ?? "修改交互数据";
    public int EstimatedBytes => 64 + (before?.payload.Length ?? 0) + (after?.payload.Length ?? 0);

    public static TileExtraSnapshot? Clone(TileExtraSnapshot? value) => value?.Copy();

    public void Execute(MapDocument document) => Apply(document, after);

    public void Undo(MapDocument document) => Apply(document, before);

    void Apply(MapDocument document, TileExtraSnapshot? value)
    {
        document.Extras.Remove(cellIndex);
        if (value is not null) document.Extras.Add(cellIndex, value.Copy());
        document.MarkMetadataDirty();
    }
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
