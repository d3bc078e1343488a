using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using Thornveil.Network;
using Thornveil.Relay;
using Thornveil.Scenarios;

namespace Play.Tests;

/// <summary>The game's own socket on a real line.</summary>
public class LineTests
{
    [Fact]
    public async Task TheGameSpeaksTlsButOnlyToARelayItTrusts()
    {
        if (!OperatingSystem.IsLinux()) return;
        var folder = Directory.CreateTempSubdirectory();
        string Write(string name, params string[] lines)
        {
            File.WriteAllLines(Path.Combine(folder.FullName, name), lines);
            return Path.Combine(folder.FullName, name);
        }

        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        using var certificate = new CertificateRequest("CN=localhost", key, HashAlgorithmName.SHA256)
            .CreateSelfSigned(DateTimeOffset.Now.AddDays(-1), DateTimeOffset.Now.AddDays(1));
        string own = Path.Combine(folder.FullName, "relay.pfx");
        await File.WriteAllBytesAsync(own, certificate.Export(X509ContentType.Pkcs12));
        using var relay = new RelayProcess("--certificate", own);

        string[] play = ["--headless", "--server", $"wss://localhost:{relay.Url.Port}", "--scenario"];
        string trust = $"SSL_CERT_FILE={Write("trusted.pem", certificate.ExportCertificatePem())}";
        var runs = await Task.WhenAll(
            TheProgram.Run([trust, .. play, Write("trusting.txt", "go online", "expect session == inLobby")]),
            TheProgram.Run([.. play, Write("wary.txt", "go online", "expect session == idle")]));
        folder.Delete(recursive: true);
        Assert.All(runs, run => Assert.True(run.ExitCode == 0, run.Output));
    }

    [Fact]
    public async Task ALineThatDiesWithoutClosingIsGivenUp()
    {
        await using var relay = await RelayServer.StartAsync(new() { Listen = new(IPAddress.Loopback, 0) });
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        var socket = new RelaySocket(new($"ws://{listener.LocalEndpoint}{Wire.Path}"));

        using TcpClient game = await listener.AcceptTcpClientAsync(), onward = new(relay.Url.Host, relay.Url.Port);
        using var death = new CancellationTokenSource();
        _ = game.GetStream().CopyToAsync(onward.GetStream(), death.Token);
        _ = onward.GetStream().CopyToAsync(game.GetStream(), death.Token);
        Assert.IsType<SocketEvent.Opened>(await Next());

        await death.CancelAsync();
        Assert.NotNull(Assert.IsType<SocketEvent.Closed>(await Next()).Error);

        async Task<SocketEvent?> Next()
        {
            // This only ends a run that hangs.
            for (int look = 0; look < 1200; look++, await Task.Delay(100))
                if (socket.TakeEvent() is { } next) return next;
            return null;
        }
    }
}
