using Engine.Animation;
using Engine.Interface;
using Engine.Scene;
using Vesk.Utils.Components;

namespace Thornveil;

/// <summary>The two pages of settings. Every change takes effect and is stored at once.</summary>
public abstract class SettingsView : ViewBase
{
    const string GamePage = "GamePanel", GraphPage = "GraphPanel";
    const string GlowSwitch = $"{GraphPage}/ScrollView/Viewport/Content/Glow/[CLK]OpenButton";

    /// <summary>Time to read the last tip.</summary>
    const float FarewellSeconds = 0.5f;

    SettingProxy settingProxy = null!;
    Slider allSoundSlider = null!, bgMusicSlider = null!;

    /// <summary>To what the player found when he opened them.</summary>
    Action putBack = null!;

    SettingModel Settings => settingProxy.settingModel;

    protected override void OnInitDone()
    {
        settingProxy = SettingProxy.Instance;
        allSoundSlider = Find<Slider>($"{GamePage}/AllSound/Slider");
        bgMusicSlider = Find<Slider>($"{GamePage}/BgMusic/Slider");
        ListenTo(allSoundSlider, volume => Settings.SoundValue = volume);
        ListenTo(bgMusicSlider, volume => Settings.MusicValue = volume);
    }

    protected override void OnAppearStart()
    {
        putBack = settingProxy.Remember();
        ShowPage(GamePage);
        ShowValues();
        // Esc may close it while a slider is still held.
        Defer(PersistCurrentSettings);
    }

    protected override void OnCLK(SceneObject target)
    {
        switch (target.Name)
        {
            case "[CLK]Game": ShowPage(GamePage); break;
            case "[CLK]Graph": ShowPage(GraphPage); break;
            case "[CLK]BtnBack": HideSelf(); break;
            case "[CLK]BtnLeft": Step(target.Parent!.Name, -1); break;
            case "[CLK]BtnRight": Step(target.Parent!.Name, +1); break;
            case "[CLK]BtnReset": putBack(); break;
            case "[CLK]OpenButton":
                Settings.OpenGlow = !Settings.OpenGlow;
                PersistCurrentSettings();
                break;
        }
        ShowValues();
    }

    protected static void QuitSoon() => Tween.After(FarewellSeconds, () => Main.Instance?.QuitGame()).Unscaled();

    /// <summary>A volume is heard while its slider is dragged, but goes to the disk only when the slider is let go.</summary>
    void ListenTo(Slider slider, Action<float> setVolume)
    {
        slider.ValueChanged += setVolume;
        EventTriggerListener.Get(slider.Object).onUp = _ => PersistCurrentSettings();
    }

    void Step(string row, int step)
    {
        if (row == "Save") Settings.SaveTimeIndex = Wrap(Settings.SaveTimeIndex + step, SettingModel.saveAutomaticTimeList.Count);
        else settingProxy.ApplyQualityPreset(Wrap(Settings.QualityLevelIndex + step, SettingModel.QualityLevelCount));
        PersistCurrentSettings();

        static int Wrap(int index, int count) => (index + count) % count;
    }

    void PersistCurrentSettings() =>
        settingProxy.SaveSetting(Settings.SaveTimeIndex, Settings.SoundValue, Settings.MusicValue, Settings.OpenGlow);

    void ShowPage(string page)
    {
        Find(GamePage).Active = page == GamePage;
        Find(GraphPage).Active = page == GraphPage;
    }

    void ShowValues()
    {
        Find<Label>($"{GamePage}/Save/ValueText").Text = SettingModel.SaveTimeLabel(Settings.SaveAutomaticTime);
        Find<Label>($"{GamePage}/Quality/ValueText").Text = SettingModel.QualityLevelLabels[Settings.QualityLevelIndex];
        allSoundSlider.Value = Settings.SoundValue;
        bgMusicSlider.Value = Settings.MusicValue;
        Find($"{GlowSwitch}/Select").Active = Settings.OpenGlow;
        Find($"{GlowSwitch}/Neutral").Active = !Settings.OpenGlow;
    }
}
