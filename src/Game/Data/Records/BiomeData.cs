namespace Thornveil;

/// <summary>The music and the climate of a biome; the id is the biome type.</summary>
public sealed record BiomeData : ITableRecord<BiomeData>
{
    public int Id { get; init; }
    public int Bgm { get; init; }
    public int Temperature { get; init; }

    public static BiomeData Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        Bgm = row["bgm"].Int(),
        Temperature = row["temperature"].Int(),
    };
}
