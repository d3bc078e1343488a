namespace Thornveil.Network;

/// <summary>
/// What many connections may hold together. However little of it is left, each may hold its share, so whoever hoards stops
/// nobody who merely plays.
/// </summary>
public sealed class SharedMemory(long mostBytes, long shareBytes)
{
    long heldBytes;

    /// <param name="bytes">All that one connection would hold then.</param>
    public bool Allows(long bytes) => bytes <= Math.Max(shareBytes, mostBytes - Volatile.Read(ref heldBytes));

    public void Take(long bytes) => Interlocked.Add(ref heldBytes, bytes);

    public void GiveBack(long bytes) => Take(-bytes);
}
