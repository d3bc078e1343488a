namespace Thornveil.Network;

/// <summary>
/// What many connections may hold together. Each is refused whatever is more than all that is left, so the greediest fail first
/// and there is always some left for the others.
/// </summary>
public sealed class SharedMemory(long mostBytes)
{
    long heldBytes;

    public long BytesLeft => mostBytes - Volatile.Read(ref heldBytes);

    public void Take(long bytes) => Interlocked.Add(ref heldBytes, bytes);

    public void GiveBack(long bytes) => Take(-bytes);
}
