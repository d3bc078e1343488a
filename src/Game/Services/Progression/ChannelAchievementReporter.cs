using Thornveil.Platform;

namespace Thornveil;

/// <summary>Mirrors unlocks to the publisher's own list. Every sign-in sends them all, so none is missed.</summary>
public sealed class ChannelAchievementReporter
{
    readonly AchievementService service;
    bool loggedIn;

    ChannelAchievementReporter(AchievementService service) => this.service = service;

    public static void Initialize(AchievementService service)
    {
        var reporter = new ChannelAchievementReporter(service);
        service.Unlocked += reporter.ReportUnlocked;
        PlatformEvents.OnLogin += reporter.OnLogin;
        PlatformEvents.OnSwitchAccount += reporter.OnLogin;
        PlatformEvents.OnLogout += _ => reporter.loggedIn = false;
    }

    void OnLogin(PlatformResult result, PlatformUser? user)
    {
        loggedIn = result.Success && !string.IsNullOrEmpty(user?.Uid);
        if (loggedIn) SyncAllUnlocked();
    }

    void SyncAllUnlocked()
    {
        foreach (var achievement in service.Definitions)
            if (service.IsUnlocked(achievement.Id)) ReportUnlocked(achievement);
    }

    void ReportUnlocked(AchievementDefinition achievement)
    {
        if (!loggedIn || achievement.Sort <= 0 || PlatformSDKFacade.ActiveChannelId != PlatformChannelId.TapTap) return;
        string id = $"Achievement_{achievement.Sort}";
        NativeSdks.Try("[Achievement][TapTap] 上报失败：", () => NativeSdks.TapTap.UnlockAchievement(id));
    }
}
