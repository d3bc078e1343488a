namespace Thornveil;

/// <summary>A category of recipes: those whose product has one of its item tags.</summary>
public sealed record CraftingTagInfo : ITableRecord<CraftingTagInfo>
{
    const int SwitchedOff = -1;

    public int Id { get; init; }
    public string Name { get; init; } = "";
    public string Icon { get; init; } = "";
    public IReadOnlyList<ItemData.ItemTagType> TagIds { get; init; } = [];

    public bool Holds(ItemData item) => Id != SwitchedOff && TagIds.Contains(item.Tag);

    public static CraftingTagInfo Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        Name = row["name"].Text,
        Icon = row["icon"].Text,
        TagIds = row["tag"].List(entry => entry.Enum<ItemData.ItemTagType>()),
    };
}

public sealed record CraftingSubTagInfo(int TagId, int SubId, string Name);

public sealed class CraftingTagInfoProvider() : TableProvider<CraftingTagInfo>("CraftingTagData");

public sealed class AlchemyTagInfoProvider() : TableProvider<CraftingTagInfo>("AlchemyTagData");

public sealed class CraftingSubTagInfoProvider : XmlInfoProvider
{
    List<CraftingSubTagInfo> list = [];

    public override void Init() => list = TableFile.Read("CraftingSubTagData",
        row => new CraftingSubTagInfo(row["tagId"].Int(), row["subId"].Int(), row["name"].Text));

    public override void Dispose() => list = [];

    public List<CraftingSubTagInfo> GetByTagId(int tagId) => list.FindAll(sub => sub.TagId == tagId);
}
