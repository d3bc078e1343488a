using Engine.Graphics;
using Engine.Input;
using Engine.Interface;
using Engine.Storage;
using static Thornveil.GuideStep;

namespace Thornveil.Tests;

public sealed class GuideTests : HudFixture
{
    static GuideSys Guide => GuideSys.Instance;

    [Theory]
    [InlineData(false), InlineData(true)]
    public void EveryStepSaysWhatToDoInWordsOfTheDeviceAndOffersTheButtonWhereNoDeedEndsIt(bool fingers)
    {
        if (fingers) Tap();
        for (int step = 0; step <= MAIN_GUIDE_FINISHED; step++)
        {
            Guide.MainStep = step;
            Seconds(0.5f);
            var shown = Node<SceneMain>("guide").AllInChildren<Label>().Where(label => label.Object.ActiveInHierarchy).ToList();
            Assert.Equal((step, step < MAIN_GUIDE_FINISHED ? 1 : 0), (step, shown.Count));
            Assert.All(shown, label => Assert.DoesNotMatch(fingers ? "[A-Z{]|左键|右键|滚轮" : "{|推|圆盘|双指|长按", label.Text));
            Assert.Equal((step, step is 6 or (>= 13 and <= 18)), (step, Node<SceneMain>("[CLK]guideBtn").Active));
            if (Node<SceneMain>("guideMask").Get<GuideMask>() is { Object.Active: true } mask)
                Assert.True(mask.Light!.Object.ActiveInHierarchy, $"Step {step} points at a control that is hidden.");
        }
    }

    [Theory]
    [InlineData(1024, 768), InlineData(1334, 750)]
    public void ALessonCoversNeitherTheOpenBagNorTheChat(int width, int height)
    {
        Screen.Resize(width, height);
        for (int step = 0; step < MAIN_GUIDE_FINISHED; step++)
        {
            Guide.MainStep = step;
            if (!Hud.InventoryIsOpen) Hud.ShowInventory();
            Seconds(0.5f);
            Assert.False(Bounds("guideDialog").Overlaps(Bounds("Grid")), $"Step {step} covers the bag.");
            if (step is MAIN_GUIDE_SORT_INVENTORY or MAIN_GUIDE_TOP_LEFT)
                Assert.False(Bounds("guideDialog").Overlaps(Bounds("[CLK]chat")), $"Step {step} covers the button of the chat.");
        }

        Strike(Key.Enter);
        Assert.True(Node<SceneMain>("[CLK]guideBtn").Active);
        Assert.False(Bounds("[CLK]guideBtn").Overlaps(Bounds("console")));

        static Rect Bounds(string name) => Node<SceneMain>(name).Box().BoundsIn(Views.UIRoot!);
    }

    [Fact]
    public void WhoClickedTheFaceAsHeWasAskedGoesOnWithOneClick()
    {
        Guide.MainStep = MAIN_GUIDE_CHARACTOR_INFO;
        Seconds(0.5f);
        Click(Node<SceneMain>("headBg"));
        Assert.NotNull(Views.GetActiveView<PanelHeadDetails>());
        Click(Node<SceneMain>("[CLK]guideBtn"));
        Assert.Equal((MAIN_GUIDE_MINIMAP, null), (Guide.MainStep, Views.GetActiveView<PanelHeadDetails>()));
    }

    [Fact]
    public void BesideTheDetailsAPressThatSlidesOntoAButtonDoesNotPressIt()
    {
        Guide.MainStep = MAIN_GUIDE_CHARACTOR_INFO;
        Seconds(0.5f);
        Click(Node<SceneMain>("headBg"));
        int step = Guide.MainStep;
        Hold(Screen.Size / 2, Middle(Node<SceneMain>("[CLK]guideBtn")));
        LetGo();
        Seconds(1);
        Assert.Equal((step, null), (Guide.MainStep, Views.GetActiveView<PanelHeadDetails>()));
    }

    [Fact]
    public void BesideAnOpenChestALessonWaitsTogetherWithItsButton()
    {
        var button = Node<SceneMain>("[CLK]guideBtn");
        Guide.MainStep = MAIN_GUIDE_TOP_LEFT;
        Seconds(0.5f);
        var loan = Hud.LendInventory(_ => { }, (_, _) => { });
        Seconds(0.5f);
        Assert.False(button.Active);
        Assert.False(Node<SceneMain>("guideDialog").Active, "It would be seen for a frame when the next one begins.");

        loan.Dispose();
        Seconds(0.5f);
        Assert.True(button.Active);
    }

    [Theory]
    [InlineData(NOT_BEGUN, 0), InlineData(11, 11), InlineData(MAIN_GUIDE_PINCH_ZOOM, MAIN_GUIDE_FINISHED)]
    public void TheGuideGoesOnWhereTheAccountLeftIt(int stored, int resumed)
    {
        Save();
        Preferences.SetInt($"{AppData.channelUid}mG", stored);
        Reenter();
        Assert.Equal((resumed, resumed), (Guide.MainStep, Preferences.GetInt($"{AppData.channelUid}mG")));
    }

    static void Tap()
    {
        InputFeed.Finger(1, new(600, 600), TouchStage.Began);
        Frames();
        InputFeed.Finger(1, new(600, 600), TouchStage.Ended);
        Frames();
    }
}
