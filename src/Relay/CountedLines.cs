using System.Net;
using Microsoft.AspNetCore.Connections;

namespace Thornveil.Relay;

/// <summary>
/// Closes a line that gets no place before it accepts the next one, so that no crowd of them takes all file descriptors.
/// </summary>
sealed class CountedLines(LineCounter counter, IConnectionListenerFactory sockets) : IConnectionListenerFactory
{
    public async ValueTask<IConnectionListener> BindAsync(EndPoint place, CancellationToken cancel) =>
        new Listener(counter, await sockets.BindAsync(place, cancel));

    sealed class Listener(LineCounter counter, IConnectionListener sockets) : IConnectionListener
    {
        public EndPoint EndPoint => sockets.EndPoint;

        public async ValueTask<ConnectionContext?> AcceptAsync(CancellationToken cancel)
        {
            while (await sockets.AcceptAsync(cancel) is { } line)
            {
                if (line.RemoteEndPoint is IPEndPoint from && counter.TryAccept(line.ConnectionId, from.Address))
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
