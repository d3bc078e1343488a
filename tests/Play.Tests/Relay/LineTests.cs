using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Text;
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

    /// <summary>After a bad certificate nothing may lead him to a line that everybody can read.</summary>
    [Theory]
    [InlineData("localhost", 30, "wss", "证书不受信任")]
    [InlineData("localhost", -1, "wss", "证书不在有效期内")]
    [InlineData("example.org", 30, "wss", "不是发给这个名字的")]
    [InlineData("localhost", 30, "ws", "wss://")]
    [InlineData(null, 0, "wss", "没有加密")]
    [InlineData(null, 0, "ws", "满员", 0)]
    public async Task WhoCannotConnectReadsWhy(string? name, int daysLeft, string scheme, string why, int maxLines = 50)
    {
        string? file = name is null ? null : WriteCertificate(name, daysLeft);
        await using var relay = await RelayServer.StartAsync(
            new() { Listen = new(IPAddress.Loopback, 0), CertificateFile = file, MaxPerAddress = maxLines });
        string advice = await AdviceOf($"{scheme}://localhost:{relay.Url.Port}/ws");
        Assert.Contains(why, advice);
        if (scheme == "wss" && file is not null) Assert.DoesNotMatch("ws://|relay", advice);
    }

    [Theory]
    [InlineData("ws", "SSH-2.0-OpenSSH_9.6\r\n", "不是联机服务器")]
    [InlineData("wss", "\x15\x03\x03\0\x02\x02\x28", "加密的连接没有建立起来")]
    [InlineData("wss", "", "满员")]
    public async Task WhoGetsNoProperAnswerReadsWhy(string scheme, string reply, string why)
    {
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        var advice = AdviceOf($"{scheme}://{server.LocalEndpoint}/ws");
        using var line = await server.AcceptTcpClientAsync();
        await line.GetStream().ReadAtLeastAsync(new byte[4096], 1);
        await line.GetStream().WriteAsync(Encoding.Latin1.GetBytes(reply));
        line.Close();
        Assert.Contains(why, await advice);
    }

    [Fact]
    public async Task AProxyIsAskedForTheWorldOutsideOnly()
    {
        var usual = HttpClient.DefaultProxy;
        HttpClient.DefaultProxy = new WebProxy("127.0.0.1", 1);
        try
        {
            Assert.Contains("代理 127.0.0.1:1 没有接通", await AdviceOf("ws://192.0.2.1:7420/ws"));
            Assert.Contains("--listen", await AdviceOf("ws://localhost:1/ws"));
        }
        finally
        {
            HttpClient.DefaultProxy = usual;
        }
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
        Assert.IsType<SocketEvent.Opened>(await Next(socket));

        await death.CancelAsync();
        Assert.Equal(Dialer.LineIsGone, Assert.IsType<SocketEvent.Closed>(await Next(socket)).Advice);
    }

    static async Task<string> AdviceOf(string address) =>
        Assert.IsType<SocketEvent.Closed>(await Next(new RelaySocket(new(address)))).Advice;

    static async Task<SocketEvent?> Next(RelaySocket socket)
    {
        // This only ends a run that hangs.
        for (int look = 0; look < 1200; look++, await Task.Delay(100))
            if (socket.TakeEvent() is { } next) return next;
        return null;
    }

    static string WriteCertificate(string name, int daysLeft)
    {
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        using var certificate = new CertificateRequest($"CN={name}", key, HashAlgorithmName.SHA256)
            .CreateSelfSigned(DateTimeOffset.Now.AddDays(-9), DateTimeOffset.Now.AddDays(daysLeft));
        string file = Path.Combine(Directory.CreateTempSubdirectory().FullName, "relay.pfx");
        File.WriteAllBytes(file, certificate.Export(X509ContentType.Pkcs12));
        return file;
    }
}
