namespace Thornveil;

/// <summary>Materials from the bag that become a product at once.</summary>
public abstract record Recipe
{
    public const int MaxInputs = 8;

    public int Id { get; init; }
    public ItemAmount Output { get; init; }
    public IReadOnlyList<ItemAmount> Inputs { get; init; } = [];
}

public sealed record CraftingInfo : Recipe, ITableRecord<CraftingInfo>
{
    /// <summary>It cannot be made by hand.</summary>
    public bool CraftingTable { get; init; }

    /// <summary>Its sub-category within the first three categories; 0 for none.</summary>
    public byte SubTag { get; init; }

    public CraftingGender Gender { get; init; }

    public static CraftingInfo Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        Output = ItemAmount.Parse(row["output"]),
        CraftingTable = row["craftingTable"].Flag(),
        SubTag = byte.TryParse(row.Optional("subTag").Text, out byte subTag) ? subTag : default,
        Gender = CraftingGenderUtil.Parse(row.Optional("gender").Text),
        Inputs = row["input"].List(ItemAmount.Parse),
    };
}

public sealed record AlchemyInfo : Recipe, ITableRecord<AlchemyInfo>
{
    public static AlchemyInfo Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        Output = ItemAmount.Parse(row["output"]),
        Inputs = row["input"].List(ItemAmount.Parse),
    };
}

public sealed class CraftingInfoProvider() : TableProvider<CraftingInfo>("CraftingData");

public sealed class AlchemyInfoProvider() : TableProvider<AlchemyInfo>("AlchemyData");
