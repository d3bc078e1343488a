using System.Net;
using System.Net.Sockets;
using System.Text;
using Engine.Entities;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Interface;
using Engine.Storage;
using Engine.Time;
using ThornveilRenderCameraComponent;
using ThornveilWorldSystem;

namespace Thornveil.Tests;

public sealed class MainTests : GameFixture
{
    static Main Game => Main.Instance!;
    static (int, int) GridSize => (MainManager.Instance!.WorldSizeHeight, MainManager.Instance.WorldSizeWidth);

    [Fact]
    public void The_game_starts_at_rest_and_without_a_complaint()
    {
        Frames(5);
        Assert.False(World.GetSystem<SimulationGroup>().Enabled || World.GetSystem<TileInitializationSystemGroup>().Enabled);
        Assert.Equal("泥土", ConfigSafe.GetItemDisplayName(10000));
        Assert.Empty(Complaints);
    }

    [Fact]
    public void A_reset_brings_fresh_managers_and_proxies_even_while_paused()
    {
        var (tables, bag, camera) = (ConfigManager.Instance, ItemProxy.Instance, RenderManager.Instance.CameraEntity);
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
    public void A_reset_asked_for_twice_happens_once()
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
    public void Quitting_leaves_nothing_behind()
    {
        Game.QuitGame();
        Assert.False(App.WantsToQuit);
        FramesUntil(() => App.WantsToQuit, mostFrames: 15);
        App.Stop();
        Assert.Equal((null, null, false), (Main.Instance, MainManager.Instance, Facade.HasInstance));
        Assert.Empty(Complaints);
    }

    [Fact]
    public void The_play_time_counts_from_its_latest_start()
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
        FramesUntil(() => App.WantsToQuit, mostFrames: 60);
    }

    [Fact]
    public void Signing_out_forgets_the_session()
    {
        AppData.sess_id = "session";
        Game.ResetLogin(autoLogin: false);
        Frames(2);
        Assert.Null(AppData.sess_id);
    }

    [Fact]
    public void A_manager_that_fails_to_go_does_not_hold_up_the_others()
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
    public void The_grid_is_rebuilt_for_a_new_size_only()
    {
        var tiles = TileManager.Instance;
        Assert.False(MainManager.ReconfigureWorldTileGrid(64, 64));
        Assert.Same(tiles, TileManager.Instance);

        Assert.True(MainManager.ReconfigureWorldTileGrid(20, 9000));
        Assert.Equal((32, 8192), GridSize);
        Assert.True(World.GetSystem<TileInitializationSystemGroup>().Enabled);
        TileManager.Instance.BuildGrid();
        Assert.Equal(32 * 8192, Entities.Range.Count);
    }

    [Fact]
    public void Too_many_cells_are_refused_unless_a_setting_allows_them()
    {
        Assert.False(MainManager.ReconfigureWorldTileGridForMultiplayer(1000, 8001));
        Assert.Equal((64, 64), GridSize);
        Assert.Contains("世界太大", Assert.Single(Complaints));

        Preferences.SetInt(MainManager.MaxWorldCellsKey, 9_000_000);
        Assert.True(MainManager.ReconfigureWorldTileGridForMultiplayer(1000, 8001));
    }

    [Fact]
    public void The_drawn_window_follows_the_screen_and_the_zoom()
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
    public void A_pinch_coasts_and_comes_to_rest()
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
    public async Task The_time_comes_from_the_date_header_of_a_web_page(string header, int universalHour)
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
