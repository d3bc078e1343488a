namespace Thornveil;

/// <summary>A short fixed list, for a publisher's code that wants a check without the table of words.</summary>
public static class SimpleFilterSensitiveWords
{
    static readonly string[] SensitiveWords =
    [
        "杀小孩", "杀孩子", "虐小孩", "虐孩子", "虐杀", "虐杀孩子", "虐杀小孩", "齐b小短裙", "齐B小短裙",
        "齐逼小短裙", "拿冰", "求肉", "出肉", "肉商", "男道友", "女道友", "爆菊",
    ];

    /// <param name="sensitiveWord">The first of the list that occurs; null when none does.</param>
    public static bool FilterSensitiveWords(string content, out string? sensitiveWord)
    {
        sensitiveWord = Array.Find(SensitiveWords, content.Contains);
        return sensitiveWord is not null;
    }
}
