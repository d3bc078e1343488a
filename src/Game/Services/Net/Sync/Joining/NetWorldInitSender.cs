using System.Collections.Concurrent;
using Engine.Time;

namespace Thornveil.Network;

/// <summary>Sends copies of the host's world, to two guests at a time and a few sections a frame.</summary>
public sealed class NetWorldInitSender : RoomSubject
{
    public const int SectionsPerFrame = 20, MaxConcurrentWorldInitSends = 2;

    /// <summary>On a slow line the copies wait, or the ticks of those who play would queue behind them.</summary>
    const int MaxQueuedBytes = 256 << 10;

    /// <summary>
    /// A host's line bears a copy now and then besides the ticks. Whoever asks over and over, or keeps dropping, must wait
    /// his turn with the others; those who play must not.
    /// </summary>
    readonly TokenBucket starts = new(capacity: 20, aSecond: 0.1);

    readonly List<Guest> waiting = [];

    /// <summary>Those under way, and those that are sent but not yet confirmed.</summary>
    readonly List<WorldCopy> copies = [];

    /// <summary>New ones of this size would wake the garbage collector.</summary>
    readonly ConcurrentStack<CellSnapshot> spareSnapshots = [];

    public int PendingQueueCount => waiting.Count;

    public bool IsSending => UnderWay > 0;

    int UnderWay => copies.Count(copy => !copy.IsSent);

    /// <summary>Nothing changes for a guest whose copy is waiting or under way.</summary>
    public void StartSendTo(Guest guest)
    {
        bool isWaiting = waiting.Contains(guest);
        if (isWaiting || CopyFor(guest) is { IsSent: false })
        {
            Debug.Log($"[NetWorldInitSender] uid={guest.Uid}" + (isWaiting ? " 已在队列中，忽略重复入队" : " 已在发送中，忽略重复入队"));
            return;
        }

        Cancel(guest);
        guest.HasWorld = false;
        guest.SeesWorld = false;
        guest.WaitsSince = Clock.Real;
        waiting.Add(guest);
        Debug.Log($"[NetWorldInitSender] 将 uid={guest.Uid} 加入世界初始化发送队列，"
            + $"队列={waiting.Count} 并行中={UnderWay}/{MaxConcurrentWorldInitSends}");
    }

    /// <summary>Sends a guest what has changed since his copy. False when he cannot have a whole one.</summary>
    internal bool TryCatchUp(Guest guest)
    {
        if (CopyFor(guest) is not { IsSent: true } copy) return false;
        copy.SendChanges();
        Cancel(guest);
        return true;
    }

    /// <summary>Whoever joins before the worker is done gets a new snapshot.</summary>
    protected internal override void Begin()
    {
        if (!IsHost) return;
        int cells = Tiles.Grid.Count;
        for (int n = 0; n < MaxConcurrentWorldInitSends; n++) Task.Run(() => spareSnapshots.Push(CellSnapshot.Reserved(cells)));
    }

    protected internal override void OnGuestAway(Guest guest) => Cancel(guest);

    protected internal override void OnFrame()
    {
        // Beginning a copy is enough work for one frame.
        if (waiting.Count > 0 && UnderWay < MaxConcurrentWorldInitSends && starts.TryTake())
        {
            BeginCopy(waiting[0]);
            return;
        }

        foreach (var copy in copies)
        {
            if (copy.IsSent || ThornveilNetworkSession.Instance.Connection.QueuedBytes >= MaxQueuedBytes) continue;
            copy.Advance(SectionsPerFrame);
            if (copy.IsSent)
                Debug.Log($"[NetWorldInitSender] uid={copy.Guest.Uid} 世界数据发送完成，并行剩余={UnderWay} 队列剩余={waiting.Count}");
        }
    }

    void BeginCopy(Guest guest)
    {
        // Whoever has a whole copy has this too, and knows before his first dealing that it must be numbered.
        Room.Subject<Dealings>().With(guest).Confirm();
        copies.Add(new(Room, guest, spareSnapshots.TryPop(out var spare) ? spare : new()));
        waiting.Remove(guest);
        Debug.Log($"[NetWorldInitSender] 开始向 uid={guest.Uid} 发送世界数据，总分片数={Section.CountIn(Tiles.Grid)}，"
            + $"并行={UnderWay} 队列剩余={waiting.Count}");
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
