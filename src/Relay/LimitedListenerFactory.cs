using System.Net;
using Microsoft.AspNetCore.Connections;

namespace Thornveil.Relay;

/// <summary>
/// Closes a line that gets no place before it accepts the next one, so that no crowd of them takes all file descriptors.
/// </summary>
sealed class LimitedListenerFactory(ConnectionLimiter limiter, IConnectionListenerFactory sockets) : IConnectionListenerFactory
{
    public async ValueTask<IConnectionListener> BindAsync(EndPoint place, CancellationToken cancel) =>
        new Listener(limiter, await sockets.BindAsync(place, cancel));

    sealed class Listener(ConnectionLimiter limiter, IConnectionListener sockets) : IConnectionListener
    {
        public EndPoint EndPoint => sockets.EndPoint;

        public async ValueTask<ConnectionContext?> AcceptAsync(CancellationToken cancel)
        {
            while (await sockets.AcceptAsync(cancel) is { } line)
            {
                if (line.RemoteEndPoint is IPEndPoint from && limiter.TryAccept(line.ConnectionId, from.Address))
                    return line;
                line.Abort();
                await line.DisposeAsync();
            }
            return null;
        }

        public ValueTask UnbindAsync(CancellationToken cancel) => sockets.UnbindAsync(cancel);

        public ValueTask DisposeAsync() => sockets.DisposeAsync();
    }
}
