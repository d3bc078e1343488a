namespace Thornveil;

/// <summary>Where and when a species appears by itself; the id is that of the creature.</summary>
public sealed record NatureCreateData : ITableRecord<NatureCreateData>
{
    const int Difficulties = 4;

    public int Id { get; init; }

    /// <summary>Bit n stands for biome type n - 1; no bit at all for everywhere.</summary>
    public uint BiomeMask { get; init; }

    /// <summary>The first day on which it appears, for the difficulties 1 to 4.</summary>
    public IReadOnlyList<int> CreateDayLimits { get; init; } = [];

    /// <summary>0 at any time, 1 by day, 2 by night.</summary>
    public int DayType { get; init; }

    /// <summary>1 on the ground, 2 in water, 3 in lava, otherwise anywhere.</summary>
    public int SpecialType { get; init; }

    public int MaxCreateNum { get; init; }

    /// <summary>The same for the difficulties 1 and 2, where a row may let fewer live at once.</summary>
    public int MaxCreateNumWhenEasy { get; init; }

    /// <summary>The free columns and rows that it needs.</summary>
    public Vector2 UnitSpaceSize { get; init; }

    public int MaxAt(int difficulty) => difficulty is 1 or 2 ? MaxCreateNumWhenEasy : MaxCreateNum;

    /// <param name="biomeId">The biome type plus one.</param>
    public bool CanSpawnInBiome(int biomeId) => BiomeMask == 0 || (BiomeMask & BitOf(biomeId)) != 0;

    public static NatureCreateData Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        BiomeMask = ParseBiomeMask(row["biomeId"]),
        CreateDayLimits = ParseDayLimits(row["createDayLimit"]),
        DayType = row["dayType"].Int(),
        SpecialType = row["specialType"].Int(),
        MaxCreateNum = row["maxCreateNum"].Int(),
        MaxCreateNumWhenEasy = row.Optional("maxCreateNumWhenEasy").IntOr(row["maxCreateNum"].Int()),
        UnitSpaceSize = row["unitSpaceSize"].Pair(),
    };

    static uint ParseBiomeMask(TableCell cell)
    {
        int[] biomes = cell.Ints();
        return biomes.Contains(0) ? 0 : biomes.Aggregate(0u, (mask, biome) => mask | BitOf(biome));
    }

    static uint BitOf(int biomeId) => biomeId is >= 1 and <= 31 ? 1u << biomeId : 0;

    static int[] ParseDayLimits(TableCell cell) =>
        cell.Ints() is { Length: >= Difficulties } days ? days[..Difficulties] : throw cell.Fault($"needs {Difficulties} days");
}
