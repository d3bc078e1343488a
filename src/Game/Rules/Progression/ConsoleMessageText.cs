namespace Thornveil;

/// <summary>The wording of the lines in the message console.</summary>
public static class ConsoleMessageText
{
    public const string SomePlayer = "玩家";

    const string SomeCreature = "怪物";

    /// <summary>Without a killer the cause tells the story.</summary>
    public static string FormatDeath(string victimName, string killerName, bool killerIsPlayer, PlayerDeathCause cause)
    {
        var victim = OneLine(victimName, SomePlayer);
        var killer = OneLine(killerName, "");
        if (killer != "") return killerIsPlayer ? $"{killer} 杀死了 {victim}" : $"{victim} 被 {killer} 杀死了";
        return cause switch
        {
            PlayerDeathCause.Burn => $"{victim} 被烧死了",
            PlayerDeathCause.Drop => $"{victim} 摔死了",
            PlayerDeathCause.Poison => $"{victim} 被毒死了",
            PlayerDeathCause.Drown => $"{victim} 淹死了",
            _ => $"{victim} 自杀了",
        };
    }

    public static string ResolveCreatureName(int kind) =>
        OneLine(ConfigSafe.GetCreatureDisplayName(UnitManager.GetUnitIndex(UnitType.CREATURE, kind)), SomeCreature);

    static string OneLine(string name, string whenBlank) =>
        string.IsNullOrWhiteSpace(name) ? whenBlank : name.ReplaceLineEndings(" ").Trim();
}
