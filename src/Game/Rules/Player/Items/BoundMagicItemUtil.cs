using static Thornveil.EnchantmentConst;
using static Thornveil.MagicData;

namespace Thornveil;

/// <summary>The two blank items that a magic can be sealed in, and what they are called then.</summary>
public static class BoundMagicItemUtil
{
    const string LevelSuffix = " 等级";

    public static bool IsBookTemplate(int itemId) => itemId == EmptyBookItemId;

    public static bool IsScrollTemplate(int itemId) => itemId == EmptyScrollItemId;

    public static bool IsBoundMagicTemplate(int itemId) => itemId is EmptyBookItemId or EmptyScrollItemId;

    public static string GetElementIconName(ElementType element, bool isBook)
    {
        string form = isBook ? "Book" : "Scroll";
        return element is ElementType.Fire or ElementType.Earth or ElementType.Water or ElementType.Wind or ElementType.Death
            ? $"{form} of {element}"
            : $"Empty {form}";
    }

    public static string BuildDisplayName(string templateName, string magicName) =>
        templateName == "" || magicName == "" ? templateName + magicName : $"{templateName}：{StripMagicLevelSuffix(magicName)}";

    public static string StripMagicLevelSuffix(string magicName)
    {
        int end = magicName.IndexOf(LevelSuffix, StringComparison.Ordinal);
        return end > 0 ? magicName[..end] : magicName;
    }
}
