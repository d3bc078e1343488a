using System.Text;
using Thornveil.Scenarios;
using static Play.Tests.Peer;

namespace Play.Tests;

public sealed class RunningRelay : IDisposable
{
    public RelayProcess Relay { get; } = new();

    public void Dispose() => Relay.Dispose();
}

/// <summary>The life of rooms, against the real server process.</summary>
public class RoomTests(RunningRelay running) : IClassFixture<RunningRelay>, IDisposable
{
    readonly string id = Guid.NewGuid().ToString("N")[..12];

    readonly List<Peer> members = [];

    Uri Url => running.Relay.Url;

    public void Dispose() => members.ForEach(member => member.Dispose());

    [Fact]
    public async Task ARoomIsListedAndLoggedWithoutItsSecrets()
    {
        using var host = await SignIn(Url, "dev_alice");
        using var onlooker = await SignIn(Url);
        Assert.Equal("0", await host.Create(id, players: 4, password: "80912345"));

        string summary = $$"""
            {"level_id":"普通","room_id":"{{id}}","host_uid":"dc45f7554b0ede8e33894eba","host_name":"小禾","online_count":1,
            "max_count":4,"room_name":"向阳坡","desc":"","has_password":true,"world_height":512,"world_width":2560}
            """.ReplaceLineEndings("");
        while (!Encoding.UTF8.GetString((await onlooker.Next(withPushes: true))!).Contains(summary)) { }
        await onlooker.Send(Hex("54 56 0A 00 00 00 02 7B 7D"));
        byte[] list = (await onlooker.Next())!;
        Assert.Equal(Hex("54 56 0B"), list[..3]);
        Assert.Contains(summary, Encoding.UTF8.GetString(list));

        // What everybody can read there does not open the host's door.
        using var thief = await SignIn(Url, secret: host.Uid);
        Assert.Null(thief.Welcome["room_id"]);
        await host.HearsNothing();

        Assert.True(SpinWait.SpinUntil(() => running.Relay.Log.Any(line => line.Contains($"{id} room.created")), 60_000));
        Assert.DoesNotContain(running.Relay.Log, line => line.Contains("dev_alice") || line.Contains("80912345"));
    }

    [Fact]
    public async Task TheDoorRefusesWithItsReason()
    {
        using Peer host = await SignIn(Url), guest = await SignIn(Url), late = await SignIn(Url), stranger = await Connect(Url);
        Assert.Equal("UID_REQUIRED", await stranger.Create(id));
        Assert.Equal("ROOM_NOT_FOUND", await guest.Join(id));
        Assert.Equal("INVALID_CMD", await host.Create(id, players: 7));
        Assert.Equal("0", await host.Create(id, players: 2, password: "12"));
        Assert.Equal("ROOM_ALREADY_EXISTS", await guest.Create(id));
        Assert.Equal("ROOM_PASSWORD_INVALID", await guest.Join(id, "1"));
        Assert.Equal("0", await guest.Join(id, "12"));
        Assert.Equal("ROOM_FULL", await late.Join(id, "12"));
        Assert.Equal("ROOM_NOT_MEMBER", await late.Leave(id));

        Assert.Equal("0", await guest.Leave(id));
        await host.Hears(guest, "room.user.joined", "room.user.left");
        Assert.Equal("0", await late.Join(id, "12"));
    }

    [Fact]
    public async Task OnlyTheHostPutsAGuestOutWhoThenStaysOut()
    {
        var (host, first, second) = await OpenRoom(Url);
        string KeysFor(Peer target) => $""" "room_id":"{id}","target_uid":"{target.Uid}" """;
        Assert.Equal("ROOM_NOT_MEMBER", (string?)(await first.Ask("room.kick", KeysFor(second)))["code"]);
        Assert.Equal("TARGET_NOT_ONLINE", (string?)(await host.Ask("room.kick", KeysFor(host)))["code"]);

        await host.Send(RequestFrame("room.kick", KeysFor(first)));
        await first.Hears(first, "room.kicked");
        foreach (var other in new[] { host, second }) await other.Hears(first, "room.user.kicked", "room.user.left");
        Assert.Equal(2, (int?)(await host.NextJson(type: 2))["data"]!["online_count"]);
        Assert.Equal("ROOM_NOT_JOINABLE", await first.Join(id));
    }

    [Fact]
    public async Task APayloadReachesWhomItsScopeNamesAndNobodyElse()
    {
        var (host, first, second) = await OpenRoom(Url);
        using var outsider = await SignIn(Url);
        byte[] hostUid = Encoding.UTF8.GetBytes(host.Uid), firstUid = Encoding.UTF8.GetBytes(first.Uid);

        await first.Send(Hex("54 56 14 00 00 00 04  01 00 07 08"));
        Assert.Equal([.. Hex("54 56 15 00 00 00 1D  01 18 00"), .. firstUid, 7, 8], await host.Next());

        await host.Send([.. Hex("54 56 14 00 00 00 1B  03 18"), .. firstUid, 9]);
        Assert.Equal([.. Hex("54 56 15 00 00 00 34  03 18 18"), .. hostUid, .. firstUid, 9], await first.Next());

        await outsider.Send([.. Hex("54 56 14 00 00 00 1B  03 18"), .. firstUid, 9]);
        Assert.Equal("ROOM_NOT_MEMBER", (string?)(await outsider.NextJson(type: 40))["code"]);

        // The host's last words come before the news that he has gone.
        await host.Send(Hex("54 56 14 00 00 00 03  02 00 5C"));
        Assert.True((bool)(await host.Ask("room.leave", $""" "room_id":"{id}" """))["data"]!["dissolved"]!);
        foreach (var guest in new[] { first, second })
        {
            Assert.Equal([.. Hex("54 56 15 00 00 00 1C  02 18 00"), .. hostUid, 0x5C], await guest.Next());
            await guest.Hears(host, "room.dissolved");
        }
        await host.HearsNothing();
        Assert.Equal("ROOM_NOT_FOUND", await first.Join(id));
    }

    [Fact]
    public async Task AGuestWhoDropsHasHisPlaceAgain()
    {
        var (host, guest, _) = await OpenRoom(Url);
        guest.Dispose();
        await host.Hears(guest, "room.user.offline");

        using var back = await SignIn(Url, guest.Secret);
        Assert.Equal((id, false), ((string?)back.Welcome["room_id"], (bool?)back.Welcome["is_host"]));
        await host.Hears(guest, "room.user.online");

        // He is back once more before the relay has missed him, and the end of the older connection is no news.
        using var again = await SignIn(Url, guest.Secret);
        while (await back.Next() is not null) { }
        await host.Hears(guest, "room.user.online");
        await again.Send(Hex("54 56 14 00 00 00 03  01 00 07"));
        Assert.Equal(0x15, (await host.Next())![2]);
    }

    [Fact]
    public async Task AHostWhoDropsPausesHisRoomAndHearsWhatHeMissed()
    {
        var (host, staying, going) = await OpenRoom(Url);
        using var late = await SignIn(Url);
        host.Dispose();
        await staying.Hears(host, "room.user.offline", "room.paused");
        await going.Hears(host, "room.user.offline", "room.paused");
        Assert.Equal("ROOM_NOT_JOINABLE", await late.Join(id));
        await going.Leave(id);
        await staying.Hears(going, "room.user.left");

        using var back = await SignIn(Url, host.Secret);
        Assert.True((bool)back.Welcome["is_host"]!);
        await staying.Hears(host, "room.user.online", "room.resumed");
        await back.Hears(going, "room.user.left");
        await back.Hears(host, "room.resumed");
    }

    [Fact]
    public async Task AHostWhoIsBackBeforeHeWasMissedHearsWhoHasGone()
    {
        var (host, staying, going) = await OpenRoom(Url);
        await going.Leave(id);
        await staying.Hears(going, "room.user.left");
        await staying.Leave(id);
        await staying.Join(id);

        using var back = await SignIn(Url, host.Secret);
        await back.Hears(going, "room.user.left");
        await back.Hears(host, "room.resumed");
    }

    [Fact]
    public async Task WhenTheGraceRunsOutAGuestLosesHisPlaceAndAHostHisRoom()
    {
        using var relay = new RelayProcess("--grace", "0");
        var (host, staying, dropping) = await OpenRoom(relay.Url);
        dropping.Dispose();
        await staying.Hears(dropping, "room.user.offline", "room.user.left");
        host.Dispose();
        await staying.Hears(host, "room.user.offline", "room.paused", "room.dissolved");

        foreach (var gone in new[] { host, dropping })
        {
            using var back = await SignIn(relay.Url, gone.Secret);
            Assert.Equal((true, null), ((bool?)back.Welcome["reconnect_expired"], (string?)back.Welcome["room_id"]));
        }
    }

    [Fact]
    public async Task AHundredThousandMutatedFramesLeaveItServing()
    {
        const int Attackers = 20, FramesEach = 5_000;
        var (host, guest, _) = await OpenRoom(Url);
        await Task.WhenAll(Enumerable.Range(0, Attackers).Select(seed => Attack(new(seed), $"mob{seed / 4}", FramesEach)));

        await guest.Send(Hex("54 56 14 00 00 00 03  01 00 07"));
        Assert.Equal(7, (await host.Next())![^1]);
        using var newcomer = await SignIn(Url);
        Assert.Equal("0", await newcomer.Join(id));
    }

    /// <summary>Several share a room, and none may be cut off: that is how a fault of the relay would show.</summary>
    async Task Attack(Random chance, string roomId, int frames)
    {
        using var peer = await Connect(Url);
        byte[][] sound =
        [
            RequestFrame("auth", $""" "uid":"{Guid.NewGuid()}\ud83c\udf35","version":1e3 """),
            RequestFrame("room.create", RoomKeys(roomId)),
            RequestFrame("room.join", $""" "room_id":"{roomId}","password":"","max_count":2e09 """),
            RequestFrame("room.leave", $""" "room_id":"{roomId}" """),
            Hex("54 56 0A 00 00 00 02 7B 7D"),
            Hex("54 56 14 00 00 00 04 02 00 07 08"),
            Hex("54 56 14 00 00 00 06 03 02 61 62 07 08"),
        ];
        var reading = ReadToTheLastAnswer();
        for (int sent = 0; sent < frames; sent++)
        {
            if (sent % 20 == 19) await peer.Send(sound[chance.Next(sound.Length)]);
            await peer.Send(Mutate(sound[chance.Next(sound.Length)], chance));
        }
        await peer.Send(RequestFrame("the.end", "\"a\":0"));
        await reading;

        async Task ReadToTheLastAnswer()
        {
            while ((await peer.Next() ?? throw new IOException("cut off")).AsSpan().IndexOf("the.end"u8) < 0) { }
        }
    }

    /// <summary>Mostly with a header that fits, or little would get past it.</summary>
    static byte[] Mutate(byte[] frame, Random chance)
    {
        const string SignsOfJson = "09-e.\"\\{}[]";
        byte[] bytes = chance.Next(4) == 0 ? frame[..chance.Next(1, frame.Length)] : [.. frame];
        for (int changes = chance.Next(1, 4); changes > 0; changes--)
        {
            int place = chance.Next(bytes.Length);
            bytes[place] = (byte)(chance.Next(2) == 0 ? chance.Next(256) : SignsOfJson[chance.Next(SignsOfJson.Length)]);
        }
        return bytes.Length >= 7 && chance.Next(4) > 0 ? Frame(bytes[2], bytes[7..]) : bytes;
    }

    async Task<(Peer Host, Peer First, Peer Second)> OpenRoom(Uri url)
    {
        Peer host = await SignIn(url), first = await SignIn(url), second = await SignIn(url);
        members.AddRange(host, first, second);
        await host.Create(id);
        await first.Join(id);
        await second.Join(id);
        await host.Hears(first, "room.user.joined");
        await host.Hears(second, "room.user.joined");
        await first.Hears(second, "room.user.joined");
        return (host, first, second);
    }
}
