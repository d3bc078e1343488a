using System.Net;
using System.Net.Sockets;
using System.Text;
using Engine.Entities;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Interface;
using Engine.Storage;
using Engine.Time;
using Thornveil.Network;
using ThornveilRenderCameraComponent;
using ThornveilWorldSystem;

namespace Thornveil.Tests;

public sealed class MainTests : GameFixture
{
    static Main Game => Main.Instance!;
    static (int, int) GridSize => (TileManager.Instance.Height, TileManager.Instance.Width);

    [Fact]
    public void TheGameStartsAtRestAndWithoutAComplaint()
    {
        Frames(5);
        Assert.False(World.GetSystem<SimulationGroup>().Enabled || World.GetSystem<TileInitializationSystemGroup>().Enabled);
        Assert.Equal("泥土", ConfigSafe.GetItemDisplayName(10000));
        Assert.Empty(Complaints);
    }

    [Fact]
    public void AResetBringsFreshManagersAndProxiesEvenWhilePaused()
    {
        var tables = ConfigManager.Instance;
        var bag = ItemProxy.Instance;
        var camera = RenderManager.Instance.CameraEntity;
        EnterEmptyWorld();
        Clock.Scale = 0;

        Game.ResetGame();
        Seconds(0.1f);
        Assert.Null(MainManager.Instance);
        Assert.False(InventoryReceive.CanReceive(10000, 1));

        Seconds(0.2f);
        Assert.NotSame(tables, ConfigManager.Instance);
        Assert.NotSame(bag, ItemProxy.Instance);
        Assert.Equal((false, 0), (Entities.Exists(camera), Entities.Range.Count));
        Assert.False(World.GetSystem<SimulationGroup>().Enabled);
    }

    [Fact]
    public void NothingOfOneRunIsLeftInTheNext()
    {
        int heard = 0;
        Ambience.Silenced += () => heard++;
        ThornveilNetworkSession.Instance.SetSessionState(SessionState.InRoom);
        NetGameBootstrap.NotifyWorldPlayReady();
        WorldEntryWarmupGate.Begin();
        MiniMapSystem.RecordDeath(1, 1);
        AppData.sess_id = "session";

        Restart();
        Startup.Launch();
        Ambience.Silence();

        Assert.Equal((0, NetRole.Alone, null), (heard, NetGameManager.Role, NetGameManager.Instance));
        Assert.False(NetGameBootstrap.WorldPlayReady || WorldEntryWarmupGate.Active);
        Assert.Equal((null, null), (MiniMapSystem.DeathPosition, AppData.sess_id));
    }

    [Fact]
    public void AResetAskedForTwiceHappensOnce()
    {
        Game.ResetGame();
        Seconds(0.1f);
        Game.ResetGame();
        FramesUntil(() => MainManager.Instance is not null);
        var fresh = MainManager.Instance;
        Seconds(1);
        Assert.Same(fresh, MainManager.Instance);
    }

    [Fact]
    public void QuittingLeavesNothingBehind()
    {
        Game.QuitGame();
        Assert.False(App.WantsToQuit);
        FramesUntil(() => App.WantsToQuit, maxFrames: 15);
        App.Stop();
        Assert.Equal((null, null, false), (Main.Instance, MainManager.Instance, Facade.HasInstance));
        Assert.Empty(Complaints);
    }

    [Fact]
    public void ThePlayTimeCountsFromItsLatestStart()
    {
        static PanelFcmQuitTip? Notice() => Facade.Instance.ViewCore.GetActiveView<PanelFcmQuitTip>();
        Game.StartFCMCountDown(1);
        Seconds(0.8f);
        Game.StartFCMCountDown(1);
        Seconds(0.8f);
        Assert.Null(Notice());
        Seconds(0.3f);
        Assert.StartsWith("您属于8周岁以上", Notice()!.Object.FindDeep("descT")!.Get<Label>()!.Text);

        Notice()!.OnClickEvent(Notice()!.skin.Walk().First(node => node.Name.Contains("[CLK]")));
        FramesUntil(() => App.WantsToQuit, maxFrames: 60);
    }

    [Fact]
    public void SigningOutForgetsTheSession()
    {
        AppData.sess_id = "session";
        Game.ResetLogin();
        Frames(2);
        Assert.Null(AppData.sess_id);
    }

    [Fact]
    public void AManagerThatFailsToGoDoesNotHoldUpTheOthers()
    {
        var camera = RenderManager.Instance.CameraEntity;
        static void Fail() => throw new InvalidOperationException("stuck");
        UnitManager.Clearing += Fail;
        MainManager.Instance!.Dispose();
        UnitManager.Clearing -= Fail;

        Assert.StartsWith("[MainManager] Dispose UnitManager failed:\n", Assert.Single(Complaints));
        Assert.False(Entities.Exists(camera));
    }

    [Fact]
    public void TheGridIsRebuiltForANewSizeOnly()
    {
        var tiles = TileManager.Instance;
        Assert.False(WorldSize.ReconfigureWorldTileGrid(64, 64));
        Assert.Same(tiles, TileManager.Instance);

        Assert.True(WorldSize.ReconfigureWorldTileGrid(20, 9000));
        Assert.Equal((32, 8192), GridSize);
        Assert.True(World.GetSystem<TileInitializationSystemGroup>().Enabled);
        TileManager.Instance.BuildGrid();
        Assert.Equal(32 * 8192, Entities.Range.Count);
    }

    [Fact]
    public void TooManyCellsAreRefusedUnlessASettingAllowsThem()
    {
        Assert.False(WorldSize.ReconfigureWorldTileGridForMultiplayer(1000, 8001));
        Assert.Equal((64, 64), GridSize);
        Assert.Contains("世界太大", Assert.Single(Complaints));

        Preferences.SetInt(WorldSize.MaxWorldCellsKey, 9_000_000);
        Assert.True(WorldSize.ReconfigureWorldTileGridForMultiplayer(1000, 8001));
    }

    [Fact]
    public void TheDrawnWindowFollowsTheScreenAndTheZoom()
    {
        var render = RenderManager.Instance;
        Assert.Equal(new(38, 24), Entities.Get<RenderCameraSizeComponent>(render.CameraEntity));
        Screen.Resize(2400, 1080);
        Frames(2);
        Assert.Equal(new(48, 24), Entities.Get<RenderCameraSizeComponent>(render.CameraEntity));

        render.ViewScale = float.NaN;
        Assert.Equal(new(72, 36), Entities.Get<RenderCameraSizeComponent>(render.CameraEntity));
        Assert.Equal(2 * 8.5f * 1.5f, render.CameraFrustumSize.Y, 1e-3);
    }

    [Fact]
    public void APinchCoastsAndComesToRest()
    {
        var render = RenderManager.Instance;
        render.ApplyPinchZoomRatio(1 / 1.01f, 0.02f);
        for (int frame = 0; frame < 300; frame++) render.TickViewScaleInertia(Clock.FixedStep);
        // Half a unit a second, damped by 6 a second, carries a twelfth further.
        Assert.Equal(1.01 + 0.5 / 6, render.ViewScale, 0.006);

        render.ApplyPinchZoomRatio(2, 0.02f);
        Assert.Equal(RenderManager.ViewScaleMin, render.ViewScale);
    }

    [Theory]
    [InlineData("Sat, 26 Dec 2026 11:00:00 GMT", 11)]
    [InlineData("Sat, 26 Dec 2026 11:00:00 GMT+0800", 3)]
    public async Task TheTimeComesFromTheDateHeaderOfAWebPage(string header, int universalHour)
    {
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        Preferences.SetString(Main.TimeAddressKey, $"http://{server.LocalEndpoint}/");
        DateTime? told = null;
        Game.FunctionWithWebTime(time => told = time);

        using var visitor = await server.AcceptTcpClientAsync();
        await new StreamReader(visitor.GetStream()).ReadLineAsync();
        visitor.Client.Send(Encoding.ASCII.GetBytes($"HTTP/1.1 200 OK\r\nDate: {header}\r\nContent-Length: 0\r\n\r\n"));
        FramesUntil(() => SpinWait.SpinUntil(() => told is not null, millisecondsTimeout: 10));
        Assert.Equal(new DateTime(2026, 12, 26, universalHour, 0, 0), told!.Value.ToUniversalTime());
    }
}
