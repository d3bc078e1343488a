namespace Thornveil;

/// <summary>A visual effect and its timing, in seconds.</summary>
public sealed record EffectData : ITableRecord<EffectData>
{
    public int Id { get; init; }

    /// <summary>How it turns while it follows a unit.</summary>
    public byte Rotation { get; init; }

    public float StopTime { get; init; }

    /// <summary>From stopping to removal.</summary>
    public float DelayDestroyTime { get; init; }

    /// <summary>No rule reads it: all idle effects are kept equally long.</summary>
    public float CacheTime { get; init; }

    public string PrefabUrl { get; init; } = "";

    public static EffectData Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        Rotation = row["rotation"].Byte(),
        StopTime = row["stopTime"].Float(),
        DelayDestroyTime = row["delayDestroyTime"].Float(),
        CacheTime = row["cacheTime"].Float(),
        PrefabUrl = row["prefabUrl"].Text,
    };
}
