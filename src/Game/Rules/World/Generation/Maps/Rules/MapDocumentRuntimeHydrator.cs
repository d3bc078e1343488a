using System.Diagnostics.CodeAnalysis;

namespace Thornveil.MapEditor;

/// <summary>An item or creature of a map with its envelope taken off.</summary>
public sealed record PreparedMapEntity(
    MapEntityKind kind, int typeId, float x, float y, bool flipX, byte[] runtimePayload, MapEntityRuntimeOptions options);

/// <summary>What a running world needs of a map besides its cells. It shares no bytes with the document.</summary>
public sealed record PreparedMapRuntimeData(List<PreparedMapEntity> entities, List<TileExtraSnapshot> extras);

/// <summary>The bridge from a document to a running world.</summary>
public static class MapDocumentRuntimeHydrator
{
    public static bool TryPrepare(
        MapDocument? document, [NotNullWhen(true)] out PreparedMapRuntimeData? prepared, out string error)
    {
        var verdict = MapDocumentValidator.Validate(document);
        error = verdict.Summary;
        prepared = verdict.IsValid
            ? new(document!.Entities.ConvertAll(Unwrap), [.. document.Extras.Values.Select(extra => extra.Copy())])
            : null;
        return prepared is not null;
    }

    /// <summary>Fills the chests and frames of a map whose first cell lies on the origin: all of them or none.</summary>
    public static bool TryApplyExtras(PreparedMapRuntimeData prepared, MapDocument sourceDocument, Cell origin, out string error)
    {
        error = prepared.extras.Find(extra => !CellOf(extra).Exists) is { } stray ? $"交互物附加数据平移后越界: {stray.cellIndex}" : "";
        if (error != "") return false;

        foreach (var extra in prepared.extras)
        {
            CellOf(extra).Add(new TileExtraDataComponent([.. extra.payload]));
            CellOf(extra).Remove<TileExtraDataChangeComponent>();
        }
        return true;

        Cell CellOf(TileExtraSnapshot extra) =>
            origin.Offset(extra.cellIndex / sourceDocument.Width, extra.cellIndex % sourceDocument.Width);
    }

    /// <summary>The validator has opened every envelope already, so this cannot fail.</summary>
    static PreparedMapEntity Unwrap(MapEntitySnapshot entity)
    {
        MapEntityPayloadCodec.TryDecode(entity.payload, out byte[]? record, out var options, out _);
        return new(entity.kind, entity.typeId, entity.x, entity.y, entity.flipX, record!, options);
    }
}
