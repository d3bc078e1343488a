using Engine.Hosting;
using Engine.Entities;
using Engine.Graphics;
using Engine.Interface;
using Thornveil.Network;
using Thornveil.WorldGeneration;
using ThornveilUnitComponent;
using ThornveilWorldSystem;

namespace Thornveil.Tests;

public class ChangeOfWorldTests : SavedVersionsFixture
{
    static bool IsViewOpen => Facade.Instance.ViewCore.GetActiveView<PanelChangeWorldLoading>() is not null;

    static WeatherWorldState Weather => WeatherApi.Weather.State;

    static Slider Bar => Facade.Instance.ViewCore.GetActiveView<PanelChangeWorldLoading>()!.skin.GetInChildren<Slider>()!;

    [Fact]
    public void TheCharacterArrivesInANewWorldAndLaterSavesChangeNothing()
    {
        Stamp(2);
        Send(WorldCtrl.CHANGE_WORLD);
        Assert.True(IsViewOpen);

        // The next world's first pictures still lack the land.
        int drawnBehindTheView = 0;
        FramesUntil(() =>
        {
            if (IsViewOpen && !Screen.IsCovered) drawnBehindTheView++;
            return !IsViewOpen;
        });
        Assert.InRange(drawnBehindTheView, 2, 5);
        Assert.NotNull(UnitManager.Instance.GetLocalPlayerGo());
        var next = Grid;
        Save();
        Frames(5);

        Assert.Same(next, Grid);
        Assert.NotEqual(2, Versions.World);
        Assert.Equal(2, Versions.Character);
    }

    [Theory]
    [InlineData("the save fails")]
    [InlineData("the save after a running one fails")]
    [InlineData("a guest is joining")]
    [InlineData("the world is the host's")]
    public void WithoutAGoodSaveTheWorldStaysAndTheViewGoes(string because)
    {
        var here = Grid;
        if (because == "the save fails") Block();
        else if (because == "the save after a running one fails")
        {
            Saves.SaveGame();
            Saves.onGameSaveEnd += () => Block();
        }
        else
        {
            ThornveilNetworkSession.Instance.SetSessionState(SessionState.InRoom, isHost: because == "a guest is joining");
            NetGameManager.Instance!.PendingJoiners = 1;
        }

        Send(WorldCtrl.CHANGE_WORLD);
        Seconds(2);
        Assert.Equal((false, true), (IsViewOpen, QuickStart.IsPlaying));
        Assert.Same(here, Grid);
        Assert.True(World.GetSystem<SimulationGroup>().Enabled);
    }

    [Fact]
    public void TheStormStaysWithWhoeverHasToStayAndInTheSaveOfWhoeverGoes()
    {
        var cold = PostEffectManager.Instance!.OverColdEffect;
        WeatherApi.TryStart(WeatherProfileId.Thunderstorm, WeatherSource.Natural);
        cold.Play();
        uint storm = WeatherApi.Weather.State.revision;
        for (int attempt = 0; attempt < 2; attempt++)
        {
            Block();
            Send(WorldCtrl.CHANGE_WORLD);
            FramesUntil(() => !IsViewOpen);
            Assert.Equal((true, storm), (Weather.IsActive, Weather.revision));
            Assert.Equal((true, true), (WeatherApi.IsPresenting, cold.IsPlaying));
            File.Delete(Path.Combine(SaveConst.archivePath, "Saving"));
        }

        Send(WorldCtrl.CHANGE_WORLD);
        FramesUntil(() => !Saves.IsSaving);
        Assert.Equal((false, false, false), (Weather.IsActive, WeatherApi.IsPresenting, cold.IsPlaying));
        Reenter();
        Assert.True(Weather.IsActive);
    }

    /// <summary>He arrives with what he had when he went, not with what the running save has seen.</summary>
    [Fact]
    public void TheGateWaitsForASaveThatIsRunning()
    {
        var bar = new List<float>();
        Saves.SaveGame();
        while (Saves.Cursor < Grid.Count) Frames();
        Frames();
        Stamp(2);
        Send(WorldCtrl.CHANGE_WORLD);
        Assert.True(IsViewOpen);
        FramesUntil(() =>
        {
            if (IsViewOpen) bar.Add(Bar.Value);
            return !IsViewOpen;
        });

        Assert.Equal((true, 2), (QuickStart.IsPlaying, Versions.Character));
        Assert.NotEqual(2, Versions.World);
        Assert.Equal(bar.Order(), bar);
    }

    /// <summary>His grave would lie in the world that he leaves for good.</summary>
    [Fact]
    public void NobodyDiesBehindTheViewThatLeadsThroughTheGate()
    {
        CurrentWorld.Instance.WorldInfo = CurrentWorld.Instance.WorldInfo with { difficult = 3 };
        Stamp(2);
        Send(WorldCtrl.CHANGE_WORLD);
        Entities.GetList<UnitBeAttackBufferData>(Player).Add(new() { damage = 1000 });
        FramesUntil(() => !IsViewOpen);
        Assert.Equal(2, Versions.Character);
    }

    /// <summary>Whether the old grid cannot be cleared away or the new one cannot be built.</summary>
    [Theory, InlineData(0), InlineData(1)]
    public void WhoeverCannotBeTakenThroughTheGateIsBackAtTheTitleWithTheSavedWorld(float share)
    {
        Log.FaultsAreFatal = false;
        World.GetSystem<WorldInitTileSystem>().onProgressChange += FailAt;
        Stamp(2);
        Send(WorldCtrl.CHANGE_WORLD);
        FramesUntil(() => !IsViewOpen);
        Assert.StartsWith("无法进入世界", LastTip);

        Seconds(1);
        World.GetSystem<WorldInitTileSystem>().onProgressChange -= FailAt;
        QuickStart.EnterWorld(WorldName);
        UntilPlaying();
        Assert.Equal((2, 2), Versions);

        void FailAt(float reached)
        {
            if (reached == share) throw new InvalidOperationException();
        }
    }

    /// <summary>A room that is dissolved sends its host back to the title, at whatever moment and maybe twice.</summary>
    [Fact]
    public void LeavingInAnyFrameClosesTheViewAndKeepsTheSavedWorld()
    {
        for (short frames = 0; frames < 9; frames++)
        {
            Stamp((short)(frames + 2));
            Send(WorldCtrl.CHANGE_WORLD);
            Frames(frames);
            Send(WorldCtrl.DESTROY_WORLD);
            Send(WorldCtrl.DESTROY_WORLD);
            Seconds(1);
            Assert.Equal((false, false), (IsViewOpen, WorldCtrl.Instance.IsWorldReady));

            QuickStart.EnterWorld(WorldName);
            UntilPlaying();
            Assert.Equal((frames + 2, frames + 2), Versions);
        }
    }

    [Fact]
    public void ClosingTheWindowOnTheWayIsNoFailedSave()
    {
        Stamp(2);
        Send(WorldCtrl.CHANGE_WORLD);
        App.AskToClose();
        FramesUntil(() => App.WantsToQuit);

        Reenter();
        Assert.Equal((2, 2), Versions);
    }

    [Fact]
    public void CreaturesThatWaitInOneWorldDoNotComeAlongIntoAnother()
    {
        Relaunch(new(512, 640));
        QuickStart.NewWorld("saved", seed: 3);
        UntilPlaying();
        Save();
        var atHome = Waiting();
        Enter(() => QuickStart.NewWorld("generated", seed: 7));
        Assert.NotEmpty(Waiting().Except(atHome));
        Enter(() => QuickStart.EnterWorld("saved"));
        Assert.Equal(atHome, Waiting());

        static float[] Waiting() => [.. WorldBuildingEntitySpawnCoordinator.PendingCreatures.Select(one => one.x).Order()];

        static void Enter(Action choose)
        {
            Send(WorldCtrl.DESTROY_WORLD);
            Seconds(1);
            choose();
            UntilPlaying();
        }
    }

    static void Send(int command) => Facade.Instance.SendCommand(CtrlName.WorldCtrl, command);
}
