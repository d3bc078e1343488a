using Engine.Storage;
using Engine.Time;
using static Thornveil.GuideStep;

namespace Thornveil;

/// <summary>How far the guide for new players has come. It belongs to the account, not to a character or a world.</summary>
public sealed class GuideSys : ControllerBase
{
    int mainStep = NOT_BEGUN;

    /// <summary>With the new step, while <see cref="MainStep"/> is still the old one.</summary>
    public event Action<int>? onMainGuideStepChange;

    public static GuideSys Instance => facade.GetOrCreateController<GuideSys>();

    public int MainStep
    {
        get => mainStep;
        set
        {
            if (value == mainStep) return;
            Preferences.SetInt(MainKey, value);
            Preferences.Flush();
            onMainGuideStepChange?.Invoke(value);
            mainStep = value;
        }
    }

    public bool IsTeaching => mainStep is > NOT_BEGUN and < MAIN_GUIDE_FINISHED;

    /// <summary>The guide for chests is switched off: its step can be read, but nothing begins or advances it.</summary>
    public int ChestStep => Preferences.GetInt($"{AppData.channelUid}cG", NOT_BEGUN);

    static string MainKey => $"{AppData.channelUid}mG";

    /// <summary>Whoever left during the last step has seen it. A script needs no lessons, unless it sets a step.</summary>
    public void InitMainGuideStep()
    {
        mainStep = Preferences.GetInt(MainKey, Clock.IsScripted ? MAIN_GUIDE_FINISHED : NOT_BEGUN);
        if (mainStep == MAIN_GUIDE_PINCH_ZOOM)
        {
            mainStep = MAIN_GUIDE_FINISHED;
            Preferences.SetInt(MainKey, mainStep);
        }

        onMainGuideStepChange?.Invoke(mainStep);
    }

    public void BeginMainGuideStep()
    {
        if (mainStep == NOT_BEGUN) MainStep = MAIN_GUIDE_MOVE_JOY;
    }

    protected override void OnCreate()
    {
        cache = true;
        AddObserver(NotifName.COMPLETE_MAIN_GUIDE_STEP_MAIN, OnStepCompleted);
    }

    void OnStepCompleted(params object?[] args)
    {
        if (IsTeaching && args is [int step] && step == mainStep) MainStep = step + 1;
    }
}
