using System.Net;
using System.Net.Sockets;
using Thornveil.Network;

namespace Thornveil.Tests;

public class DialerTests
{
    /// <summary>A name may have an IPv6 address that leads nowhere.</summary>
    [Fact]
    public async Task ADeadAddressDoesNotStandBeforeALivingOne()
    {
        if (!OperatingSystem.IsLinux()) return;
        IPAddress dead = IPAddress.Parse("127.0.0.2"), alive = IPAddress.Loopback;
        using var relay = new TcpListener(alive, 0);
        relay.Start();
        int port = ((IPEndPoint)relay.LocalEndpoint).Port;

        // Nobody accepts these connections, and the system ignores all that come when its queue is full.
        using var mute = new TcpListener(dead, port);
        mute.Start(backlog: 0);
        using TcpClient first = new(), second = new();
        await first.ConnectAsync(dead, port);
        _ = second.ConnectAsync(dead, port);

        using var line = await Dialer.ReachAnyAsync([dead, alive], port, CancellationToken.None);
        Assert.Equal(relay.LocalEndpoint, line.RemoteEndPoint);
    }

    /// <summary>Most relays have both an IPv4 and an IPv6 address, and many players only one kind.</summary>
    [Fact]
    public async Task AnAddressThatCannotBeReachedHidesNoClosedPort()
    {
        var fault = await Assert.ThrowsAnyAsync<SocketException>(
            () => Dialer.ReachAnyAsync([IPAddress.Loopback, IPAddress.Broadcast], port: 1, CancellationToken.None));
        Assert.Equal(SocketError.ConnectionRefused, fault.SocketErrorCode);
    }
}
