using System.Text;
using Engine.Time;
using Thornveil.Network;
using static Thornveil.Tests.ScriptedRelay;

namespace Thornveil.Tests;

/// <summary>From the title to the lobby.</summary>
public class ConnectionTests : GameFixture
{
    readonly ScriptedRelay relay = new();

    [Fact]
    public void WhatTheGameSendsIsWhatARelayExpects()
    {
        relay.EnterLobby();
        Session.Relay.SendToHost([7, 8]);
        Session.Relay.SendToPeer("ab", [9]);
        Seconds(15.1f);

        string uid = $"dev_{DeviceId.ReadOrCreate()}";
        Assert.Equal(Hex("54 56 01 00 00 00"), relay.Sent[0][..6]);
        Assert.Matches($$"""^{"cmd":"auth","uid":"{{uid}}","channel":"\w+","version":\d+,"request_id":"auth_\d{13}"}$""",
            Encoding.UTF8.GetString(relay.Sent[0][7..]));
        Assert.Equal(
            ["54560A000000027B7D", "5456140000000401000708", "545614000000050302616209", "54561E00000000"],
            relay.Sent.Skip(1).Select(Convert.ToHexString));
        Assert.Equal("me", Session.LocalUid);
    }

    [Fact]
    public void AfterADropItTriesEverySecondForThirty()
    {
        List<NetState> states = [];
        Session.Connection.OnStateChanged += states.Add;
        relay.EnterLobby();
        relay.IsUp = false;
        relay.Drop();
        double dropped = Clock.Real;
        Seconds(30.2f);

        double[] tries = [.. relay.Attempts.Skip(1).Select(time => time - dropped)];
        Assert.All(tries.Prepend(0).Zip(tries), pair => Assert.InRange(pair.Second - pair.First, 0, 1.1));
        Assert.Equal(30, tries[^1], tolerance: 0.05);
        Assert.Equal([NetState.Connecting, NetState.Connected, NetState.Authenticated, NetState.Reconnecting], states[..4]);
        Assert.Single(states, NetState.Disconnected);
        Assert.Equal(SessionState.Idle, Session.State);
        Assert.Equal("无法连接联机服务器\nws://127.0.0.1:7420/ws\n没有人", Views.GetActiveView<PanelAlert>()!.Args.Content);
        Assert.Null(Views.GetActiveView<PanelMultiPlayerLobby>());
    }

    [Theory]
    [InlineData(""" "code":"UID_REQUIRED" """, 40, "尚未登录，请重新进入联机")]
    [InlineData(""" "code":3,"msg":"维护中。" """, 2, "维护中。")]
    [InlineData(""" "code":0 """, 2, "操作失败，请稍后重试")]
    [InlineData(null, 0, "联机服务器没有应答")]
    public void ARefusedOrUnansweredAuthenticationEndsWithATip(string? answer, byte type, string tip)
    {
        BeginEntry();
        if (answer is null) Seconds(15);
        else relay.Answer("auth", answer, type);
        Assert.Equal((SessionState.Idle, NetState.Disconnected, tip), (Session.State, Session.Connection.State, LastTip));
    }

    [Fact]
    public void AnOlderGameIsAskedToUpdate()
    {
        BeginEntry();
        relay.Answer("auth", """ "code":0,"latest_version":0,"data":{"uid":"me","latest_version":"105"} """);
        Assert.Equal(SessionState.Idle, Session.State);
        Assert.NotNull(Views.GetActiveView<PanelAlert>());
        Assert.Null(Views.GetActiveView<PanelMultiPlayerLobby>());
    }

    [Fact]
    public void EveryRequestIsAnsweredOnceEvenWhenTheLineDrops()
    {
        relay.EnterLobby();
        List<string> outcomes = [];
        for (int request = 0; request < 50; request++) Session.JoinRoom("r1", "", reply => outcomes.Add(reply.DisplayMessage));
        relay.Answer("room.join", """ "code":" room_full. " """, type: 40);
        relay.Answer("room.join", """ "code":"ROOM_NOT_FOUND" """);
        relay.Drop();
        Session.JoinRoom("r1", "", reply => outcomes.Add(reply.DisplayMessage));

        Assert.Equal(["房间已满", .. Enumerable.Repeat("连接已断开", 50)], outcomes);
    }

    [Fact]
    public void BadFramesAreDroppedAndSloppyOnesUnderstood()
    {
        relay.EnterLobby();
        foreach (string frame in new[] { "", "54 57 0B 00 00 00 00", "54 56 0B 80 00 00 00 7B", "54 56 15 00 00 00 03 02 09 00" })
            relay.Deliver(Hex(frame));
        relay.Say(12, """{"rooms":[{"max_count":99999999999}]}"""u8.ToArray());
        relay.Say(12, """{"rooms":[{"room_id":5,"online_count":3.9,"max_count":"4","has_password":"1"},null]}"""u8.ToArray());

        var room = new RoomSummary { RoomId = "5", OnlineCount = 3, MaxCount = 4, HasPassword = true };
        Assert.Equal([room], Session.RoomList.RoomList);
    }

    [Theory]
    [InlineData("54 56 0B 00 00 00 09 7B", "RoomListReply(11) 声明body=9 实际帧长=8(截断)")]
    [InlineData("54 56 01 00 00 00 02 7B 7D", "ControlRequest(1) bodyLen=2")]
    [InlineData("54 56 63 00 00 00 00", "MsgType(99) bodyLen=0")]
    [InlineData("54 56 15 00 00 00 03 02 09 00", "RelayEvent(21) bodyLen=3")]
    [InlineData("54 56 15 00 00 00 05 02 01 00 61 5C", "RelayEvent(21) scope=Room sender=a payload=1 H2R_HostTerminating")]
    [InlineData("54 56 14 00 00 00 0F 02 00 FE 01 01 60 00 00 01 04 00 00 00 00 00",
        "RelayRequest(20) scope=Room target= RelayLZ4(inner=H2R_HostSaving, raw=260, wire=13, ratio=5")]
    public void AnyFrameCanBeDescribedAndNoRequestIsQuoted(string frame, string beginning) =>
        Assert.StartsWith(beginning, NetworkInboundFrameDebugSummary.Build(Hex(frame)));

    [Theory]
    [InlineData("10.0.0.5", "ws://10.0.0.5:7420/ws")]
    [InlineData("attic:9000", "ws://attic:9000/ws")]
    [InlineData("attic：9000", "ws://attic:9000/ws")]
    [InlineData("[fe80::1]", "ws://[fe80::1]:7420/ws")]
    [InlineData("[fe80::1]:9000", "ws://[fe80::1]:9000/ws")]
    [InlineData("ws://attic", "ws://attic:7420/ws")]
    [InlineData("WS://attic:80", "ws://attic/ws")]
    [InlineData("wss://example.org/play", "wss://example.org/play")]
    [InlineData("http://example.org", null)]
    [InlineData("", null)]
    public void AnAddressMayBeWrittenShort(string text, string? url)
    {
        var address = RelayAddress.Parse(text);
        Assert.Equal(url, address?.AbsoluteUri);
        if (address is null) return;
        RelayAddress.Current = address;
        Assert.Equal(address, RelayAddress.Current);
    }
}
