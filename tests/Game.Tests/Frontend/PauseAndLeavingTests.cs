using Engine.Hosting;
using Engine.Input;
using Engine.Interface;
using Engine.Storage;
using Engine.Time;
using Thornveil.Network;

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

    [Fact]
    public void WhileTheWindowIsAwayAWorldIsLoadedAndThenWaits()
    {
        Save();
        Relaunch();
        App.IsPaused = true;
        QuickStart.EnterWorld(WorldName);
        UntilPlaying();
        Frames();
        var stood = Entities.UnitBox(Player);
        InputFeed.Press(Key.D);
        Seconds(2);
        Assert.Equal(stood, Entities.UnitBox(Player));

        App.IsPaused = false;
        Strike(Key.Escape);
        Assert.NotEqual(stood, Entities.UnitBox(Player));
    }

    /// <summary>His friends would join a world that stands still.</summary>
    [Fact]
    public void WhileTheWindowIsAwayTheWorldOfAHostWhoseRoomStillOpensGoesOn()
    {
        var session = ThornveilNetworkSession.Instance;
        session.SetSessionState(SessionState.InLobby);
        session.QueueHostRoomCreation(new() { HostMapName = WorldName, RoomName = "", MaxCount = 2 });
        App.IsPaused = true;
        Frames();
        var stood = Entities.UnitBox(Player);
        InputFeed.Press(Key.D);
        Seconds(1);
        Assert.NotEqual(stood, Entities.UnitBox(Player));
    }

    [Theory]
    [InlineData("", WebPages.NoSuchPage)]
    [InlineData("file:///etc/passwd", WebPages.NoSuchPage)]
    [InlineData("https://example.org/help", null)]
    public void TheHelpButtonOpensAWebPageOrSaysThatThereIsNone(string address, string? tip)
    {
        Preferences.SetString("HelpUrl", address);
        Strike(Key.Escape);
        Click(Node<PanelGameSettings>("[CLK]help"));
        Assert.Equal(tip, LastTip);
    }

    [Fact]
    public void AVolumeIsKeptThoughEscComesBeforeTheSliderIsLetGo()
    {
        Strike(Key.Escape);
        Hold(Middle(Node<PanelGameSettings>("BgMusic").Find("Slider")!));
        Strike(Key.Escape);
        Seconds(1);
        LetGo();

        Relaunch();
        Assert.Equal(0.5, SettingProxy.Instance.settingModel.MusicValue, tolerance: 0.01);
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

    /// <summary>On a slow drive the last save takes many seconds, and a desktop kills a program that does not respond.</summary>
    [Theory]
    [InlineData(false), InlineData(true)]
    public void FramesGoOnDuringTheLastSaveAndNothingStartsASecond(bool theDesktopEnds)
    {
        int saves = 0;
        Saves.onGameSaveBegin += () => saves++;
        App.AskToClose();
        App.AskToClose();
        Assert.Equal((true, false), (Saves.IsSaving, App.WantsToQuit));

        if (theDesktopEnds) Assert.True(App.SaveAtOnce());
        FramesUntil(() => App.WantsToQuit);
        Assert.Equal(1, saves);
    }

    /// <summary>A reward that was claimed then would count as claimed, and be in no save.</summary>
    [Fact]
    public void NothingCanBeWorkedDuringTheLastSave()
    {
        App.AskToClose();
        Click(Node<SceneMain>("[CLK]InventorySwitch"));
        Strike(Key.Escape);
        Click(Node<SceneMain>("[CLK]InventorySwitch"));
        Assert.False(Hud.InventoryIsOpen);
    }

    [Fact]
    public void WhatHeFoundWhileAnAutomaticSaveWasBeingWrittenIsKept()
    {
        Assert.True(Saves.SaveGame());
        FramesUntil(() => Saves.Cursor == Grid.Count);
        Frames();
        Assert.True(Saves.IsSaving);
        Bag.PickItem(Wood, 7);
        App.AskToClose();
        FramesUntil(() => App.WantsToQuit);

        Reenter();
        Assert.Equal(57, Bag.GetItemCount(Wood));
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void AfterAFailedSaveThePlayerDecides(bool byClosingTheWindow)
    {
        SpoilTheArchive();
        Leave(byClosingTheWindow);
        Seconds(2);
        Assert.False(App.WantsToQuit);

        Click(Node<PanelAlert>("[CLK]BtnRight"));
        FramesUntil(() => App.WantsToQuit, maxFrames: 60);
    }

    /// <summary>A player who clicks again because the window has not closed cannot have read the question yet.</summary>
    [Fact]
    public void ASecondClickOnTheCloseButtonIsAnAnswerOnceTheQuestionCouldBeRead()
    {
        SpoilTheArchive();
        App.AskToClose();
        Seconds(1);
        App.AskToClose();
        Assert.False(App.WantsToQuit);
        Seconds(2);
        App.AskToClose();
        Assert.True(App.WantsToQuit);
    }

    [Fact]
    public void ClosingTheWindowStillSavesAfterAnotherQuestionTookThePlaceOfTheLast()
    {
        SpoilTheArchive();
        App.AskToClose();
        Seconds(1);
        TipsManager.GetInstance().Alert("早上好", onClickCallBack: null);
        Seconds(1);

        File.Delete(SaveConst.archivePath);
        App.AskToClose();
        FramesUntil(() => App.WantsToQuit);
        Assert.Equal(WorldName, Assert.Single(MapInfo.ReadAll()).name);
    }

    [Fact]
    public void WhenTheDesktopEndsTheGameSavesThoughThePlayerIsStillBeingAsked()
    {
        SpoilTheArchive();
        App.AskToClose();
        Seconds(1);

        File.Delete(SaveConst.archivePath);
        Assert.True(App.SaveAtOnce());
        Assert.Equal(WorldName, Assert.Single(MapInfo.ReadAll()).name);
    }

    [Fact]
    public void TwoQuestionsAfterFailedSavesDoNotPushEachOtherAway()
    {
        SpoilTheArchive();
        NetGameBootstrap.ReturnToMainMenuFromDissolvedRoom();
        NetGameBootstrap.ReturnToMainMenuFromDissolvedRoom();
        App.AskToClose();
        Seconds(1);
        Click(Node<PanelAlert>("[CLK]BtnLeft"));
        Assert.Equal("返回", Node<PanelAlert>("[CLK]BtnRight").GetInChildren<Label>()!.Text);
        Click(Node<PanelAlert>("[CLK]BtnRight"));
        FramesUntil(() => Views.GetActiveView<PanelGamePortal>() is not null);
        Assert.Null(Views.GetActiveView<PanelAlert>());
    }

    [Fact]
    public void AFailedSaveDoesNotLeadToTheMenuUnaskedAndCanBeTriedAgain()
    {
        SpoilTheArchive();
        Strike(Key.Escape);
        AskForTheMenu();
        FramesUntil(() => Views.GetActiveView<PanelAlert>()?.state == VState.appeared);
        Click(Node<PanelAlert>("[CLK]BtnLeft"));
        Assert.True(QuickStart.IsPlaying);

        File.Delete(SaveConst.archivePath);
        AskForTheMenu();
        FramesUntil(() => Views.GetActiveView<PanelGamePortal>() is not null);
        Assert.Equal((WorldName, 1), (Assert.Single(MapInfo.ReadAll()).name, Clock.Scale));
    }

    [Fact]
    public void AHostWhoLeavesDoesNotWaitForAGuestWhoJoins()
    {
        Strike(Key.Escape);
        NetGameManager.Role = NetRole.Hosting;
        NetGameManager.Instance = new() { PendingJoiners = 1 };
        AskForTheMenu();
        FramesUntil(() => Views.GetActiveView<PanelGamePortal>() is not null);
        Assert.Equal(WorldName, Assert.Single(MapInfo.ReadAll()).name);
    }

    [Fact]
    public void AMinorsTimeRunsOutBehindTheSettingsAndHisWorldIsSaved()
    {
        Bag.PickItem(Wood, 7);
        AppData.age = 12;
        Main.Instance!.StartFCMCountDown(2);
        Strike(Key.Escape);
        Seconds(2);
        Click(Node<PanelFcmQuitTip>("[CLK]BtnOk"));
        FramesUntil(() => App.WantsToQuit, maxFrames: 60);

        Reenter();
        Assert.Equal(57, Bag.GetItemCount(Wood));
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

    static void SpoilTheArchive()
    {
        Directory.Delete(SaveConst.archivePath, recursive: true);
        File.WriteAllText(SaveConst.archivePath, "a file where the folder should be");
    }

    static void AskForTheMenu()
    {
        Click(Node<PanelGameSettings>("[CLK]BtnGameWorldBackMainMenu"));
        Click(Node<PanelAlert>("[CLK]BtnRight"));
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
