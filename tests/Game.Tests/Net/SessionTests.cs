using Engine.Entities;
using Engine.Interface;
using Thornveil.Network;
using ThornveilWorldSystem;
using static Thornveil.Tests.ScriptedRelay;

namespace Thornveil.Tests;

/// <summary>Into a room's world, and every way out of it.</summary>
public class SessionTests() : GameFixture(128, 128)
{
    const string StillInTheRoom = """{"uid":"me","room_id":"r1"}""";

    readonly ScriptedRelay relay = new();

    static string? Overlay =>
        Views.UIRoot.GetInChildren<RoomReconnectCountdownOverlay>()?.Object.GetInChildren<Label>()!.Text;

    static bool IsInLobby => Session.State == SessionState.InLobby && Views.GetActiveView<PanelMultiPlayerLobby>() is not null;

    bool IsRunning => World.GetSystem<SimulationGroup>().Enabled;

    [Theory]
    [InlineData("drop", "连接已断开，正在尝试重连房间\n剩余 30 秒后未重连将自动退出房间", 30, "重连超时，已退出房间")]
    [InlineData("room.paused", "房主已掉线，当前不可操作\n剩余 30 秒后未重连将自动解散房间", 30, "房主未在规定时间内重连，房间已解散")]
    [InlineData("room.dissolved", "房主已退出，10秒后将自动返回主菜单", 10, "房主已退出，房间已解散")]
    [InlineData("not a member", "房主已退出，10秒后将自动返回主菜单", 10, "房主已退出，房间已解散")]
    public void TroubleStopsTheWorldAndEndsAtTheTitle(string trouble, string words, int seconds, string tip)
    {
        PlayAsGuest();
        relay.IsUp = false;
        if (trouble == "drop") relay.Drop();
        else if (trouble == "not a member") relay.Say(40, """{"code":"ROOM_NOT_MEMBER"}"""u8.ToArray());
        else relay.Announce(trouble);
        Assert.Equal(words, Overlay);

        Seconds(seconds - 0.5f);
        Assert.Equal(words.Replace($"{seconds}", "1"), Overlay);
        Assert.False(IsRunning || NetGameManager.HasAuthority);

        Seconds(1);
        Assert.Equal((SessionState.Idle, tip, null), (Session.State, LastTip, Overlay));
        Assert.False(WorldCtrl.Instance.IsWorldReady);
        relay.IsUp = true;
        relay.EnterLobby();
        Assert.True(IsInLobby);
    }

    [Fact]
    public void TheWorldRunsAgainOnlyWhenAllTroubleIsOver()
    {
        PlayAsGuest();
        var layer = NetGameManager.Instance;
        int returns = 0;
        Session.OnRoomRejoined += () => returns++;

        relay.Announce("room.user.offline", "another guest");
        relay.PassToRoom("another guest", 92);
        Assert.True(IsRunning);

        relay.Announce("room.user.offline");
        relay.DropAndAuthenticate(StillInTheRoom);
        Assert.Equal((CountdownMode.HostOfflineReconnect, false, 1), (Session.Trouble.Current, IsRunning, returns));
        relay.Announce("room.resumed");
        Assert.Equal((null, true, layer), (Overlay, IsRunning, NetGameManager.Instance));

        relay.PassToRoom("boss", 96);
        Seconds(40);
        Assert.Equal(("房主即将退出，当前世界已暂停", false), (Overlay, IsRunning));
        relay.PassToRoom("boss", 92);
        relay.Drop();
        Assert.StartsWith("房主已退出", Overlay);
    }

    [Fact]
    public void WhoStillLoadsIsNotToldThatHisWorldStandsStill()
    {
        relay.EnterLobby();
        Join(RoomJson);
        FramesUntil(() => NetGameManager.Instance is not null);
        relay.PassToRoom("boss", 96);
        Assert.Equal("房主即将退出", Overlay);
    }

    /// <summary>His save has failed while his line was down, or his game was restarted: he cannot say that he stays.</summary>
    [Fact]
    public void AHostWhoDropsWhileSavingAndReturnsFreesHisGuests()
    {
        PlayAsGuest();
        relay.PassToRoom("boss", 96);
        relay.Announce("room.paused");
        relay.Announce("room.resumed");
        Assert.Equal((null, true), (Overlay, IsRunning));
    }

    [Fact]
    public void AKickEndsAtTheTitleAtOnceAndKeepsTheConnection()
    {
        List<string> heard = [];
        Session.OnRoomEntered += room => heard.Add($"entered {room.RoomId}");
        Session.Room.OnUserKicked += data => heard.Add($"kicked {data.Uid}");
        Session.OnRoomLeft += roomId => heard.Add($"left {roomId}");
        PlayAsGuest();
        relay.Announce("room.user.kicked", "ann");
        Assert.True(IsRunning);

        relay.Announce("room.kicked", "me");
        Seconds(1);
        Assert.Equal(["entered r1", "kicked ann", "left r1"], heard);
        Assert.Equal("你已被请出房间", LastTip);
        Assert.Equal((SessionState.InLobby, null, false), (Session.State, Overlay, WorldCtrl.Instance.IsWorldReady));
    }

    /// <summary>A relay may take seconds to answer, and the list of characters can be left meanwhile.</summary>
    [Theory]
    [InlineData("""{"uid":"me"}""")]
    [InlineData(StillInTheRoom)]
    public void ALateAnswerDoesNotDisturbAWorldThatIsEnteredAlone(string answer)
    {
        BeginEntry();
        QuickStart.NewWorld("a", seed: 7);
        Frames(2);
        relay.Accept("auth", answer);
        Assert.Equal(NetRole.Alone, Session.Role);
        Assert.Null(Views.GetActiveView<PanelMultiPlayerLobby>());
    }

    /// <summary>The list of worlds that the form opens offers that too.</summary>
    [Fact]
    public void AWorldThatIsPlayedAloneFromTheRoomFormHasNoMenuOverIt()
    {
        SaveAWorld();
        relay.EnterLobby();
        Seconds(1);
        foreach (string button in new[] { "[CLK]BtnCreate", "[CLK]BtnCreatMap", "[CLK]BtnPlay" })
            HudFixture.Click(Views.UIRoot.Walk().Last(node => node.Name == button && node.ActiveInHierarchy));
        WorldFixture.UntilPlaying();
        Seconds(1);

        Assert.Equal(SessionState.Idle, Session.State);
        Assert.DoesNotContain(Views.GetPanelViews_Active(), view => view is PanelGamePortal or PanelMultiPlayerRoom);
    }

    [Theory]
    [InlineData("""{"uid":"me","room_id":"r1","reconnect_expired":true}""", "重连超时")]
    [InlineData("""{"uid":"me"}""", "联机服务器重启过")]
    public void AHostWhoseRoomIsGoneEndsInTheLobbyWithHisWorldSaved(string answer, string tip)
    {
        LoadAsHost();
        relay.Accept("room.create", RoomJson);
        World.GetSystem<WorldTimeSystem>().WorldTime = 50_000;
        relay.DropAndAuthenticate(answer);
        Assert.StartsWith(tip, LastTip);
        FramesUntil(() => IsInLobby);

        Assert.False(WorldCtrl.Instance.IsWorldReady);
        Assert.True(ThornveilLoadSystem.LoadWorldSav("a").worldTime > 49_000);
    }

    [Fact]
    public void ARoomIsPublishedWithItsLoadedWorldAndAgainAfterADrop()
    {
        LoadAsHost();
        relay.DropAndAuthenticate("""{"uid":"me"}""");
        Assert.Null(Views.GetActiveView<PanelMultiPlayerLobby>());
        Assert.Equal([("小禾", 128), ("小禾", 128)], relay.Requests.Where(sent => sent["host_name"] is not null)
            .Select(sent => ((string)sent["host_name"]!, (int)sent["world_width"]!)));

        relay.Answer("room.create", """ "code":"ROOM_ALREADY_EXISTS" """);
        Assert.Equal("创建房间失败：房间已存在，请更换房间名", LastTip);
        FramesUntil(() => IsInLobby);
        Assert.False(WorldCtrl.Instance.IsWorldReady);
    }

    /// <summary>What friends build in it must not depend on a world that exists only in the host's memory.</summary>
    [Theory]
    [InlineData(true), InlineData(false)]
    public void ANewWorldIsGeneratedAndSavedBeforeItsRoomOpens(bool canBeSaved)
    {
        new MapInfo("新", seed: 7, level: 1).TryCreate();
        relay.EnterLobby();
        var result = MultiplayerWorldEnterHelper.Host(new() { HostMapName = "新", RoomName = "a", MaxCount = 2 });
        Assert.Equal(HostingResult.Loading, result);

        FramesUntil(() => WorldCtrl.Instance.IsWorldReady, maxFrames: 5000);
        if (!canBeSaved) File.WriteAllText(Path.Combine(SaveConst.archivePath, "Saving"), "");
        FramesUntil(() => IsInLobby || IsAskedToOpen(), maxFrames: 5000);
        Assert.Equal((canBeSaved, canBeSaved), (IsAskedToOpen(), ThornveilLoadSystem.IsWorldSaveComplete("新")));

        bool IsAskedToOpen() => relay.Requests.Any(sent => (string?)sent["cmd"] == ControlCommand.Create);
    }

    /// <summary>Friends would dig and build in a world of which a part is lost.</summary>
    [Theory]
    [InlineData(0, SaveConst.blockSavName), InlineData(500, null)]
    public void AWorldThatWasPlayedAndLacksFilesIsNotHosted(float playedSeconds, string? onlyFile)
    {
        ThornveilSaveSystem.SaveWorldSav("a", new() { seed = 7, worldTime = playedSeconds });
        if (onlyFile is not null) File.WriteAllText(Path.Combine(ArchiveFolder.OfWorld("a"), onlyFile), "");
        relay.EnterLobby();
        var result = MultiplayerWorldEnterHelper.Host(new() { HostMapName = "a", RoomName = "a", MaxCount = 2 });
        Assert.Equal((HostingResult.WorldIncomplete, MultiplayerWorldEnterHelper.HostMapIncompleteTip), (result, LastTip));
    }

    /// <summary>The relay may take seconds to answer, and he has gone back to the lobby meanwhile.</summary>
    [Fact]
    public void WhoIsOnHisWayIntoARoomCannotOpenHisOwn()
    {
        relay.EnterLobby();
        MultiplayerWorldEnterHelper.Join("r1", "", _ => { });
        Assert.Equal(HostingResult.NotInLobby, Host());
        relay.Answer("room.join", """ "code":"ROOM_FULL" """);
        Assert.Equal(HostingResult.WorldIncomplete, Host());

        static HostingResult Host() =>
            MultiplayerWorldEnterHelper.Host(new() { HostMapName = "deleted", RoomName = "a", MaxCount = 2 });
    }

    [Fact]
    public void WhoGoesBackToTheTitleLeavesTheRoomThatHeWasOnHisWayInto()
    {
        relay.EnterLobby();
        MultiplayerWorldEnterHelper.Join("r1", "", _ => { });
        Session.Disconnect();
        Assert.Equal(("room.leave", "r1"), ((string?)relay.Requests.Last()["cmd"], (string?)relay.Requests.Last()["room_id"]));
    }

    /// <summary>He writes the password of another room by then.</summary>
    [Fact]
    public void ALateRefusalDoesNotTakeTheCursorAway()
    {
        relay.EnterLobby();
        Open("r1");
        HudFixture.Click(Views.GetActiveView<PanelMultiPlayerMapInfo>()!.skin.FindDeep("[CLK]BtnCreate")!);
        Views.HideView(nameof(PanelMultiPlayerMapInfo));
        Seconds(1);
        Open("r2");
        var field = Pointers.Selected;
        relay.Answer("room.join", """ "code":"ROOM_PASSWORD_INVALID" """);
        Assert.Same(field, Pointers.Selected);

        static void Open(string roomId)
        {
            new RoomInfoArgs(new() { RoomId = roomId, HasPassword = true, MaxCount = 2 }).Show();
            Seconds(1);
        }
    }

    [Fact]
    public void ARoomThatWasGivenUpIsNotEnteredAfterAll()
    {
        LoadAsHost();
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.DESTROY_WORLD);
        relay.Accept("room.create", RoomJson);
        relay.DropAndAuthenticate(StillInTheRoom);

        Assert.Equal((SessionState.InLobby, NetRole.Alone), (Session.State, Session.Role));
        Assert.Equal(2, relay.Requests.Count(sent => (string?)sent["cmd"] == "room.leave" && (string?)sent["room_id"] == "r1"));
    }

    [Theory]
    [InlineData("a", true)]
    [InlineData("deleted", false)]
    public void AHostWhoStartsAgainReturnsToHisRoomIfHisWorldIsThere(string world, bool returns)
    {
        SaveAWorld();
        Engine.Storage.Preferences.SetString("Thornveil.OnlineBattle.HostMap.me", world);
        BeginEntry();
        relay.Accept("auth", """{"uid":"me","room_id":"r1","is_host":"1"}""");

        FramesUntil(() => QuickStart.IsPlaying || IsInLobby, maxFrames: 5000);
        Assert.Equal(returns, Session.IsHost && QuickStart.IsPlaying);
        Assert.Equal(!returns, relay.Sent.Any(frame => frame.SequenceEqual(Hex("54 56 14 00 00 00 03 02 00 5C"))));
    }

    [Fact]
    public void WhatArrivesDuringTheLoadingIsHeldButNotForTheNextRoom()
    {
        List<byte> heard = [];
        Session.Relay.OnRelayReceived += packet => heard.Add(packet.Payload[0]);
        relay.EnterLobby();
        Session.JoinRoom("r0", "", _ => { });
        relay.Accept("room.join", RoomJson);
        relay.PassToRoom("boss", 1);
        Session.AbandonRoom("test");

        RoomSummary? room = null;
        Session.JoinRoom("r1", "", reply => room = reply.Summary);
        relay.Accept("room.join", RoomJson);
        relay.PassToRoom("boss", 2);
        relay.PassToRoom("boss", 3);
        Assert.Empty(heard);
        MultiplayerWorldEnterHelper.BeginClientMultiplayerMapLoad(room);
        FramesUntil(() => NetGameManager.Instance is not null);
        relay.PassToRoom("boss", 4);
        Assert.Equal([2, 3, 4], heard);
        Assert.Equal((64, 96), (Grid.Height, Grid.Width));
    }

    [Fact]
    public void AGuestWhoseWorldNeverArrivesEndsInTheLobby()
    {
        relay.EnterLobby();
        Join(RoomJson);
        FramesUntil(() => NetGameManager.Instance is not null);
        for (int second = 0; second < 190; second++) Engine.Hosting.App.Step(1);
        Assert.True(IsInLobby);
        Assert.Equal("room.leave", (string?)relay.Requests.Last()["cmd"]);
    }

    [Fact]
    public void AWorldOfTooManyCellsIsNotBuilt()
    {
        relay.EnterLobby();
        Join("""{"room_id":"r1","world_height":8192,"world_width":8192}""");
        Assert.StartsWith("加入房间失败：世界太大", LastTip);
        Assert.True(IsInLobby);
        Assert.Null(Views.GetActiveView<PanelLoading>());
    }

    void Join(string room)
    {
        MultiplayerWorldEnterHelper.Join("r1", "", _ => { });
        relay.Accept("room.join", room);
    }

    void PlayAsGuest()
    {
        relay.EnterLobby();
        Join(RoomJson);
        FramesUntil(() => NetGameManager.Instance is not null);
        NetGameManager.Instance!.WorldInitDone = true;
        WorldFixture.UntilPlaying();
    }

    void SaveAWorld()
    {
        QuickStart.NewWorld("a", seed: 7);
        WorldFixture.UntilPlaying();
        World.GetSystem<ThornveilSaveSystem>().SaveGame();
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.DESTROY_WORLD);
        Seconds(1);
    }

    /// <summary>Up to the request that publishes the room.</summary>
    void LoadAsHost()
    {
        SaveAWorld();
        relay.EnterLobby();
        MultiplayerWorldEnterHelper.Host(new() { HostMapName = "a", RoomName = "a", MaxCount = 2 });
        Assert.Single(relay.Requests);
        WorldFixture.UntilPlaying();
    }
}
