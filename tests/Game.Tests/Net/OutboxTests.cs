using System.Net.WebSockets;
using Thornveil.Network;

namespace Thornveil.Tests;

public class OutboxTests
{
    /// <summary>The relay's rooms add under their locks, and winding up a line takes more of them.</summary>
    [Fact]
    public async Task WhoAddsToABrokenLineDoesNotWindItUp()
    {
        var gate = new Lock();
        var outbox = new Outbox(sendsAtOnce: true);
        using var broken = WebSocket.CreateFromStream(new MemoryStream([]), new WebSocketCreationOptions());
        var windingUp = WindUp();

        lock (gate) outbox.Add([1]);
        Assert.False(await windingUp);

        async Task<bool> WindUp()
        {
            await Assert.ThrowsAsync<WebSocketException>(() => outbox.SendAllAsync(broken, default));
            return gate.IsHeldByCurrentThread;
        }
    }
}
