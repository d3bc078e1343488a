using Engine.Interface;
using static Thornveil.GuideStep;

namespace Thornveil;

// The first lessons. The node "guide" shows each step by itself; this makes the HUD fit the step.
public sealed partial class SceneMain
{
    const string GuideButton = "[CLK]guideBtn";

    /// <summary>Where the button stands, and where it is clear of what is written below.</summary>
    const float GuideButtonY = 80, GuideButtonOverChatY = 172;

    static GuideSys Guide => GuideSys.Instance;

    void InitGuide()
    {
        var director = Find<GuidePlayableDirectorUtil>("guide");
        Listen(director, nameof(director.Clearing), HideGuideButton);
        Find("guide/guideDialog").GetOrAdd<GuideDialog>().KeepsClearOf = Find($"{Inventory}/bg").Box();
        Listen(Guide, nameof(Guide.onMainGuideStepChange), OnMainGuideStepChange);
    }

    void HideGuideButton() => Find(GuideButton).Active = false;

    static void StartGuide()
    {
        Guide.InitMainGuideStep();
        Guide.BeginMainGuideStep();
    }

    void OnMainGuideStepChange(int step)
    {
        Find(AchievementButton).Active = Find(CollectionButton).Active = step is NOT_BEGUN or >= MAIN_GUIDE_FINISHED;

        // The bag is where the lesson needs it, even for a player who comes back in the middle of one.
        switch (step)
        {
            case MAIN_GUIDE_SHOW_INVENTORY or MAIN_GUIDE_SHOW_CRAFTING_PANEL or MAIN_GUIDE_CRAFTING_CLS or MAIN_GUIDE_BUILDMODE:
                HideInventory();
                break;
            case MAIN_GUIDE_SORT_INVENTORY or MAIN_GUIDE_TOP_LEFT:
                ShowInventory();
                break;
        }
        if (step == MAIN_GUIDE_FINISHED && Guide.MainStep == MAIN_GUIDE_PINCH_ZOOM)
            TipsManager.GetInstance().AddTips("好了，手账交给你。慢慢走，天黑前记得点灯。");
    }

    /// <summary>A lesson must not ask for the panel that is open, nor cover the slots beside a chest, or the chat.</summary>
    void FollowGuide()
    {
        Find("guide").Active = !Guide.IsTeaching || (GetView<PanelCrafting>() is null && !IsInventoryLent);
        Find(GuideButton).Box().SetAnchoredPosY(console.IsOpen ? GuideButtonOverChatY : GuideButtonY);
    }
}
