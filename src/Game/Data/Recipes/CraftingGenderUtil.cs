namespace Thornveil;

/// <summary>Who is offered a recipe. <see cref="None"/> leaves it to the product's icon.</summary>
[Flags]
public enum CraftingGender : byte { None, M = 2, F = 4, Both = M | F }

/// <summary>Some clothes come in two cuts, which their icons pair: "Coat" and "Coat F". A player is offered his own.</summary>
public sealed class CraftingGenderUtil
{
    public const string FemaleIconSuffix = " F";

    readonly Dictionary<string, ItemData> byIcon = [];

    public CraftingGenderUtil(IEnumerable<ItemData> items)
    {
        foreach (var item in items.Where(item => item is { Id: > 0, Icon: not "" })) byIcon[item.Icon] = item;
    }

    public static CraftingGender Parse(string text) => text.Trim().ToUpperInvariant() switch
    {
        "M" => CraftingGender.M,
        "F" => CraftingGender.F,
        "MF" or "FM" or "BOTH" => CraftingGender.Both,
        var other => byte.TryParse(other, out byte flags) ? (CraftingGender)flags : CraftingGender.None,
    };

    /// <param name="player">One of the two.</param>
    public bool MatchesPlayer(CraftingGender configured, ItemData product, CraftingGender player) =>
        (configured == CraftingGender.None ? InferFromIcon(product.Icon) : configured).HasFlag(player);

    /// <summary>The player's cut of an item, or the item itself if it has no other.</summary>
    public ItemData ResolveForPlayer(ItemData item, CraftingGender player)
    {
        if (InferFromIcon(item.Icon).HasFlag(player)) return item;
        string otherIcon = player == CraftingGender.F ? item.Icon + FemaleIconSuffix : item.Icon[..^FemaleIconSuffix.Length];
        return byIcon.GetValueOrDefault(otherIcon, item);
    }

    CraftingGender InferFromIcon(string icon)
    {
        if (icon.EndsWith(FemaleIconSuffix, StringComparison.Ordinal)) return CraftingGender.F;
        return byIcon.ContainsKey(icon + FemaleIconSuffix) ? CraftingGender.M : CraftingGender.Both;
    }
}
