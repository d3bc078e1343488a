namespace Thornveil.Platform;

/// <summary>Opens the notice that ends the game.</summary>
public sealed record FcmQuitTipArgs(string Text) : ViewArgs(ViewName.PanelFcmQuitTip);

/// <summary>What minors are told about the one hour in which they may play.</summary>
public static class PlayTimeRules
{
    public const int YoungestAge = 8;
    public const string TooYoung = "您属于未满8周岁的用户，已被纳入防沉迷系统，本游戏暂不对未满8周岁用户提供服务。";

    const int FirstAgeOfOlderMinors = 16;

    static readonly TimeSpan EndOfTheHour = TimeSpan.FromHours(21);

    /// <summary>Null outside the permitted hour.</summary>
    public static TimeSpan? TimeLeft(DateTime now) => TimeStringUtils.InGameFreeTime(now) ? EndOfTheHour - now.TimeOfDay : null;

    public static string NotNow(int age) => Rule(age) + "其他时间无法登录。";
    public static string TimeIsUp(int age) => Rule(age) + "目前已超出健康游戏体验时间，将强制游戏下线。";

    public static string Welcome(int age, TimeSpan left)
    {
        var (once, monthly) = age < FirstAgeOfOlderMinors ? (50, 200) : (100, 400);
        return Rule(age) + $"目前游戏时间剩余{(int)left.TotalMinutes}分钟，充值金额单次不得高于{once}元人民币，每月累计充值金额不得高于{monthly}元人民币。";
    }

    static string Rule(int age)
    {
        string ages = age < FirstAgeOfOlderMinors ? "8周岁以上未满16周岁" : "16周岁以上未满18周岁";
        return $"您属于{ages}的用户，已被纳入防沉迷系统，仅周五、周六、周日和法定节假日每日20时至21时可进行游戏，";
    }
}
