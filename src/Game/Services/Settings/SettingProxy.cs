using Engine.Animation;
using Engine.Hosting;
using Engine.Storage;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>Loads the settings from the preferences, puts them into effect and stores them again.</summary>
public sealed partial class SettingProxy : ProxyBase
{
    /// <summary>Limits that save a battery, where the engine takes the nearest rate at which motion is even.</summary>
    public const int LowPowerFrameRate = 30, BalancedFrameRate = 45;

    const string SaveTimeKey = "saveTimeIndex", SoundKey = "soundValue", MusicKey = "musicValue", GlowKey = "openGlow";

    /// <summary>In older versions the switch changed nothing, so a glow that is stored without this key was not chosen.</summary>
    const string GlowIsChosenKey = "openGlowV1";

    /// <summary><see cref="ResetSetting"/> derives all others from these.</summary>
    static readonly string[] chosenKeys =
    [
        SaveTimeKey, SoundKey, MusicKey, GlowKey, GlowIsChosenKey,
        QualityLevelKey, QualityAutoCapKey, QualityAutoCheckDoneKey, QualityManualOverrideKey,
    ];

    /// <summary>For the picture, which reads its resolution and qualities from the model.</summary>
    public event Action<SettingModel>? Applied;

    public static SettingProxy Instance => GetProxy<SettingProxy>();

    public SettingModel settingModel { get; } = new();

    public void InitSetting()
    {
        ResetSetting();
        settingModel.ValueChangeEvent += OnSettingModelValueChange;
    }

    /// <summary>Back to what is stored.</summary>
    public void ResetSetting()
    {
        settingModel.SaveTimeIndex = Preferences.GetInt(SaveTimeKey);
        settingModel.SetQuality(LoadQualityLevel());
        settingModel.SoundValue = StoredVolume(SoundKey);
        settingModel.MusicValue = StoredVolume(MusicKey);
        settingModel.OpenGlow = !Preferences.Has(GlowIsChosenKey) || Preferences.GetInt(GlowKey) == 1;
        ApplySettings();
        ApplySaveTime();
        InitializeAutoQualityMonitor();
    }

    /// <summary>What it returns puts everything back to what is stored now, including who chose the quality.</summary>
    public Action Remember()
    {
        var putBack = Preferences.Remember(chosenKeys);
        return () =>
        {
            putBack();
            Preferences.Flush();
            ResetSetting();
        };
    }

    /// <summary>Stores these, and the quality level that the model has.</summary>
    public void SaveSetting(int saveTimeIndex, float soundValue, float musicValue, bool openGlow)
    {
        var model = settingModel;
        model.SaveTimeIndex = saveTimeIndex;
        model.SoundValue = soundValue;
        model.MusicValue = musicValue;
        model.OpenGlow = openGlow;
        model.SetQuality(model.QualityLevelIndex);

        (string Key, int Value)[] numbers =
        [
            (SaveTimeKey, model.SaveTimeIndex), ("dipIndex", model.DipIndex), ("outLineIndex", model.OutLineIndex),
            ("skyLightIndex", model.SkyLightIndex), ("sceneLightIndex", model.SceneLightIndex),
            ("distortionIndex", model.DistortionIndex), ("grapIndex", model.GrapIndex), ("matIndex", model.MatIndex),
            ("bgIndex", model.BgIndex), (QualityLevelKey, model.QualityLevelIndex), (QualityDefaultMigrationKey, 1),
            (GlowKey, openGlow ? 1 : 0), (GlowIsChosenKey, 1),
        ];
        foreach (var (key, value) in numbers) Preferences.SetInt(key, value);
        Preferences.SetFloat(SoundKey, soundValue);
        Preferences.SetFloat(MusicKey, musicValue);
        Preferences.Flush();
        ApplySettings();
        ApplySaveTime();
    }

    public void ApplySettings()
    {
        ApplyVolumes();
        bool isModest = settingModel.QualityLevelIndex <= SettingModel.DefaultQualityLevelIndex;
        App.TargetFrameRate = isModest ? LowPowerFrameRate : BalancedFrameRate;
        EffectStage.Shared.Quality = Math.Min(settingModel.QualityLevelIndex, EffectStage.HighQuality);
        Applied?.Invoke(settingModel);
    }

    public override void Dispose()
    {
        settingModel.Dispose();
        base.Dispose();
    }

    protected override void OnCreate() => cache = true;

    /// <summary>Full for one that nobody can have chosen: a file written by hand may say "NaN" or a billion.</summary>
    static float StoredVolume(string key) => Preferences.GetFloat(key, 1) is >= 0 and <= 1 and var volume ? volume : 1;

    void ApplyVolumes()
    {
        SoundFacade.Instance.SetAudioVolume(settingModel.SoundValue < 0 ? 1 : settingModel.SoundValue, SoundType.sound);
        SoundFacade.Instance.SetAudioVolume(settingModel.MusicValue < 0 ? 1 : settingModel.MusicValue, SoundType.music);
    }

    void ApplySaveTime()
    {
        settingModel.SaveAutomaticTime = SettingModel.saveAutomaticTimeList[settingModel.SaveTimeIndex];
        World.Default?.FindSystem<GameAutomaticSaveSystem>()?.SetAutomaticTime(settingModel.SaveAutomaticTime);
    }

    /// <summary>A volume slider is heard while it is dragged.</summary>
    void OnSettingModelValueChange(object? model, ValueChangeEventArgs change)
    {
        if (change.key is SoundKey or MusicKey) ApplyVolumes();
        string? note = change.key switch
        {
            SaveTimeKey => "自动保存时间变更",
            "dipIndex" => "分辨率变更",
            SoundKey => "音效音量变更",
            MusicKey => "音乐音量变更",
            GlowKey => "光晕开启变更",
            _ => null,
        };
        if (note is not null) Debug.Log(note);
    }
}
