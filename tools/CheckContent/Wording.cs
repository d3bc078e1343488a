using System.Text.RegularExpressions;

namespace CheckContent;

/// <summary>A thing has one name wherever the player reads of it, so that he finds what he is told to look for.</summary>
static class Wording
{
    /// <summary>Names that nothing bears, and measure words that do not suit. Each was once written by mistake.</summary>
    static readonly (string Wrong, string Right)[] Corrections =
    [
        ("符文石(?!碑)", "符文石碑"),
        ("巨木", "巨树"),
        ("石像", "雕像"),
        ("木柴", "木头"),
        ("旧箱子", "矿道的箱子"),
        ("火史莱姆", "熔岩史莱姆"),
        ("福锦兔", "福兔"),
        ("空白的书", "魔法书"),
        ("空白的?卷轴", "魔法卷轴"),
        ("头飞?羊驼", "只羊驼"),
        ("枝(箭|火把)", "支箭, 支火把"),
    ];

    /// <summary>Null if nothing is wrong.</summary>
    public static string? FaultIn(string text)
    {
        foreach (var (wrong, right) in Corrections)
            if (Regex.Match(text, wrong) is { Success: true } found) return $"\"{found.Value}\" is called {right}";
        return null;
    }
}
