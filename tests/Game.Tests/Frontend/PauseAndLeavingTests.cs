using Engine.Hosting;
using Engine.Input;
using Engine.Time;

namespace Thornveil.Tests;

public class PauseAndLeavingTests : HudFixture
{
    [Fact]
    public void TheWorldStandsStillBehindTheSettingsAndTheirVolumeIsKept()
    {
        Clock.Scale = 0.5f;
        InputFeed.Press(Key.D);
        Strike(Key.Escape);
        var stood = Entities.UnitBox(Player);
        Click(Node<PanelGameSettings>("AllSound").Find("Slider")!);
        Assert.Equal(stood, Entities.UnitBox(Player));
        Assert.Equal(0.5, SoundFacade.Instance.SoundVolume, tolerance: 0.01);

        Strike(Key.Escape);
        Assert.Equal(0.5f, Clock.Scale);
        Assert.NotEqual(stood, Entities.UnitBox(Player));

        Relaunch();
        Assert.Equal(0.5, SettingProxy.Instance.settingModel.SoundValue, tolerance: 0.01);
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void LeavingSavesAndTheNextStartGoesOnThere(bool byClosingTheWindow)
    {
        Bag.PickItem(Wood, 7);
        Leave(byClosingTheWindow);
        FramesUntil(() => App.WantsToQuit);

        Reenter();
        Assert.Equal(57, Bag.GetItemCount(Wood));
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void AfterAFailedSaveThePlayerDecides(bool byClosingTheWindow)
    {
        Directory.Delete(SaveConst.archivePath, recursive: true);
        File.WriteAllText(SaveConst.archivePath, "a file where the folder should be");
        Leave(byClosingTheWindow);
        Seconds(2);
        Assert.False(App.WantsToQuit);

        Click(Node<PanelAlert>("[CLK]BtnRight"));
        FramesUntil(() => App.WantsToQuit, mostFrames: 60);
    }

    [Fact]
    public void SettingsOpenedAgainWhileTheyCloseKeepThePause()
    {
        Strike(Key.Escape);
        InputFeed.Press(Key.Escape);
        InputFeed.Release(Key.Escape);
        Frames(3);
        Strike(Key.Escape);
        Assert.Equal(0, Clock.Scale);

        Strike(Key.Escape);
        Assert.Equal(1, Clock.Scale);
    }

    [Fact]
    public void EscRightAfterTheYesStillEndsTheGame()
    {
        Strike(Key.Escape);
        Click(Node<PanelGameSettings>("[CLK]BtnGameWorldExit"));
        Hold(Middle(Node<PanelAlert>("[CLK]BtnRight")));
        LetGo();
        Strike(Key.Escape);
        Seconds(2);
        Assert.True(App.WantsToQuit);
    }

    [Fact]
    public void SettingsOpenedOnTheWayDoNotLieOverTheNextWorld()
    {
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.CHANGE_WORLD);
        InputFeed.Press(Key.Escape);
        FramesUntil(() => !QuickStart.IsPlaying);
        UntilPlaying();
        Seconds(1);
        Assert.Null(Facade.Instance.ViewCore.GetActiveView<PanelGameSettings>());
        Assert.Equal(1, Clock.Scale);
    }

    static void Leave(bool byClosingTheWindow)
    {
        if (byClosingTheWindow) App.AskToClose();
        else
        {
            Strike(Key.Escape);
            Click(Node<PanelGameSettings>("[CLK]BtnGameWorldExit"));
            Click(Node<PanelAlert>("[CLK]BtnRight"));
        }
    }
}
