using System.Net;
using System.Net.Sockets;
using Thornveil.Network;

namespace Thornveil.Tests;

public class DialerTests
{
    /// <summary>A name may have an address of the newer kind that leads nowhere.</summary>
    [Fact]
    public async Task ADeadAddressDoesNotStandBeforeALivingOne()
    {
        if (!OperatingSystem.IsLinux()) return;
        IPAddress dead = IPAddress.Parse("127.0.0.2"), alive = IPAddress.Loopback;
        using var relay = new TcpListener(alive, 0);
        relay.Start();
        int port = ((IPEndPoint)relay.LocalEndpoint).Port;

        // Nobody takes these lines, and the system ignores all that come when its queue is full.
        using var mute = new TcpListener(dead, port);
        mute.Start(backlog: 0);
        using TcpClient first = new(), second = new();
        await first.ConnectAsync(dead, port);
        _ = second.ConnectAsync(dead, port);

        using var line = await Dialer.ReachAnyAsync([dead, alive], port, CancellationToken.None);
        Assert.Equal(relay.LocalEndpoint, line.RemoteEndPoint);
    }

    /// <summary>Most relays have an address of either kind, and many players only one.</summary>
    [Fact]
    public async Task AnAddressThatCannotBeReachedHidesNoClosedPort()
    {
        var fault = await Assert.ThrowsAnyAsync<SocketException>(
            () => Dialer.ReachAnyAsync([IPAddress.Loopback, IPAddress.Broadcast], port: 1, CancellationToken.None));
        Assert.Equal(SocketError.ConnectionRefused, fault.SocketErrorCode);
    }
}
