namespace Thornveil.Network;

/// <summary>
/// What has arrived and is still to be acted on. Packets and the relay's news of members share one order: what a guest said
/// before he left is heard before he is gone, even if it comes late: whoever has used up his <see cref="Credit"/> must wait.
/// </summary>
/// <param name="isEarly">Whether a letter depends on what is under way. It waits a moment, and so do those after it.</param>
/// <param name="putOut">For one who goes on as if nobody had slowed him.</param>
sealed class Inbox(Action<Inbox.Letter> act, Predicate<Inbox.Letter> isEarly, Action<string> putOut)
{
    /// <summary>As frames count it. The busiest guest says that much in a minute.</summary>
    const int MaxWorkHeldBack = 8 << 20;

    /// <summary>Of one guest, who may be heard again all at once.</summary>
    const int MaxLateInAFrame = 100;

    /// <summary>More frames than any tile takes. Without a limit, one guest could keep another waiting.</summary>
    const int MaxTimesEarly = 10;

    readonly Queue<Letter> fresh = [];
    readonly Dictionary<string, Backlog> late = [];

    /// <param name="Payer">Null for what costs nobody anything.</param>
    /// <param name="News">In place of a packet. That he has left costs him nothing, but comes after what he said before.</param>
    public readonly record struct Letter(string Uid, RelayEventPacket Packet, Account? Payer, Action? News = null)
    {
        public bool MustWait => Payer?.MustWait == true;

        public int Work => News is null ? RelayHandler.WorkOf(Packet.Payload) : 0;
    }

    /// <summary>How many letters wait because their senders are slowed, or too early.</summary>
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
            if (late.ContainsKey(next.Uid) || next.MustWait || isEarly(next)) HoldBack(next);
            else act(next);
        }
    }

    void HearLate(string uid, Backlog his)
    {
        for (int heard = 0; heard < MaxLateInAFrame && his.Letters.TryPeek(out var letter) && !letter.MustWait; heard++)
        {
            if (isEarly(letter) && his.TimesEarly++ < MaxTimesEarly) return;
            his.TimesEarly = 0;
            his.Letters.Dequeue();
            his.Work -= letter.Work;
            if (letter.Payer is not { IsSilenced: true }) act(letter);
        }
        if (his.Letters.Count == 0) late.Remove(uid);
    }

    void HoldBack(Letter letter)
    {
        if (!late.TryGetValue(letter.Uid, out var his)) late[letter.Uid] = his = new();
        if (his.IsPutOut && letter.News is null) return;
        his.Letters.Enqueue(letter);
        his.Work += letter.Work;
        if (his.Work <= MaxWorkHeldBack) return;

        his.IsPutOut = true;
        his.Letters.Clear();
        his.Work = 0;
        putOut(letter.Uid);
    }

    sealed class Backlog
    {
        public Queue<Letter> Letters { get; } = [];
        public int Work { get; set; }

        /// <summary>In how many frames the first letter was early.</summary>
        public int TimesEarly { get; set; }

        /// <summary>The rest of what he said in this frame is dropped.</summary>
        public bool IsPutOut { get; set; }
    }
}
