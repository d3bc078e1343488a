using Engine.Animation;
using Engine.Hosting;
using Engine.Storage;
using Engine.Time;
using static Thornveil.SettingProxy;

namespace Thornveil.Tests;

public class SettingsTests
{
    const int None = -1, EveryFifteenSeconds = 5, Never = 4;

    static SettingModel Settings => Instance.settingModel;

    [Theory]
    [InlineData(1, 3, 1, 1, 1, true)]
    [InlineData(1, 3, None, 1, 3, false)]
    [InlineData(1, None, None, 1, 1, true)]
    [InlineData(9, None, None, None, 4, false)]
    [InlineData(None, None, None, 1, 2, false)]
    public void ThePlayersQualityGoesBeforeTheGames(
        int level, int cap, int manual, int hasRun, int expected, bool endsAsPlayersChoice)
    {
        using var game = new GameFixture();
        Store(QualityLevelKey, level);
        Store(QualityAutoCapKey, cap);
        Store(QualityManualOverrideKey, manual);
        Store(QualityDefaultMigrationKey, hasRun);
        Instance.ResetSetting();
        Assert.Equal((expected, endsAsPlayersChoice),
            (Settings.QualityLevelIndex, Preferences.GetInt(QualityManualOverrideKey) == 1));
        Assert.Equal(expected < SettingModel.DefaultQualityLevelIndex, EffectStage.Shared.Quality < EffectStage.HighQuality);

        static void Store(string key, int value)
        {
            if (value == None) Preferences.Delete(key);
            else Preferences.SetInt(key, value);
        }
    }

    [Theory]
    [InlineData(25, false, 2)]
    [InlineData(30, false, 3)]
    [InlineData(25, true, 3)]
    public void TheFrameRateOfAWorldIsMeasuredOnceAndLowersTheQualityByOne(int framesASecond, bool isLoading, int expected)
    {
        using var game = new WorldFixture(128, 128);
        if (isLoading) WorldEntryWarmupGate.Begin();
        Preferences.SetInt(QualityAutoCapKey, 3);
        Instance.ResetSetting();
        double start = Clock.Real;
        while (Clock.Real < start + 26) App.Step(1.0 / framesASecond);
        Instance.ResetSetting();
        while (Clock.Real < start + 60) App.Step(0.2);
        Assert.Equal((expected, expected), (Settings.QualityLevelIndex, Settings.DipIndex));
    }

    [Fact]
    public void SettingsTakeEffectAndOutliveTheRun()
    {
        using var game = new WorldFixture(128, 128);
        Instance.ApplyQualityPreset(1);
        Instance.SaveSetting(Never, soundValue: 0.25f, musicValue: 0, openGlow: true);
        game.Relaunch();
        Assert.Equal((1, -1, true), (Settings.QualityLevelIndex, Settings.SaveAutomaticTime, Settings.OpenGlow));
        Assert.Equal((0.25f, 0, LowPowerFrameRate),
            (SoundFacade.Instance.SoundVolume, SoundFacade.Instance.MusicVolume, App.TargetFrameRate));

        Preferences.SetInt("saveTimeIndex", 7);
        Preferences.SetFloat("soundValue", float.NaN);
        Preferences.SetFloat("musicValue", 1e9f);
        Instance.ResetSetting();
        Assert.Equal((0, 180), (Settings.SaveTimeIndex, Settings.SaveAutomaticTime));
        Assert.Equal((1, 1), (Settings.SoundValue, Settings.MusicValue));
    }

    [Fact]
    public void TheAutomaticSaveCountsPlayedTimeSinceTheLastSave()
    {
        using var game = new WorldFixture(128, 128);
        Instance.SaveSetting(EveryFifteenSeconds, 1, 1, false);
        Play(10);
        game.Save();

        int saves = 0;
        game.Saves.onGameSaveEnd += () => saves++;
        Play(14);
        Clock.Scale = 0;
        Play(20);
        Assert.Equal(0, saves);
        Clock.Scale = 1;

        // As the settings do whenever they close, and for each interval that is only looked at.
        foreach (int interval in (int[])[EveryFifteenSeconds, Never, EveryFifteenSeconds])
            Instance.SaveSetting(interval, 1, 1, false);
        Play(3);
        Assert.Equal(1, saves);

        Instance.SaveSetting(Never, 1, 1, false);
        Play(20);
        Assert.Equal(1, saves);

        static void Play(int seconds)
        {
            for (int step = 0; step < seconds * 5; step++) App.Step(0.2);
        }
    }
}
