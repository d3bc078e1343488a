namespace Thornveil.Network;

/// <summary>
/// What a guest may cause, by whatever messages: so much at once, and so much more every second. That is more than the quickest
/// hands bring about. It is counted when it has happened, and whoever has used it up is not heard until he has some again.
/// </summary>
public sealed class Credit
{
    /// <summary>What a message costs all lines and games that it reaches, besides its bytes.</summary>
    const int OverheadBytes = 256;

    /// <summary>
    /// Piles, creatures, and bullets, which count twice. The quickest hand digs up 25 piles in a second or fires 7 bullets, and a
    /// death lays down 40 at once. What lay in the world before, as in a chest, has been paid for.
    /// </summary>
    readonly TokenBucket births = new(capacity: 300, aSecond: 30);

    /// <summary>
    /// What never vanishes by itself: statues, and graves with their stacks. Nobody can lose a full bag, fetch it and lose it
    /// again in less than 40 seconds.
    /// </summary>
    readonly TokenBucket permanent = new(capacity: 160, aSecond: 1);

    /// <summary>Bytes that the host sends because of him: 40 kB/s when he digs and picks up, 25 in a fight.</summary>
    readonly TokenBucket sent = new(capacity: 3 << 20, aSecond: 128 << 10);

    /// <summary>
    /// What he says, counted as work for the host: 100 kB/s in a fight, and all at once what has waited for a minute.
    /// </summary>
    readonly TokenBucket received = new(capacity: 16 << 20, aSecond: 1 << 20);

    /// <summary>Lines of chat. Whoever has none left is still heard: only his next line waits.</summary>
    readonly TokenBucket lines = new(capacity: 1, aSecond: 1 / RoomChat.ChatSendIntervalSeconds);

    /// <summary>
    /// Of whatever is used up the most. Above 1, its owner is not heard. Asked for every message, so it leaves no garbage.
    /// </summary>
    public double ShareUsed
    {
        get
        {
            double most = 0;
            foreach (var bucket in All) most = Math.Max(most, bucket.ShareTaken);
            return most;
        }
    }

    TokenBucket[] All => field ??= [births, sent, received];

    public void CountBirths(int count) => births.Take(count);

    /// <summary>False for one who has left too much in the world lately. He is not slowed for it, but keeps his things.</summary>
    public bool TryCountPermanent(int things = 1) => permanent.TryTake(things);

    /// <summary>False right after his last line of chat.</summary>
    public bool TrySpeak() => lines.TryTake();

    public void CountSent(int bytes) => sent.Take(OverheadBytes + bytes);

    public void CountReceived(int work) => received.Take(work);

    public void MakeUpFor(double seconds) => Array.ForEach(All, bucket => bucket.MakeUpFor(seconds));

    /// <summary>For a test that says in a minute what players say in a day.</summary>
    internal void Renew()
    {
        Array.ForEach(All, bucket => bucket.Renew());
        permanent.Renew();
    }
}
