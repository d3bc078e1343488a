using System.Collections.Concurrent;
using Engine.Time;

namespace Thornveil.Network;

/// <summary>Sends copies of the host's world, to two guests at a time and a few sections a frame.</summary>
public sealed class NetWorldInitSender : RoomSubject
{
    public const int SectionsPerFrame = 20, MaxConcurrentWorldInitSends = 2;

    /// <summary>On a slow line the copies wait, or the ticks of those who play would stand behind them.</summary>
    const int MostQueuedBytes = 256 << 10;

    readonly List<Guest> waiting = [];

    /// <summary>Those under way, and those that are sent but not yet confirmed.</summary>
    readonly List<WorldCopy> copies = [];

    /// <summary>New ones of this size would wake the garbage collector.</summary>
    readonly ConcurrentStack<CellSnapshot> spareSnapshots = [];

    /// <summary>Nothing changes for a guest whose copy is waiting or under way.</summary>
    public void StartSendTo(Guest guest)
    {
        if (waiting.Contains(guest) || CopyFor(guest) is { IsSent: false }) return;
        Cancel(guest);
        guest.HasWorld = false;
        guest.WaitsSince = Clock.Real;
        waiting.Add(guest);
    }

    /// <summary>Sends a guest what has changed since his copy. False when he cannot have a whole one.</summary>
    internal bool TryCatchUp(Guest guest)
    {
        if (CopyFor(guest) is not { IsSent: true } copy) return false;
        copy.SendChanges();
        Cancel(guest);
        return true;
    }

    /// <summary>Who joins before the worker is done gets a new snapshot.</summary>
    protected internal override void Begin()
    {
        if (!IsHost) return;
        int cells = Tiles.Grid.Count;
        for (int n = 0; n < MaxConcurrentWorldInitSends; n++) Task.Run(() => spareSnapshots.Push(CellSnapshot.Reserved(cells)));
    }

    protected internal override void OnGuestAway(Guest guest) => Cancel(guest);

    protected internal override void OnFrame()
    {
        // To begin a copy is work enough for a frame.
        if (waiting.Count > 0 && copies.Count(copy => !copy.IsSent) < MaxConcurrentWorldInitSends)
        {
            // Whoever has a whole copy has this too, and knows before his first dealing that it must be numbered.
            Room.Subject<Dealings>().With(waiting[0]).Confirm();
            copies.Add(new(Room, waiting[0], spareSnapshots.TryPop(out var spare) ? spare : new()));
            waiting.RemoveAt(0);
            return;
        }
        foreach (var copy in copies)
            if (!copy.IsSent && ThornveilNetworkSession.Instance.Connection.QueuedBytes < MostQueuedBytes)
                copy.Advance(SectionsPerFrame);
    }

    WorldCopy? CopyFor(Guest guest) => copies.Find(copy => copy.Guest == guest);

    void Cancel(Guest guest)
    {
        waiting.Remove(guest);
        if (CopyFor(guest) is not { } copy) return;
        copies.Remove(copy);
        spareSnapshots.Push(copy.Cells);
    }
}
