namespace Thornveil;

/// <summary>The wording of the lines in the message console.</summary>
public static class ConsoleMessageText
{
    public const string SomePlayer = "玩家";
    public const string RespawnReset = "重生点已设置到当前位置";

    const string SomeCreature = "怪物";

    public static string FormatJoin(string? playerName) => $"{OneLine(playerName, SomePlayer)} 加入了游戏";

    public static string FormatLeave(string? playerName) => $"{OneLine(playerName, SomePlayer)} 离开了游戏";

    public static string FormatContainerOccupied(string? tileName) => $"已经有另一个玩家正在使用这个{OneLine(tileName, "容器")}";

    /// <summary>Without a killer the cause tells the story.</summary>
    public static string FormatDeath(string? victimName, string? killerName, bool killerIsPlayer, PlayerDeathCause cause)
    {
        var victim = OneLine(victimName, SomePlayer);
        var killer = OneLine(killerName);
        if (killer != "") return killerIsPlayer ? $"{killer} 杀死了 {victim}" : $"{victim} 被 {killer} 杀死了";
        return cause switch
        {
            PlayerDeathCause.Burn => $"{victim} 被烧死了",
            PlayerDeathCause.Drop => $"{victim} 摔死了",
            PlayerDeathCause.Poison => $"{victim} 被毒死了",
            PlayerDeathCause.Drown => $"{victim} 淹死了",
            PlayerDeathCause.Trap => $"{victim} 被扎死了",
            _ => $"{victim} 倒下了",
        };
    }

    public static string ResolveCreatureName(int kind) => kind < 0
        ? SomeCreature
        : OneLine(ConfigSafe.GetCreatureDisplayName(UnitManager.GetUnitIndex(UnitType.CREATURE, kind)), SomeCreature);

    internal static string OneLine(string? text, string whenBlank = "") =>
        string.IsNullOrWhiteSpace(text) ? whenBlank : text.Replace('\r', ' ').Replace('\n', ' ').Trim();
}
