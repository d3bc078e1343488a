namespace Thornveil;

/// <summary>How a buff looks and what it is called.</summary>
public sealed record BuffData : ITableRecord<BuffData>
{
    public int Id { get; init; }
    public string IconUrl { get; init; } = "";

    /// <summary>The effect on the unit while the buff lasts.</summary>
    public int Effect { get; init; }

    public string Name { get; init; } = "";
    public string Desc { get; init; } = "";

    public static BuffData Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        IconUrl = row["iconUrl"].Text,
        Effect = row["effect"].Int(),
        Name = row.Optional("name").Text.Trim(),
        Desc = row.Optional("desc").Text.Trim(),
    };
}

/// <summary>The one or two numbers that the rule of a buff uses at one level.</summary>
public sealed record BuffLevelData : ITableRecord<BuffLevelData>
{
    const int IdsPerBuff = 1000;

    public int Id { get; init; }
    public int BuffId { get; init; }
    public int BuffLevel { get; init; }
    public float Value0 { get; init; }
    public float Value1 { get; init; }

    public static int GetId(int buffId, int buffLv) => buffId * IdsPerBuff + buffLv;

    public static BuffLevelData Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        BuffId = row["buffId"].Int(),
        BuffLevel = row["buffLevel"].Int(),
        Value0 = row["values"][0].FloatOr(0),
        Value1 = row["values"].Text.Contains(':') ? row["values"][1].Float() : 0,
    };
}
