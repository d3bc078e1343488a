using System.IO.Compression;
using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Text;
using Engine.Storage;

namespace Thornveil.Tests;

public class ArchiveTransferTests : SavedVersionsFixture
{
    [Fact]
    public void AnArchiveGoesToTheServerAndComesBack()
    {
        using var server = new ArchiveServer();
        Preferences.SetString(nameof(AppData.gmUrl), $"https://localhost:{server.Port}/");
        ArchiveTransfer.UpLoadSave();
        UntilTold("上传成功");
        Stamp(2);
        Save();

        Relaunch();
        ArchiveTransfer.DownLoadSave();
        UntilTold("下载成功");
        Reenter();
        Assert.Equal((1, 1), Versions);
        Assert.Equal(["POST /upload.php", "GET /download.php?file=Archives.zip"],
            server.Asked.Select(line => line.Split('&')[0]));
    }

    [Theory]
    [InlineData("")]
    [InlineData("http://localhost:{0}")]
    public void NothingIsSentWithoutASecureAddress(string setting)
    {
        using var server = new ArchiveServer();
        Preferences.SetString(nameof(AppData.gmUrl), string.Format(setting, server.Port));
        ArchiveTransfer.UpLoadSave();
        UntilTold("上传失败");
        Assert.False(server.WasReached);
    }

    [Fact]
    public void AnImportReplacesTheArchiveOnlyByASoundOne()
    {
        using var packed = new MemoryStream();
        packed.Write(ArchiveTransfer.Pack());
        using (var zip = new ZipArchive(packed, ZipArchiveMode.Update, leaveOpen: true)) zip.CreateEntry("../escaped.txt");
        byte[] sound = packed.ToArray(), spoilt = [.. sound];
        spoilt.AsSpan(sound.Length / 3, 200).Fill(0x55);
        Stamp(2);
        Save();

        Relaunch();
        Assert.All([spoilt, sound[..^100], []], (byte[] zip) => Assert.False(ArchiveTransfer.TryImport(zip)));
        Reenter();
        Assert.Equal((2, 2), Versions);

        Relaunch();
        Assert.True(ArchiveTransfer.TryImport(sound));
        Reenter();
        Assert.Equal((1, 1), Versions);
        Assert.DoesNotContain(AllFiles(), file => file.Contains("escaped"));
    }

    static void UntilTold(string tip)
    {
        SpinWait.SpinUntil(() =>
        {
            Frames();
            return LastTip is not null;
        }, TimeSpan.FromSeconds(30));
        Assert.Equal(tip, LastTip);
    }

    /// <summary>Keeps the last zip that was posted and hands it out again, over https on this machine.</summary>
    sealed class ArchiveServer : IDisposable
    {
        readonly TcpListener listener = new(IPAddress.Loopback, 0);
        readonly HttpClient usualClient = HttpUtil.Client;
        readonly X509Certificate2 certificate = new CertificateRequest("CN=localhost", ECDsa.Create(), HashAlgorithmName.SHA256)
            .CreateSelfSigned(DateTimeOffset.Now.AddDays(-1), DateTimeOffset.Now.AddDays(1));

        string zip = "";

        public ArchiveServer()
        {
            listener.Start();
            HttpUtil.Client = new(new HttpClientHandler
            {
                UseProxy = false,
                ServerCertificateCustomValidationCallback = (_, shown, _, _) => certificate.Equals(shown),
            });
            Task.Run(async () =>
            {
                while (true) Answer(await listener.AcceptTcpClientAsync());
            });
        }

        public int Port => ((IPEndPoint)listener.LocalEndpoint).Port;
        public bool WasReached { get; private set; }
        public List<string> Asked { get; } = [];

        public void Dispose()
        {
            HttpUtil.Client = usualClient;
            listener.Dispose();
        }

        /// <summary>In Latin-1 a character is a byte, so the zip passes through as text.</summary>
        void Answer(TcpClient client)
        {
            WasReached = true;
            using var stream = new SslStream(client.GetStream());
            stream.AuthenticateAsServer(certificate);
            var request = new StreamReader(stream, Encoding.Latin1);
            var head = new List<string>();
            while (request.ReadLine() is { Length: > 0 } line) head.Add(line);
            Asked.Add(head[0][..head[0].LastIndexOf(' ')]);

            string reply = zip;
            if (head.Find(line => line.StartsWith("Content-Length")) is { } length)
            {
                var form = new char[int.Parse(length.Split(' ')[1])];
                request.ReadBlock(form);
                string boundary = new(form, 0, form.IndexOf('\r'));
                string file = new string(form).Split(boundary).Single(part => part.Contains("name=file; filename=Archives.zip"));
                zip = file.Split("\r\n\r\n", 2)[1][..^2];
                reply = "{\"status\":1,\"msg\":\"\"}";
            }
            stream.Write(Encoding.Latin1.GetBytes(
                $"HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: {reply.Length}\r\n\r\n{reply}"));
        }
    }
}
