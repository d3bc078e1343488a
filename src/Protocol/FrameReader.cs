using System.Net.WebSockets;

namespace Thornveil.Network;

/// <summary>Puts whole messages together from the pieces in which a WebSocket delivers them.</summary>
public sealed class FrameReader(WebSocket socket)
{
    const int UsualBytes = 4096;

    /// <summary>A long message gets a buffer of its own, so that an idle connection holds no more than this.</summary>
    readonly byte[] usual = new byte[UsualBytes];

    /// <summary>The size of the buffer for a long message.</summary>
    public int HeldBytes { get; private set; }

    /// <summary>The next message, valid until the next call; null when the other side has closed.</summary>
    /// <exception cref="InvalidDataException">It is longer than allowed.</exception>
    public async ValueTask<ReadOnlyMemory<byte>?> ReadAsync(int maxBytes, CancellationToken cancel)
    {
        HeldBytes = 0;
        byte[] buffer = usual;
        for (int length = 0; ;)
        {
            if (length == buffer.Length) Array.Resize(ref buffer, HeldBytes = Math.Min(length * 4, maxBytes + 1));
            var piece = await socket.ReceiveAsync(buffer.AsMemory(length), cancel).ConfigureAwait(false);
            if (piece.MessageType == WebSocketMessageType.Close) return null;

            length += piece.Count;
            if (length > maxBytes) throw new InvalidDataException($"a message of more than {maxBytes} bytes");
            if (piece.EndOfMessage) return buffer.AsMemory(0, length);
        }
    }
}
