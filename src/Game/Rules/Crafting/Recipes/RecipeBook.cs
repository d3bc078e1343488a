using static Thornveil.ItemData;

namespace Thornveil;

/// <summary>The recipes that one player is offered, sorted into their categories.</summary>
public sealed class RecipeBook
{
    const int GearCategory = 4, SuppliesCategory = 5;

    readonly CraftingGenderUtil cuts = new(ConfigManager.Instance.ItemDataMap.Values);
    readonly CraftingGender player;
    readonly ILookup<int?, CraftingInfo> byCategory;

    public RecipeBook(CraftingGender player)
    {
        this.player = player;
        byCategory = XmlFacade.Instance.Get<CraftingInfoProvider>().GetWholeList()
            .Where(recipe => IsValid(recipe) && cuts.MatchesPlayer(recipe.Gender, ProductOf(recipe), player))
            .ToLookup(recipe => CategoryOf(ProductOf(recipe)));
    }

    /// <summary>The first category that holds the item's tag.</summary>
    public static int? CategoryOf(ItemData item) =>
        XmlFacade.Instance.Get<CraftingTagInfoProvider>().GetWholeList().FirstOrDefault(category => category.Holds(item))?.Id;

    /// <summary>What an alchemy table offers: the recipes of its first group.</summary>
    public static IEnumerable<AlchemyInfo> Brews()
    {
        var group = XmlFacade.Instance.Get<AlchemyTagInfoProvider>().GetWholeList().FirstOrDefault();
        return XmlFacade.Instance.Get<AlchemyInfoProvider>().GetWholeList()
            .Where(recipe => group?.Holds(ProductOf(recipe)) == true);
    }

    public static ItemData ProductOf(Recipe recipe) => Item(recipe.Output.ItemId);

    /// <summary>What can be made now comes first; within each half the table's order holds.</summary>
    /// <param name="subCategory">0 for all.</param>
    public IEnumerable<CraftingInfo> List(int category, int subCategory, bool atTable) => byCategory[category]
        .Where(recipe => (atTable || !recipe.CraftingTable) && MatchesSubFilter(recipe, category, subCategory))
        .OrderByDescending(recipe => Crafting.CanPay(recipe.Inputs));

    /// <summary>The player's own cut of an item that comes in two.</summary>
    public ItemData ForPlayer(int itemId) => cuts.ResolveForPlayer(Item(itemId), player);

    static ItemData Item(int itemId) => ConfigManager.Instance.GetItemDataByItemId(itemId);

    static bool MatchesSubFilter(CraftingInfo recipe, int category, int subCategory)
    {
        var product = ProductOf(recipe);
        return (category, subCategory) switch
        {
            (_, 0) or (GearCategory, > 7) => true,
            (GearCategory, 1) => product.Tag == ItemTagType.Weapon && !IsWandItem(product),
            (GearCategory, 2) => product.Tag == ItemTagType.Weapon && IsWandItem(product),
            (GearCategory, _) => product.Tag == ItemTagType.Hat + (byte)(subCategory - 3),
            (SuppliesCategory, _) => product.IsConsumable == (subCategory == 1),
            _ => recipe.SubTag == subCategory,
        };
    }

    static bool IsWandItem(ItemData item) =>
        item.NameKey.Contains("魔杖") || item.NameKey.Contains("法杖")
        || item.Icon.Contains("staff", StringComparison.OrdinalIgnoreCase)
        || item.Icon.Contains("wand", StringComparison.OrdinalIgnoreCase);

    static bool IsValid(CraftingInfo recipe)
    {
        string? fault = FaultsOf(recipe).FirstOrDefault();
        if (fault is not null) Debug.LogError(fault);
        return fault is null;
    }

    static IEnumerable<string> FaultsOf(CraftingInfo recipe)
    {
        int inputs = recipe.Inputs.Count;
        if (!CanBeShown(ProductOf(recipe)) || ProductOf(recipe).Desc == "") yield return InvalidItem(recipe.Output.ItemId);
        if (inputs > Recipe.MaxInputs) yield return InvalidCount($"idCount = {inputs}, countCount = {inputs}");
        foreach (var (itemId, count) in recipe.Inputs)
        {
            if (!CanBeShown(Item(itemId))) yield return InvalidItem(itemId);
            if (count <= 0) yield return InvalidCount($"itemId = {itemId}, count = {count}");
        }

        static bool CanBeShown(ItemData item) => item is { NameKey: not "", Icon: not "" };
        string InvalidItem(int itemId) => $"CraftingData引用了无效ItemData，recipeId = {recipe.Id}, itemId = {itemId}";
        string InvalidCount(string details) => $"CraftingData材料数量无效，recipeId = {recipe.Id}, {details}";
    }
}
