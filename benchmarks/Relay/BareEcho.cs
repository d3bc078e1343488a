using System.Diagnostics;
using System.Net;
using System.Net.WebSockets;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;

namespace Benchmarks;

/// <summary>
/// The relay's web server without the relay, in a process of its own. It sends each message back, as often as the connection's
/// path says, so that as many messages leave it as leave the relay.
/// </summary>
sealed class BareEcho : IDisposable
{
    public const string Argument = "--serve-bare-echo";

    readonly Process process = Process.Start(
        new ProcessStartInfo("dotnet", [typeof(BareEcho).Assembly.Location, Argument]) { RedirectStandardOutput = true })!;

    readonly string address;

    public BareEcho() => address = process.StandardOutput.ReadLine()!.Replace("http", "ws");

    public static async Task ServeAsync()
    {
        var builder = WebApplication.CreateEmptyBuilder(new());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(kestrel => kestrel.Listen(IPAddress.Loopback, 0));
        var web = builder.Build();
        web.UseWebSockets();
        web.Run(async http =>
            await EchoAsync(await http.WebSockets.AcceptWebSocketAsync(), int.Parse(http.Request.Path.Value![1..])));
        await web.StartAsync();
        Console.WriteLine(web.Urls.First());
        await Task.Delay(Timeout.Infinite);
    }

    public Uri UrlFor(int echoes) => new($"{address}/{echoes}");

    public void Dispose() => process.Kill();

    static async Task EchoAsync(WebSocket socket, int echoes)
    {
        var buffer = new byte[4096];
        while (await socket.ReceiveAsync(buffer.AsMemory(), default) is { MessageType: WebSocketMessageType.Binary } piece)
            for (int echo = 0; echo < echoes; echo++)
                await socket.SendAsync(buffer.AsMemory(0, piece.Count), piece.MessageType, piece.EndOfMessage, default);
    }
}
