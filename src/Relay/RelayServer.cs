using System.Net;
using System.Net.Sockets;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.AspNetCore.Server.Kestrel.Https;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging.Console;
using Microsoft.Net.Http.Headers;

namespace Thornveil.Relay;

/// <summary>The web server around the <see cref="Lobby"/>: it turns each WebSocket into a <see cref="Connection"/>.</summary>
public sealed class RelayServer : IAsyncDisposable
{
    static readonly TimeSpan TickLength = TimeSpan.FromSeconds(0.25), PingInterval = TimeSpan.FromSeconds(5);

    /// <summary>A line that has gone dead without closing is noticed this long after a ping.</summary>
    static readonly TimeSpan PingTimeout = TimeSpan.FromSeconds(15);

    readonly RelayOptions options;
    readonly WebApplication web;
    readonly SharedMemory memory;
    readonly LineCounter lines;
    readonly Lobby lobby;
    readonly Timer ticker;

    RelayServer(RelayOptions options)
    {
        this.options = options;
        var builder = WebApplication.CreateEmptyBuilder(new());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(Configure);
        builder.Logging.AddFilter((category, _) => category == nameof(Relay));

        // A console that nobody reads must not stop the rooms.
        builder.Logging.AddConsole(console => console.QueueFullMode = ConsoleLoggerQueueFullMode.DropWrite);
        builder.Logging.AddSimpleConsole(format =>
        {
            format.SingleLine = true;
            format.TimestampFormat = "yyyy-MM-dd HH:mm:ss ";
        });

        web = builder.Build();
        var log = web.Services.GetRequiredService<ILoggerFactory>().CreateLogger(nameof(Relay));
        memory = new(options.MaxHeldBytes, shareBytes: options.MaxHeldBytes / options.MaxConnections);
        lines = new(options.MaxPerAddress, log);
        lobby = new(options, log);
        ticker = new(_ => lobby.Tick(), null, TickLength, TickLength);
        web.UseWebSockets(new() { KeepAliveInterval = PingInterval, KeepAliveTimeout = PingTimeout });
        web.Run(ServeAsync);
    }

    /// <summary>With the port that was really taken.</summary>
    public Uri Url => new(web.Urls.First().Replace("http", "ws") + Wire.Path);

    public static async Task<RelayServer> StartAsync(RelayOptions options)
    {
        var server = new RelayServer(options);
        try
        {
            await server.web.StartAsync();
        }
        catch (SocketException e)
        {
            throw new IOException($"it cannot listen on {options.Listen}: {e.Message}", e);
        }
        return server;
    }

    public Task WaitForSignalAsync() => web.WaitForShutdownAsync();

    public async ValueTask DisposeAsync()
    {
        await ticker.DisposeAsync();
        await web.StopAsync();
        await web.DisposeAsync();
    }

    void Configure(KestrelServerOptions kestrel)
    {
        kestrel.AddServerHeader = false;
        kestrel.Limits.MaxConcurrentConnections = options.MaxConnections;
        kestrel.Limits.RequestHeadersTimeout = options.TimeToAuthenticate;
        kestrel.Limits.KeepAliveTimeout = options.TimeToAuthenticate;
        kestrel.Listen(options.Listen, listener =>
        {
            listener.Protocols = HttpProtocols.Http1;
            listener.Use(serve => line => lines.ServeAsync(line, serve));
            if (options.LoadCertificate() is (var own, var chain))
                listener.UseHttps(new HttpsConnectionAdapterOptions { ServerCertificate = own, ServerCertificateChain = chain });
        });
    }

    async Task ServeAsync(HttpContext http)
    {
        if (http.Request.Path != Wire.Path || !http.WebSockets.IsWebSocketRequest)
        {
            http.Response.StatusCode = StatusCodes.Status404NotFound;
            return;
        }

        // Only a browser sends it, for a page that may come from anywhere, while the relay may listen to this machine alone.
        if (http.Request.Headers.ContainsKey(HeaderNames.Origin))
        {
            http.Response.StatusCode = StatusCodes.Status403Forbidden;
            return;
        }

        var connection = new Connection(Household.Of(http.Connection.RemoteIpAddress!), options, memory);
        if (!lobby.TryAdmit(connection))
        {
            http.Response.StatusCode = StatusCodes.Status503ServiceUnavailable;
            return;
        }

        try
        {
            using var socket = await http.WebSockets.AcceptWebSocketAsync();
            await connection.RunAsync(socket, lobby, web.Lifetime.ApplicationStopping);
        }
        finally
        {
            lobby.Forget(connection);
        }
    }
}
