using System.Collections.Concurrent;
using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Text;

namespace Thornveil.Tests;

/// <summary>A web server on this machine, whose certificate the game trusts until its next start.</summary>
sealed class HttpsServer : IDisposable
{
    public sealed record Request(string Method, string Target, byte[] Body)
    {
        public string? this[string field] => System.Web.HttpUtility.ParseQueryString(Target.Split('?', 2)[1])[field];
    }

    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly X509Certificate2 certificate = new CertificateRequest("CN=localhost", ECDsa.Create(), HashAlgorithmName.SHA256)
        .CreateSelfSigned(DateTimeOffset.Now.AddDays(-1), DateTimeOffset.Now.AddDays(1));

    public HttpsServer()
    {
        listener.Start();
        BeTrusted();
        Task.Run(async () =>
        {
            while (true) Serve(await listener.AcceptTcpClientAsync());
        });
    }

    /// <summary>Null is answered with status 500.</summary>
    public Func<Request, byte[]?> Answer { get; set; } = _ => null;

    public int Port => ((IPEndPoint)listener.LocalEndpoint).Port;
    public string Address => $"https://localhost:{Port}/";
    public bool WasReached { get; private set; }
    public ConcurrentQueue<Request> Asked { get; } = [];

    /// <summary>A restarted game has forgotten the certificate.</summary>
    public void BeTrusted() => HttpUtil.Client = new(new HttpClientHandler
    {
        UseProxy = false,
        ServerCertificateCustomValidationCallback = (_, shown, _, _) => certificate.Equals(shown),
    });

    public void Says(string? text) => Answer = _ => text is null ? null : Encoding.UTF8.GetBytes(text);

    public void Dispose() => listener.Dispose();

    /// <summary>In Latin-1 a character is a byte, so one reader serves for head and body.</summary>
    void Serve(TcpClient client)
    {
        WasReached = true;
        using var stream = new SslStream(client.GetStream());
        stream.AuthenticateAsServer(certificate);
        var reader = new StreamReader(stream, Encoding.Latin1);
        var head = new List<string>();
        while (reader.ReadLine() is { Length: > 0 } line) head.Add(line);
        string? length = head.Find(line => line.StartsWith("Content-Length"))?.Split(' ')[1];
        var body = new char[int.Parse(length ?? "0")];
        if (body.Length > 0) reader.ReadBlock(body);

        string[] firstLine = head[0].Split(' ');
        var request = new Request(Method: firstLine[0], Target: firstLine[1], Encoding.Latin1.GetBytes(body));
        Asked.Enqueue(request);
        byte[]? reply = Answer(request);
        string status = reply is null ? "500 Broken" : "200 OK";
        string lines = $"HTTP/1.1 {status}\r\nConnection: close\r\nContent-Length: {reply?.Length ?? 0}\r\n\r\n";
        stream.Write([.. Encoding.Latin1.GetBytes(lines), .. reply ?? []]);
    }
}
