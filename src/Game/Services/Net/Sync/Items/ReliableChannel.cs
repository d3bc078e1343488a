using System.IO.Hashing;

namespace Thornveil.Network;

/// <summary>
/// One side of the channel for dealings between a guest and his host. Each is numbered by a note that goes before it, and kept
/// until the other side confirms it; they are taken only in order. So whatever a line loses can simply be sent again.
/// </summary>
/// <remarks>No count ever goes back, so a game that was restarted joins in where the other stands.</remarks>
public sealed class ReliableChannel(Action<ChannelNote> sendNote, Action<byte[]> sendDealing)
{
    /// <summary>Far more than a line can lose before it is given up. Only one who never confirms gets there.</summary>
    const int MaxKept = 10_000;

    readonly Queue<byte[]> unconfirmed = [];

    /// <summary>The number of the first unconfirmed dealing, and how many of the other side's have been taken.</summary>
    uint oldest, taken;

    ChannelNote announced;

    /// <summary>The other side has one too. With a version that has none, dealings are messages like any other.</summary>
    public bool IsShared { get; private set; }

    /// <summary>How many dealings have been sent.</summary>
    public uint Count => oldest + (uint)unconfirmed.Count;

    /// <summary>The other side has taken all that was sent.</summary>
    public bool IsSettled => unconfirmed.Count == 0;

    public IEnumerable<byte[]> Unconfirmed => unconfirmed;

    public bool IsConfirmedUpTo(uint count) => count <= oldest;

    public void Send(byte[] dealing)
    {
        if (!IsShared)
        {
            sendDealing(dealing);
            return;
        }

        if (unconfirmed.Count == MaxKept) ForgetUpTo(oldest + 1);
        Transmit(dealing, Count);
        unconfirmed.Enqueue(dealing);
    }

    /// <summary>Tells the other side where this one stands.</summary>
    public void Confirm() => sendNote(new(taken, oldest));

    public void Resend()
    {
        Confirm();
        uint number = oldest;
        foreach (byte[] dealing in unconfirmed) Transmit(dealing, number++);
    }

    /// <summary>
    /// What is unconfirmed must not happen any more, and is not sent again. Its numbers stay used, since the other side may
    /// have taken it all the same.
    /// </summary>
    public void Withdraw() => ForgetUpTo(Count);

    public void Hear(ChannelNote note)
    {
        IsShared = true;
        ForgetUpTo(note.Taken);
        taken = Math.Max(taken, note.Oldest);
        announced = note;
    }

    /// <summary>False for one that was taken before, or that comes ahead of its turn.</summary>
    public bool TryTake(ReadOnlySpan<byte> dealing)
    {
        if (!IsShared) return true;

        // A gap in the line can bring a note together with a later dealing.
        if (announced.Number != taken || announced.Checksum != Crc32.HashToUInt32(dealing)) return false;
        taken++;
        Confirm();
        return true;
    }

    void Transmit(byte[] dealing, uint number)
    {
        sendNote(new(taken, oldest, number, Crc32.HashToUInt32(dealing)));
        sendDealing(dealing);
    }

    void ForgetUpTo(uint count)
    {
        while (oldest < count && unconfirmed.TryDequeue(out _)) oldest++;
        oldest = Math.Max(oldest, count);
    }
}
