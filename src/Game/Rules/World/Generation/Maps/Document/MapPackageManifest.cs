using System.Text.Json.Serialization;

namespace Thornveil.MapEditor;

public enum MapWorkType : byte
{
    FullWorld = 1,

    /// <summary>A piece that is inserted into worlds.</summary>
    Section = 2,
}

/// <summary>Who a map is. The fields are the keys of "manifest.json", in their order there.</summary>
public sealed record MapPackageManifest
{
    public const int NoSpawn = -1;

    public int schemaVersion = MapEditorConstants.SchemaVersion;
    public string workGuid = "";
    public string displayName = "";
    public string author = "";
    public MapWorkType workType;
    public int width;
    public int height;
    public int spawnI = NoSpawn;
    public int spawnJ = NoSpawn;
    public string gameVersion = "";
    public long createdUtcTicks;
    public long modifiedUtcTicks;
    public string cellsSha256 = "";
    public string objectsSha256 = "";

    /// <summary>The package this map was loaded from or saved to, without extension.</summary>
    [JsonIgnore]
    public string packageFileName = "";
}
