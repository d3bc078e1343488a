using Engine.Hosting;
using Engine.Storage;
using Engine.Time;

namespace Thornveil;

// Until the player picks a quality, the game does: at the first start by the machine's memory, then once more by its frame rate.
public sealed partial class SettingProxy
{
    public const string QualityLevelKey = "qualityLevelIndex";

    /// <summary>There since settings were first stored.</summary>
    public const string QualityDefaultMigrationKey = "qualityUnifiedDefaultMedium";

    /// <summary>The level that the game chose; deleted when the player chooses.</summary>
    public const string QualityAutoCapKey = "qualityDeviceAutoCapV1";

    public const string QualityAutoCheckDoneKey = "qualityDeviceAutoCheckDoneV1";
    public const string QualityManualOverrideKey = "qualityManualOverrideV1";

    const float AutoQualityWarmupSeconds = 15, AutoQualitySampleWindowSeconds = 10, AutoQualityLowFpsThreshold = 30;
    const int LowestAutomaticLevel = 1;

    /// <summary>A longer frame is a stall, and says nothing about the machine.</summary>
    const float LongestMeasuredFrame = 0.25f;

    bool autoQualityMonitoring;
    float warmupRemaining;
    (float Seconds, int Frames) window;

    static bool IsPlayersChoice => Preferences.GetInt(QualityManualOverrideKey) == 1;

    /// <summary>The player's choice, which the game never overrules.</summary>
    public void ApplyQualityPreset(int level)
    {
        settingModel.SetQuality(level);
        ApplySettings();
        autoQualityMonitoring = false;
        Preferences.SetInt(QualityManualOverrideKey, 1);
        Preferences.SetInt(QualityLevelKey, settingModel.QualityLevelIndex);
        Preferences.Delete(QualityAutoCapKey);
        Preferences.Flush();
    }

    protected override void OnUpdate()
    {
        if (!autoQualityMonitoring) return;
        float frame = Clock.UnscaledDelta;

        // How fast the title and the loading view run says nothing about a world.
        bool isUsual = QuickStart.IsPlaying
            && App.HasFocus && Clock.Scale > GameplayPause.SlowestTimeScale && frame is > 0 and <= LongestMeasuredFrame;
        if (!isUsual) window = default;
        else if (warmupRemaining > 0) warmupRemaining -= frame;
        else window = (window.Seconds + frame, window.Frames + 1);

        if (window.Seconds >= AutoQualitySampleWindowSeconds) ConcludeCheck(window.Frames);
    }

    static int LoadQualityLevel()
    {
        bool hasLevel = Preferences.Has(QualityLevelKey), hasCap = Preferences.Has(QualityAutoCapKey);
        bool hasRunBefore = Preferences.Has(QualityDefaultMigrationKey);

        // A level from before the game chose any can only be the player's.
        if (hasLevel && hasRunBefore && !hasCap) Preferences.SetInt(QualityManualOverrideKey, 1);

        if (hasCap && !(IsPlayersChoice && hasLevel))
            return Preferences.GetInt(QualityAutoCapKey, SettingModel.QualityLevelCount - 1);
        if (hasLevel || hasRunBefore) return ReadSavedQualityLevel();

        // A scripted run must draw the same pictures on every machine.
        long megabytes = GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20;
        int level = Clock.IsScripted ? SettingModel.DefaultQualityLevelIndex : QualityLevelForMemory(megabytes);
        Preferences.SetInt(QualityDefaultMigrationKey, 1);
        SaveAutomaticQualityLevel(level, isChecked: false);
        return level;
    }

    static int ReadSavedQualityLevel() => Preferences.GetInt(QualityLevelKey, SettingModel.DefaultQualityLevelIndex);

    static int QualityLevelForMemory(long megabytes) => megabytes switch { <= 0 => 4, <= 2048 => 2, <= 3072 => 3, _ => 4 };

    static void SaveAutomaticQualityLevel(int level, bool isChecked)
    {
        Preferences.SetInt(QualityLevelKey, level);
        Preferences.SetInt(QualityAutoCapKey, level);
        Preferences.SetInt(QualityAutoCheckDoneKey, isChecked ? 1 : 0);
        Preferences.Flush();
    }

    void InitializeAutoQualityMonitor()
    {
        autoQualityMonitoring = !IsPlayersChoice && Preferences.Has(QualityAutoCapKey)
            && Preferences.GetInt(QualityAutoCheckDoneKey) == 0;
        warmupRemaining = AutoQualityWarmupSeconds;
        window = default;
    }

    /// <param name="frames">Of one window. Their rate would come out a hair below 30 for a machine that holds just 30.</param>
    void ConcludeCheck(int frames)
    {
        autoQualityMonitoring = false;
        bool isSlow = frames < AutoQualityLowFpsThreshold * AutoQualitySampleWindowSeconds;
        if (isSlow && settingModel.QualityLevelIndex > LowestAutomaticLevel)
            ApplyAutomaticQualityLevel(settingModel.QualityLevelIndex - 1);
        SaveAutomaticQualityLevel(settingModel.QualityLevelIndex, isChecked: true);
    }

    void ApplyAutomaticQualityLevel(int level)
    {
        settingModel.SetQuality(level);
        ApplySettings();
        Debug.LogWarning($"设备持续低于30帧，自动降低画质至：{SettingModel.QualityLevelLabels[level]}");
    }
}
