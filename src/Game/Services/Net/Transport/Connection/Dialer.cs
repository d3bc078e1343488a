using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Net.WebSockets;
using System.Security.Cryptography.X509Certificates;

namespace Thornveil.Network;

/// <summary>One attempt to reach a relay, by whichever way leads there; and what the player should know if none does.</summary>
public sealed partial class Dialer(Uri relay)
{
    static readonly TimeSpan TimeToConnect = TimeSpan.FromSeconds(8), TimeToLookUp = TimeSpan.FromSeconds(2);

    /// <summary>What each address of a name gets before the next is tried beside it.</summary>
    static readonly TimeSpan HeadStart = TimeSpan.FromMilliseconds(250);

    /// <summary>This machine, the home network, and the private ones that friends share across the internet.</summary>
    static readonly IPNetwork[] Nearby =
    [
        .. new[]
        {
            "127.0.0.0/8", "10.0.0.0/8", "172.16.0.0/12", "192.168.0.0/16", "169.254.0.0/16", "100.64.0.0/10",
            "::1/128", "fc00::/7", "fe80::/10",
        }.Select(IPNetwork.Parse),
    ];

    HttpStatusCode answer;
    SslPolicyErrors certificateFaults;
    bool isOutOfDate;

    /// <summary>Null where the way is direct.</summary>
    Uri? proxy;

    volatile Socket? line;

    public async Task ConnectAsync(ClientWebSocket socket, CancellationToken end)
    {
        socket.Options.CollectHttpResponseDetails = true;
        using var attempt = CancellationTokenSource.CreateLinkedTokenSource(end);
        try
        {
            await TryAsync(socket, attempt.Token).WaitAsync(TimeToConnect, end);
        }
        finally
        {
            answer = socket.HttpStatusCode;
            await attempt.CancelAsync();
        }
    }

    /// <summary>Closes the line without a goodbye. The system forgets what it would still send when the line is back.</summary>
    public void Abort() => line?.Close(timeout: 0);

    /// <summary>
    /// The first that answers is taken. One that is dead may stand before one that is not. If none answers, the earliest failure
    /// tells most: the system names last what this machine cannot reach at all.
    /// </summary>
    internal static async Task<Socket> ReachAnyAsync(IPAddress[] addresses, int port, CancellationToken end)
    {
        using var race = CancellationTokenSource.CreateLinkedTokenSource(end);
        var untried = new Queue<IPAddress>(addresses);
        var attempts = new List<Task<Socket>>();
        Task<Socket>? failed = null;
        try
        {
            while (true)
            {
                end.ThrowIfCancellationRequested();
                if (untried.TryDequeue(out var next)) attempts.Add(ReachAsync(new(next, port), race.Token));
                var pause = Task.Delay(untried.Count > 0 ? HeadStart : Timeout.InfiniteTimeSpan, race.Token);
                if (await Task.WhenAny([.. attempts, pause]) is not Task<Socket> ended) continue;

                attempts.Remove(ended);
                if (ended.IsCompletedSuccessfully) return await ended;
                failed ??= ended;
                if (attempts.Count + untried.Count == 0) return await failed;
            }
        }
        finally
        {
            await race.CancelAsync();
            foreach (var late in attempts)
                _ = late.ContinueWith(won => won.Result.Dispose(), TaskContinuationOptions.OnlyOnRanToCompletion);
        }
    }

    static async Task<Socket> ReachAsync(IPEndPoint place, CancellationToken end)
    {
        var socket = new Socket(place.AddressFamily, SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        try
        {
            await socket.ConnectAsync(place, end);
            return socket;
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }

    /// <summary>The system's proxy leads out into the world, and knows nobody at home.</summary>
    static async Task<bool> IsNearbyAsync(string host)
    {
        try
        {
            var addresses = await Dns.GetHostAddressesAsync(host).WaitAsync(TimeToLookUp);
            return addresses.Any(address => Nearby.Any(network => network.Contains(address)));
        }
        catch (Exception e) when (e is SocketException or TimeoutException)
        {
            return false;
        }
    }

    async Task TryAsync(ClientWebSocket socket, CancellationToken end)
    {
        var system = HttpClient.DefaultProxy;
        if (!system.IsBypassed(relay) && !await IsNearbyAsync(relay.IdnHost)) proxy = system.GetProxy(relay);

        using var way = new HttpMessageInvoker(new SocketsHttpHandler
        {
            UseProxy = proxy is not null,
            ConnectCallback = async (target, token) =>
            {
                var addresses = await Dns.GetHostAddressesAsync(target.DnsEndPoint.Host, token);
                line = await ReachAnyAsync(addresses, target.DnsEndPoint.Port, token);
                return new NetworkStream(line, ownsSocket: true);
            },
            SslOptions = { RemoteCertificateValidationCallback = Trusts },
        });
        await socket.ConnectAsync(relay, way, end);
    }

    bool Trusts(object line, X509Certificate? shown, X509Chain? chain, SslPolicyErrors faults)
    {
        certificateFaults = faults;
        isOutOfDate = chain?.ChainStatus.Any(fault => fault.Status == X509ChainStatusFlags.NotTimeValid) ?? false;
        return faults == SslPolicyErrors.None;
    }
}
