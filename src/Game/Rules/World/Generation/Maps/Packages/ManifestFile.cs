using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Thornveil.MapEditor;

/// <summary>"manifest.json". Unknown keys are ignored; a missing key has the value of a new manifest.</summary>
static class ManifestFile
{
    const char ByteOrderMark = '\uFEFF';

    static readonly JsonSerializerOptions Format = new()
    {
        IncludeFields = true,
        WriteIndented = true,
        NewLine = "\n",
        RespectNullableAnnotations = true,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, // Chinese names stay readable.
    };

    public static byte[] Write(MapPackageManifest manifest) => JsonSerializer.SerializeToUtf8Bytes(manifest, Format);

    public static MapPackageManifest Read(byte[] bytes)
    {
        var manifest = Parse(bytes);
        if (manifest.schemaVersion != MapEditorConstants.SchemaVersion)
            throw new InvalidDataException($"不支持的地图版本: {manifest.schemaVersion}");
        MapDocument.ValidateDimensions(manifest.width, manifest.height);
        if (manifest.displayName.Length > MapEditorConstants.MaxNameLength) throw new InvalidDataException("地图名称过长");
        return manifest;
    }

    /// <summary>Without asking whether this game can open the map.</summary>
    public static MapPackageManifest Parse(byte[] bytes)
    {
        string json = Encoding.UTF8.GetString(bytes).TrimStart(ByteOrderMark);
        var manifest = string.IsNullOrWhiteSpace(json) ? null : JsonSerializer.Deserialize<MapPackageManifest>(json, Format);
        return manifest ?? throw new InvalidDataException("manifest.json 无法解析");
    }
}
