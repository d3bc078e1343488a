using Engine.Entities;
using Engine.Hosting;
using Engine.Interface;
using Engine.Time;
using Thornveil.Network;
using ThornveilTileComponent;
using ThornveilWorldSystem;

namespace Thornveil.Tests;

public class WorldEntryTests() : GameFixture(128, 128)
{
    const string GaveUpWaiting = "首屏预热等待超时";

    static PanelLoading? Panel => Facade.Instance.ViewCore.GetActiveView<PanelLoading>();

    WorldTimeSystem WorldClock => World.GetSystem<WorldTimeSystem>();

    [Fact]
    public void TheBarOnlyRisesAndThePlayerAppearsBehindTheGate()
    {
        QuickStart.NewWorld("a", seed: 7);
        var slider = Panel!.skin.GetInChildren<Slider>()!;
        var bar = new List<float>();
        FramesUntil(() =>
        {
            bar.Add(slider.Value);
            if (!WorldEntryWarmupGate.UnitCreationAllowed) Assert.Empty(UnitManager.Instance.Units);
            return QuickStart.IsPlaying;
        });

        Assert.Equal(bar.Order(), bar);
        Assert.Equal(1, bar[^1]);
        Assert.DoesNotContain(Complaints, line => line.Contains(GaveUpWaiting));
        Assert.NotNull(UnitManager.Instance.GetLocalPlayerGo());
        Assert.IsType<SceneMain>(Facade.Instance.ViewCore.currentScene);
    }

    [Fact]
    public void AMachineThatIsEvenlySlowDoesNotSitOutTheTimeLimit()
    {
        QuickStart.NewWorld("a", seed: 7);
        while (!QuickStart.IsPlaying && Clock.Real < 60) App.Step(0.2);

        Assert.True(QuickStart.IsPlaying);
        Assert.DoesNotContain(Complaints, line => line.Contains(GaveUpWaiting));
    }

    [Fact]
    public void AWorldThatNeverGetsFastIsEnteredAfterTheTimeLimit()
    {
        QuickStart.NewWorld("a", seed: 7);
        FramesUntil(() => WorldCtrl.Instance.IsWorldReady, maxFrames: 5000);
        while (!QuickStart.IsPlaying && Clock.Real < 60) App.Step(0.2);

        Assert.InRange(Clock.Real, WorldEntry.PresentationWarmupTimeoutSeconds, 45);
        Assert.Contains(Complaints, line => line.Contains(GaveUpWaiting));
    }

    [Fact]
    public void AWorldWithAnIncompleteSaveIsGeneratedAgain()
    {
        ThornveilSaveSystem.SaveWorldSav("a", new() { seed = 7, worldTime = 1234.5f });
        QuickStart.EnterWorld("a");
        Assert.Equal(1534.5f, WorldClock.WorldTime);
        WorldFixture.UntilPlaying();
        Assert.Contains(Complaints, line => line.Contains("「a」存档不完整，改用 GenWorld（seed=7）"));
    }

    /// <summary>On the way, first the generator moves the bar, then the loading view itself.</summary>
    [Theory]
    [InlineData(0.4f)]
    [InlineData(0.9f)]
    public void WhoeverCannotBeTakenIntoAWorldReadsItAtTheTitle(float share)
    {
        Log.FaultsAreFatal = false;
        QuickStart.NewWorld("a", seed: 7);
        Panel!.skin.GetInChildren<Slider>()!.ValueChanged += FailAt;
        FramesUntil(() => Panel is null);
        Assert.StartsWith("无法进入世界：内存不足", LastTip);

        Seconds(1);
        Assert.NotNull(Facade.Instance.ViewCore.GetActiveView<PanelGamePortal>());
        QuickStart.EnterWorld("a");
        WorldFixture.UntilPlaying();

        void FailAt(float reached)
        {
            if (reached >= share) throw new OutOfMemoryException();
        }
    }

    [Theory]
    [InlineData(179, true)]
    [InlineData(181, false)]
    public void AGuestWaitsThreeMinutesForTheHost(int seconds, bool enters)
    {
        QuickStart.NewWorld("a", seed: 7);
        WorldFixture.UntilPlaying();
        Seconds(1);
        ThornveilNetworkSession.Instance.SetSessionState(SessionState.InRoom);
        MultiplayerWorldEnterHelper.CurrentMapBootstrapMode = OnlineMapBootstrapMode.ClientLoad;
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.SET_WORLD, new WorldInfo());
        Facade.Instance.ViewCore.ShowView<PanelLoading>();
        FramesUntil(() => WorldCtrl.Instance.IsWorldReady);
        for (int second = 0; second < seconds; second++) App.Step(1);
        NetGameManager.Instance?.WorldInitDone = true;
        for (int second = 0; second < 120; second++) App.Step(1);

        Assert.Null(Panel);
        Assert.Equal((enters, enters), (QuickStart.IsPlaying, NetGameManager.IsInOnlineRoom()));
    }

    [Theory]
    [InlineData(300, 0, 6, 10, "春")]
    [InlineData(1200, 1, 0, 1, "春")]
    [InlineData(35 * 1200 + 625, 35, 12.5f, 5, "冬")]
    [InlineData(40 * 1200, 40, 0, 10, "春")]
    public void TheClockTellsDayHourAndSeason(float time, int day, float hour, int date, string season)
    {
        WorldClock.WorldTime = time;
        Assert.Equal((day, hour, date, season),
            (WorldClock.WorldDay, WorldClock.WorldTime24H, WorldClock.WorldDate, WorldClock.GetQuarterString()));
    }

    [Fact]
    public void TheClockKeepsItsPaceAfterHundredsOfHours()
    {
        using var world = new World(typeof(WorldTimeSystem));
        var clock = world.GetSystem<WorldTimeSystem>();
        clock.WorldTime = 1_200_000;
        world.Update();
        world.Entities.Create(new RenderTileSignComponent());
        for (int frame = 0; frame < 600; frame++) world.Update();
        Assert.Equal(10, clock.WorldDayTime, tolerance: 0.001f);
    }
}
