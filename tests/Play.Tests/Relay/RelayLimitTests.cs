using System.Diagnostics;
using System.Net;
using System.Net.WebSockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using Thornveil.Relay;
using Thornveil.Scenarios;
using static Play.Tests.Peer;

namespace Play.Tests;

/// <summary>What a bad peer can cost, with limits small enough to reach; and the relay as a program.</summary>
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

    [Theory]
    [InlineData(false, 5_000)]
    [InlineData(true, (8 << 20) + 1)]
    public async Task AMessageThatIsTooLongEndsItsConnection(bool signedIn, int bytes)
    {
        await using var relay = await RelayServer.StartAsync(Usual);
        using var peer = await (signedIn ? SignIn(relay.Url) : Connect(relay.Url));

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
        await Assert.ThrowsAsync<WebSocketException>(() => Connect(relay.Url));

        Assert.Equal(("0", "SERVER_FULL"), (await first.Create("a"), await second.Create("b")));
        await first.Leave("a");
        Assert.Equal("0", await second.Create("b"));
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

    [Fact]
    public async Task ANewConnectionDoesNotBuyMoreGuesses()
    {
        await using var relay = await RelayServer.StartAsync(Usual);
        using Peer host = await SignIn(relay.Url), guesser = await SignIn(relay.Url), sameGuesser = await SignIn(relay.Url);
        await host.Create("a", password: "7");
        for (int guess = 0; guess < 5; guess++) Assert.Equal("ROOM_PASSWORD_INVALID", await guesser.Join("a", $"{guess}"));
        Assert.Equal("TOO_MANY_ATTEMPTS", await sameGuesser.Join("a", "7"));
    }

    [Fact]
    public async Task ItSpeaksTlsAndEndsInOrderOnASignal()
    {
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        using var certificate = new CertificateRequest("CN=localhost", key, HashAlgorithmName.SHA256)
            .CreateSelfSigned(DateTimeOffset.Now.AddDays(-1), DateTimeOffset.Now.AddDays(1));
        string file = Path.GetTempFileName();
        await File.WriteAllLinesAsync(file, [key.ExportPkcs8PrivateKeyPem(), certificate.ExportCertificatePem()]);
        using var relay = new RelayProcess("--certificate", file);
        File.Delete(file);

        Assert.Equal("wss", relay.Url.Scheme);
        using var peer = await Connect(relay.Url, trustedThumbprint: certificate.Thumbprint);
        await peer.HearsNothing();
        if (OperatingSystem.IsWindows()) return;

        Process.Start("sh", ["-c", $"kill -TERM {relay.Process.Id}"]);
        Assert.Null(await peer.Next());
        await relay.Process.WaitForExitAsync();
        Assert.Equal(0, relay.Process.ExitCode);
    }
}
