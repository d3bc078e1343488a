using System.Net.WebSockets;

namespace Thornveil.Network;

/// <summary>Puts whole messages together from the pieces in which a WebSocket delivers them.</summary>
/// <param name="memory">Whoever reads from many shares it among them.</param>
public sealed class FrameReader(WebSocket socket, SharedMemory? memory = null)
{
    const int UsualBytes = 4096;

    /// <summary>A long message gets a buffer of its own, so that an idle connection holds no more than this.</summary>
    readonly byte[] usual = new byte[UsualBytes];

    /// <summary>Taken for a long message.</summary>
    public int HeldBytes { get; private set; }

    /// <summary>The next message, valid until the next call; null when the other side has closed.</summary>
    /// <exception cref="InvalidDataException">It is longer than allowed, or than the memory that is left.</exception>
    public async ValueTask<ReadOnlyMemory<byte>?> ReadAsync(int maxBytes, CancellationToken cancel)
    {
        Release();
        byte[] buffer = usual;
        for (int length = 0; ;)
        {
            if (length == buffer.Length) Array.Resize(ref buffer, TakeMemory(Math.Min(length * 4, maxBytes + 1)));
            var piece = await socket.ReceiveAsync(buffer.AsMemory(length), cancel).ConfigureAwait(false);
            if (piece.MessageType == WebSocketMessageType.Close) return null;

            length += piece.Count;
            if (length > maxBytes) throw new InvalidDataException($"a message of more than {maxBytes} bytes");
            if (piece.EndOfMessage) return buffer.AsMemory(0, length);
        }
    }

    /// <summary>Gives back the memory of the latest message, or of a part of one.</summary>
    public void Release()
    {
        memory?.GiveBack(HeldBytes);
        HeldBytes = 0;
    }

    int TakeMemory(int bytes)
    {
        if (memory?.Allows(bytes) == false) throw new InvalidDataException("a message for which no memory is left");
        memory?.Take(bytes - HeldBytes);
        return HeldBytes = bytes;
    }
}
