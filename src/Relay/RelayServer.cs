using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.HttpOverrides;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.AspNetCore.Server.Kestrel.Https;
using Microsoft.AspNetCore.Server.Kestrel.Transport.Sockets;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging.Console;
using Microsoft.Net.Http.Headers;

namespace Thornveil.Relay;

/// <summary>The web server around the <see cref="Lobby"/>: it turns each WebSocket into a <see cref="Connection"/>.</summary>
public sealed class RelayServer : IAsyncDisposable
{
    /// <summary>A host and a guest.</summary>
    const int MinLines = 2;

    static readonly TimeSpan TickLength = TimeSpan.FromSeconds(0.25), PingInterval = TimeSpan.FromSeconds(5);

    /// <summary>A line that has gone dead without closing is noticed this long after a ping.</summary>
    static readonly TimeSpan PingTimeout = TimeSpan.FromSeconds(15);

    readonly RelayOptions options;
    readonly ILoggerFactory logs = LoggerFactory.Create(WriteToConsole);
    readonly CertificateFile? certificate;
    readonly ConnectionLimiter limiter;
    readonly Lobby lobby;
    readonly WebApplication web;
    readonly Timer ticker;

    RelayServer(RelayOptions options)
    {
        this.options = options;
        var log = new RateLimitedLog(logs.CreateLogger(nameof(Relay)));
        certificate = options.CertificateFile is { } file ? new(file, log) : null;
        limiter = new(options, log);
        lobby = new(options, log);

        var builder = WebApplication.CreateEmptyBuilder(new());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(Configure);
        builder.Services.AddSingleton<IConnectionListenerFactory>(services =>
            new LimitedListenerFactory(limiter, ActivatorUtilities.CreateInstance<SocketTransportFactory>(services)));
        web = builder.Build();

        // Unless told otherwise, it believes only a proxy on this machine.
        web.UseForwardedHeaders(new() { ForwardedHeaders = ForwardedHeaders.XForwardedFor });
        web.UseWebSockets(new() { KeepAliveInterval = PingInterval, KeepAliveTimeout = PingTimeout });
        web.Run(ServeAsync);
        ticker = new(_ => lobby.Tick(), null, TickLength, TickLength);
    }

    /// <summary>With the port that was really taken.</summary>
    public Uri Url => new(web.Urls.First().Replace("http", "ws") + Wire.Path);

    public static async Task<RelayServer> StartAsync(RelayOptions options)
    {
        if (FileDescriptors.MaxLines < MinLines) throw new IOException(FileDescriptors.Advice);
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
        logs.Dispose();
    }

    static void WriteToConsole(ILoggingBuilder logging)
    {
        // A console that nobody reads must not stop the rooms.
        logging.AddConsole(console => console.QueueFullMode = ConsoleLoggerQueueFullMode.DropWrite);
        logging.AddSimpleConsole(format =>
        {
            format.SingleLine = true;
            format.TimestampFormat = "yyyy-MM-dd HH:mm:ss ";
        });
    }

    void Configure(KestrelServerOptions kestrel)
    {
        kestrel.AddServerHeader = false;
        kestrel.Limits.RequestHeadersTimeout = options.TimeToAuthenticate;
        kestrel.Limits.KeepAliveTimeout = options.TimeToAuthenticate;
        kestrel.Listen(options.Listen, listener =>
        {
            listener.Protocols = HttpProtocols.Http1;
            listener.Use(serve => line => ServeAsync(line, serve));
            if (certificate is not null)
                listener.UseHttps(new TlsHandshakeCallbackOptions { OnConnection = _ => new(Encryption()) });
        });

        SslServerAuthenticationOptions Encryption() => new() { ServerCertificateContext = certificate.Latest() };
    }

    async Task ServeAsync(ConnectionContext line, ConnectionDelegate serve)
    {
        try
        {
            await serve(line);
        }
        finally
        {
            limiter.Forget(line.ConnectionId);
        }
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

        var household = Household.Of(http.Connection.RemoteIpAddress!);
        if (!limiter.TryAdmit(http.Connection.Id, household))
        {
            http.Response.StatusCode = StatusCodes.Status503ServiceUnavailable;
            http.Response.Headers.Connection = "close";
            return;
        }

        var connection = new Connection(household, options);
        lobby.Admit(connection);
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
