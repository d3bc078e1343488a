namespace Thornveil.Network;

/// <summary>
/// What has arrived and is still to be acted on. Packets and the relay's news of members share one order: what a guest said
/// before he left is heard before he is gone. But whoever has used up his <see cref="Credit"/> must wait.
/// </summary>
/// <param name="mustWait">Whether that member is to be slowed.</param>
/// <param name="putOut">For one who goes on as if nobody had slowed him.</param>
sealed class Inbox(Action<Inbox.Letter> act, Predicate<string> mustWait, Action<string> putOut)
{
    /// <summary>As frames count it. The busiest guest says as much in a minute.</summary>
    const int MostWorkHeldBack = 8 << 20;

    /// <summary>Of one guest, who may be heard again all at once.</summary>
    const int MostLateInAFrame = 100;

    readonly Queue<Letter> fresh = [];
    readonly Dictionary<string, Backlog> late = [];

    /// <param name="News">In place of a packet.</param>
    public readonly record struct Letter(string Uid, RelayEventPacket Packet, Action? News = null)
    {
        public int Work => RelayHandler.WorkOf(Packet.Payload);
    }

    /// <summary>How many letters wait because their senders are slowed.</summary>
    public int HeldBack => late.Values.Sum(his => his.Letters.Count);

    public void Add(Letter letter) => fresh.Enqueue(letter);

    public void Clear()
    {
        fresh.Clear();
        foreach (var his in late.Values) his.Letters.Clear();
    }

    public void Drain()
    {
        foreach (var (uid, his) in late) HearLate(uid, his);
        while (fresh.TryDequeue(out var next))
        {
            if (next.News is not null)
            {
                // His line has dropped, or he has left. What he still had to say, his ledger sends again.
                late.Remove(next.Uid);
                act(next);
            }
            else if (late.ContainsKey(next.Uid) || mustWait(next.Uid)) HoldBack(next);
            else act(next);
        }
    }

    void HearLate(string uid, Backlog his)
    {
        for (int heard = 0; heard < MostLateInAFrame && his.Letters.Count > 0 && !mustWait(uid); heard++)
        {
            var letter = his.Letters.Dequeue();
            his.Work -= letter.Work;
            act(letter);
        }
        if (his.Letters.Count == 0) late.Remove(uid);
    }

    void HoldBack(Letter letter)
    {
        if (!late.TryGetValue(letter.Uid, out var his)) late[letter.Uid] = his = new();
        his.Letters.Enqueue(letter);
        his.Work += letter.Work;
        if (his.Work <= MostWorkHeldBack) return;

        late.Remove(letter.Uid);
        putOut(letter.Uid);
    }

    sealed class Backlog
    {
        public Queue<Letter> Letters { get; } = [];
        public int Work { get; set; }
    }
}
