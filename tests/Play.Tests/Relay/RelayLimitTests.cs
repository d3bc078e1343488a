using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Net.WebSockets;
using Microsoft.Extensions.Logging;
using Thornveil.Relay;
using static Play.Tests.Peer;
using LogLevel = Microsoft.Extensions.Logging.LogLevel;

namespace Play.Tests;

/// <summary>What a bad peer can cost, with limits small enough to reach.</summary>
public class RelayLimitTests
{
    static readonly RelayOptions Usual = new() { Listen = new(IPAddress.Loopback, 0) };

    [Fact]
    public async Task WhoNeverAuthenticatesOrFallsSilentIsCutOff()
    {
        await using var impatient = await RelayServer.StartAsync(Usual with { TimeToAuthenticate = TimeSpan.FromSeconds(2) });
        await using var deaf = await RelayServer.StartAsync(Usual with { LongestSilence = TimeSpan.FromSeconds(2) });
        using Peer known = await SignIn(impatient.Url), nameless = await Connect(impatient.Url), silent = await SignIn(deaf.Url);
        Assert.Equal([null, null], await Task.WhenAll(nameless.Next(), silent.Next()));
        await known.HearsNothing();
    }

    /// <summary>Only a host has much to say. What a guest sends at once holds up all who share his rate limit.</summary>
    [Theory]
    [InlineData(false, false, 5_000)]
    [InlineData(true, false, (64 << 10) + 1)]
    [InlineData(true, true, (8 << 20) + 1)]
    public async Task AMessageThatIsTooLongEndsItsConnection(bool signedIn, bool hosts, int bytes)
    {
        await using var relay = await RelayServer.StartAsync(Usual);
        using var peer = await (signedIn ? SignIn(relay.Url) : Connect(relay.Url));
        if (hosts) await peer.Create("a");

        // The relay may hang up before all is sent.
        await Record.ExceptionAsync(() => peer.Send(new byte[bytes]));
        Assert.Null(await peer.Next());
    }

    [Fact]
    public async Task AGuestWhoDoesNotReadIsCutOffAndDelaysNobody()
    {
        await using var relay = await RelayServer.StartAsync(Usual with { MaxQueuedBytes = 1 << 20 });
        using Peer host = await SignIn(relay.Url), asleep = await SignIn(relay.Url), awake = await SignIn(relay.Url);
        await host.Create("a");
        await asleep.Join("a");
        await awake.Join("a");

        // Far more than the system's own buffers hold.
        byte[] toRoom = Frame(20, [2, 0, .. new byte[200_000]]);
        byte[] heard = [];
        for (int sent = 0; sent < 500 && heard is not [_, _, 3, ..]; sent++)
        {
            await host.Send(toRoom);
            heard = (await awake.Next())!;
        }
        Assert.Contains($"\"room.user.offline\",\"room_id\":\"a\",\"uid\":\"{asleep.Uid}\"",
            System.Text.Encoding.UTF8.GetString(heard));
    }

    [Fact]
    public async Task RoomsAndConnectionsAreCounted()
    {
        await using var relay = await RelayServer.StartAsync(Usual with { MaxRooms = 1, MaxConnections = 2 });
        using Peer first = await SignIn(relay.Url), second = await SignIn(relay.Url);

        // To a proxy, a relay that only hangs up would look like one that is not running.
        var refusal = await Assert.ThrowsAsync<WebSocketException>(() => Connect(relay.Url));
        Assert.Contains("503", refusal.Message);

        Assert.Equal(("0", "SERVER_FULL"), (await first.Create("a"), await second.Create("b")));
        await first.Leave("a");
        Assert.Equal("0", await second.Create("b"));
    }

    /// <param name="messagesALine">After this many the flooder comes again on a new line.</param>
    [Theory]
    [InlineData(2_000, int.MaxValue)]
    [InlineData(60_000, int.MaxValue)]
    [InlineData(60_000, 30)]
    public async Task WhoFloodsAHostIsSlowedAndTheHostStays(int payloadBytes, int messagesALine)
    {
        var slow = Usual with { MaxQueuedBytes = 1 << 20, GuestBytesPerSecond = 4 << 10 };
        await using var relay = await RelayServer.StartAsync(slow);
        using Peer host = await SignIn(relay.Url), flooder = await SignIn(relay.Url);
        await host.Create("a");
        await flooder.Join("a");

        // The host takes nothing meanwhile. Where nobody slows the flood, two seconds are plenty to cut him off.
        _ = Flood();
        await Task.Delay(TimeSpan.FromSeconds(2));
        await host.Send(Hex("54 56 1E 00 00 00 00"));
        byte[]? heard;
        do heard = await host.Next();
        while (heard is not (null or [_, _, 0x1F, ..]));
        Assert.NotNull(heard);

        async Task Flood()
        {
            for (byte[] toHost = Frame(20, [1, 0, .. new byte[payloadBytes]]); ;)
            {
                using var line = await SignIn(relay.Url, flooder.Secret);
                for (int sent = 0; sent < messagesALine; sent++) await line.Send(toHost);
            }
        }
    }

    /// <summary>Five guests who join at once get 25 MB if the world is as large as any can be.</summary>
    [Fact]
    public async Task AHostMaySendFiveLargeWorldsAtOnce()
    {
        const int Pieces = 10_000;
        await using var relay = await RelayServer.StartAsync(Usual);
        using Peer host = await SignIn(relay.Url), guest = await SignIn(relay.Url);
        await ShareARoom(host, guest);

        byte[] toRoom = Frame(20, [2, 0, .. new byte[2_500]]);
        var reading = Task.Run(async () =>
        {
            for (int piece = 0; piece < Pieces; piece++) Assert.Equal(21, (await guest.Next())![2]);
        });
        for (int piece = 0; piece < Pieces; piece++) await host.Send(toRoom);
        await reading;
    }

    [Fact]
    public async Task OneAddressCannotTakeEveryPlace()
    {
        // macOS gives itself only one address.
        if (OperatingSystem.IsMacOS()) return;
        await using var relay = await RelayServer.StartAsync(Usual with { MaxPerAddress = 2 });

        // A line counts whether it has become a WebSocket or not.
        using TcpClient idle = new(), neighbour = new(new IPEndPoint(IPAddress.Parse("127.0.0.2"), 0));
        Assert.Equal("HTTP/1.1 404 Not Found", await AnswerTo(idle));
        using var player = await Connect(relay.Url);
        await Assert.ThrowsAsync<WebSocketException>(() => Connect(relay.Url));
        Assert.Equal("HTTP/1.1 404 Not Found", await AnswerTo(neighbour));

        async Task<string?> AnswerTo(TcpClient line)
        {
            await line.ConnectAsync(relay.Url.Host, relay.Url.Port);
            await line.GetStream().WriteAsync("GET / HTTP/1.1\r\nHost: a\r\n\r\n"u8.ToArray());
            return await new StreamReader(line.GetStream()).ReadLineAsync();
        }
    }

    /// <summary>A room stays for a while without its host, whose line is free for another meanwhile.</summary>
    [Fact]
    public async Task HostsWhoHaveGoneMakeNoPlaceForMoreRooms()
    {
        await using var relay = await RelayServer.StartAsync(Usual with { MaxPerAddress = 2 });
        foreach (var (room, answer) in new[] { ("a", "0"), ("b", "0"), ("c", "SERVER_FULL") })
        {
            Peer? host = null;
            while (host is null) await Record.ExceptionAsync(async () => host = await SignIn(relay.Url));
            Assert.Equal(answer, await host.Create(room));
            host.Dispose();
        }
    }

    [Fact]
    public async Task ARoomSaysOnlySoMuchOfItself()
    {
        await using var relay = await RelayServer.StartAsync(Usual);
        using var host = await SignIn(relay.Url);
        Assert.Equal("INVALID_CMD", await host.Create("a", description: new('长', 1_000)));
        Assert.Equal("0", await host.Create("a", description: new('长', 60)));
    }

    /// <summary>Each of them keeps well within what a single one may hold.</summary>
    [Fact]
    public async Task ManyWhoHoldMuchAreCutOffBeforeTheMemoryIsGone()
    {
        await using var relay = await RelayServer.StartAsync(Usual with { MaxHeldBytes = 8 << 20 });
        using Peer host = await SignIn(relay.Url), guest = await SignIn(relay.Url);
        await ShareARoom(host, guest);

        var hoarders = await Task.WhenAll(Enumerable.Range(0, 10).Select(_ => SignIn(relay.Url)));
        for (int n = 0; n < hoarders.Length; n++) await hoarders[n].Create($"hoard{n}");
        foreach (var hoarder in hoarders)
            await Record.ExceptionAsync(() => hoarder.SendBeginning(new byte[3 << 20]));
        Assert.Null(await await Task.WhenAny(hoarders.Select(hoarder => hoarder.Next())));

        await host.Send(Hex("54 56 14 00 00 00 03  02 00 07"));
        Assert.Equal(7, (await guest.Next())![^1]);
    }

    /// <summary>The beginnings of long messages that never end, and hold memory all the while.</summary>
    [Fact]
    public async Task WhoHoardsAllMemoryStopsNobodyWhoPlays()
    {
        await using var relay = await RelayServer.StartAsync(Usual with { MaxHeldBytes = 6 << 20 });
        using Peer host = await SignIn(relay.Url), guest = await SignIn(relay.Url);
        await ShareARoom(host, guest);

        int[] beginnings = [3 << 20, .. Thrice(600_000), .. Thrice(150_000), .. Thrice(40_000), .. Thrice(10_000), 10_000];
        var hoarders = await Task.WhenAll(beginnings.Select(_ => SignIn(relay.Url)));
        for (int n = 0; n < hoarders.Length; n++) await hoarders[n].Create($"hoard{n}");
        using var witness = await SignIn(relay.Url);
        await witness.Join("hoard0");
        await hoarders[0].Hears(witness, "room.user.joined");
        for (int n = 0; n < hoarders.Length; n++) await hoarders[n].SendBeginning(new byte[beginnings[n]]);

        await Passes(new byte[10]);
        Assert.Null(await hoarders[0].Next());

        // His line breaks a moment before the relay has his memory back.
        await witness.Hears(hoarders[0], "room.user.offline");
        await Passes(new byte[100_000]);

        static IEnumerable<int> Thrice(int bytes) => Enumerable.Repeat(bytes, 3);

        async Task Passes(byte[] payload)
        {
            await host.Send(Frame(20, [2, 0, .. payload]));
            Assert.Equal(21, (await guest.Next())![2]);
        }
    }

    [Theory]
    [InlineData("http://localhost:7420")]
    [InlineData("https://example.org")]
    [InlineData("null")]
    public async Task NoWebPageGetsIn(string origin)
    {
        await using var relay = await RelayServer.StartAsync(Usual);
        await Assert.ThrowsAsync<WebSocketException>(() => Connect(relay.Url, origin: origin));
    }

    [Theory]
    [InlineData("192.0.2.7", "192.0.2.7")]
    [InlineData("::ffff:192.0.2.7", "192.0.2.7")]
    [InlineData("2001:db8:1:2:3:4:5:6", "2001:db8:1:2::")]
    [InlineData("2001:db8:1:2:ffff::1", "2001:db8:1:2::")]
    [InlineData("2001:db8:1:3:3:4:5:6", "2001:db8:1:3::")]
    [InlineData("fe80::1%2", "fe80::")]
    public void AHomeCountsOnceHoweverManyAddressesItHas(string address, string household) =>
        Assert.Equal(IPAddress.Parse(household), Household.Of(IPAddress.Parse(address)));

    [Fact]
    public async Task ANewConnectionDoesNotBuyMoreGuesses()
    {
        await using var relay = await RelayServer.StartAsync(Usual);
        using Peer host = await SignIn(relay.Url), guesser = await SignIn(relay.Url), sameGuesser = await SignIn(relay.Url);
        await host.Create("a", password: "7");
        for (int guess = 0; guess < 5; guess++) Assert.Equal("ROOM_PASSWORD_INVALID", await guesser.Join("a", $"{guess}"));
        Assert.Equal("TOO_MANY_ATTEMPTS", await sameGuesser.Join("a", "7"));
    }

    /// <summary>The proxy itself has one address, and stands on the relay's machine.</summary>
    [Fact]
    public async Task BehindAProxyEachHouseholdAnswersForItself()
    {
        await using var relay = await RelayServer.StartAsync(Usual with { MaxPerAddress = 2 });

        // When it has just been restarted, all its players come at once.
        using TcpClient justCome = new(), justComeToo = new();
        await justCome.ConnectAsync(relay.Url.Host, relay.Url.Port);
        await justComeToo.ConnectAsync(relay.Url.Host, relay.Url.Port);

        using Peer host = await SignInFrom("192.0.2.1"), guesser = await SignInFrom("192.0.2.2");
        using Peer friend = await SignInFrom("192.0.2.3"), brother = await SignInFrom("192.0.2.3");
        await Assert.ThrowsAsync<WebSocketException>(() => SignInFrom("192.0.2.3"));

        await host.Create("a", password: "7");
        for (int guess = 0; guess < 5; guess++) await guesser.Join("a", $"{guess}");
        Assert.Equal("TOO_MANY_ATTEMPTS", await guesser.Join("a", "7"));
        Assert.Equal("0", await friend.Join("a", "7"));

        Task<Peer> SignInFrom(string address) => SignIn(relay.Url, forwardedFor: address);
    }

    /// <summary>The system ends a program that needs more files than it may have, and a log may have no room left.</summary>
    [Fact]
    public async Task NeitherACrowdOfLinesNorAFullDiskEndsIt()
    {
        if (!OperatingSystem.IsLinux()) return;
        using var freePort = new TcpListener(IPAddress.Loopback, 0);
        freePort.Start();
        var place = (IPEndPoint)freePort.LocalEndpoint;
        freePort.Stop();
        const string Start = "ulimit -n 330; exec dotnet \"$0\" --listen \"$1\" --per-address 9999 >/dev/full";
        using var relay = Process.Start("sh", ["-c", Start, typeof(RelayServer).Assembly.Location, $"{place}"]);
        try
        {
            Peer? player = null;
            while (player is null && !relay.HasExited)
                await Record.ExceptionAsync(async () => player = await SignIn(new($"ws://{place}/ws")));

            var crowd = Enumerable.Range(0, 1_000).Select(_ => new TcpClient()).ToList();
            foreach (var line in crowd) await Record.ExceptionAsync(() => line.ConnectAsync(place));
            await player!.HearsNothing();
            crowd.ForEach(line => line.Dispose());
            player.Dispose();
        }
        finally
        {
            relay.Kill();
        }
    }

    [Fact]
    public void AFloodDoesNotFillTheDiskWithWhatIsSaidOfIt()
    {
        var disk = new LineCount();
        var log = new RateLimitedLog(disk);
        for (int line = 0; line < 2 * RateLimitedLog.MaxLinesAMinute; line++) log.LogWarning("No place");
        Assert.Equal(RateLimitedLog.MaxLinesAMinute, disk.Lines);
    }

    static async Task ShareARoom(Peer host, Peer guest)
    {
        await host.Create("a");
        await guest.Join("a");
        await host.Hears(guest, "room.user.joined");
    }

    sealed class LineCount : ILogger
    {
        public int Lines { get; private set; }

        public void Log<T>(LogLevel level, EventId id, T state, Exception? fault, Func<T, Exception?, string> format) => Lines++;

        public bool IsEnabled(LogLevel level) => true;

        public IDisposable? BeginScope<T>(T state) where T : notnull => null;
    }
}
