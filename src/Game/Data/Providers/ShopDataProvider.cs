namespace Thornveil;

/// <summary>One offer of a shop.</summary>
public sealed record ShopData : ITableRecord<ShopData>
{
    public int Id { get; init; }
    public int Cost { get; init; }
    public int Limit { get; init; }
    public string Sale { get; init; } = "";
    public string Icon { get; init; } = "";
    public string Name { get; init; } = "";
    public string Desc { get; init; } = "";
    public IReadOnlyList<ItemAmount> Items { get; init; } = [];

    public static ShopData Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        Cost = row["cost"].Int(),
        Limit = row["limit"].Int(),
        Sale = row["sale"].Text,
        Icon = row["icon"].Text,
        Name = row["name"].Text,
        Desc = row["desc"].Text,
        Items = row.Optional("items").List(ItemAmount.Parse),
    };
}

public abstract class ShopDataProvider(string tableName) : XmlInfoProvider
{
    Table<ShopData> offers = Table<ShopData>.Empty;

    public override void Init() => offers = Table<ShopData>.Load(tableName);

    public override void Dispose() => offers = Table<ShopData>.Empty;

    public ShopData? Get(int id) => offers.TryGetValue(id, out var offer) ? offer : null;

    public ShopData[] GetWholeList() => [.. offers.Values];
}

public sealed class LvShopDataProvider() : ShopDataProvider("LvShopData");

public sealed class MatShopDataProvider() : ShopDataProvider("MatShopData");
