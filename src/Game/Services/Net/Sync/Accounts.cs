namespace Thornveil.Network;

/// <summary>
/// On the host: whose <see cref="Credit"/> pays for what this game sends and brings into the world. While a message is heard,
/// only its sender can pay, whomever it names; so nothing that a handler counts can be charged to anybody else.
/// </summary>
public sealed class Accounts
{
    /// <summary>It touches all that it meets, and hundreds in one place are too much for a frame.</summary>
    const int WeightOfABullet = 2;

    readonly Dictionary<string, Account> ofMembers = [];

    /// <summary>
    /// Of those who have left, until somebody takes their credit over. However many come and go, they share as many as a full
    /// room has.
    /// </summary>
    readonly List<Account> closed =
        [.. Enumerable.Range(1, Wire.MaxPlayersInRoom - 1).Select(_ => new Account("", new()))];

    /// <summary>Null for what nobody pays for.</summary>
    public Credit? Payer { get; private set; }

    /// <summary>Of a member who is here now. What is heard from him later goes by the account that it came with.</summary>
    public Account Of(string uid)
    {
        if (!ofMembers.TryGetValue(uid, out var his)) ofMembers[uid] = his = OpenFor(uid);
        return his;
    }

    /// <summary>He has left, and his place in the room is free.</summary>
    public void Close(string uid)
    {
        if (!ofMembers.Remove(uid, out var his)) return;
        his.Close();
        closed.Add(his);
    }

    /// <summary>Until the bill is disposed, all is charged to that credit, or to nobody's.</summary>
    public Bill Open(Credit? credit)
    {
        var bill = new Bill(this, Payer, UnitManager.Instance.PendingRecords.Count);
        Payer = credit;
        return bill;
    }

    public void CountSent(int bytes) => Payer?.CountSent(bytes);

    /// <summary>For what is born only after this message.</summary>
    public void CountBirths(int count = 1) => Payer?.CountBirths(count);

    /// <inheritdoc cref="Credit.TryCountPermanent"/>
    public bool TryCountPermanent(int things = 1) => Payer?.TryCountPermanent(things) != false;

    /// <summary>While the host stood still, the guests played on, and he hears it all at once.</summary>
    public void MakeUpFor(double seconds)
    {
        foreach (var account in ofMembers.Values) account.Credit.MakeUpFor(seconds);
    }

    /// <summary>Whoever comes back has his own credit again. Anybody else gets the best there is.</summary>
    Account OpenFor(string uid)
    {
        // He was let in while this game had no line, so it has not heard yet who left.
        if (closed.Count == 0) return new(uid, new());

        var last = closed.Find(account => account.Uid == uid) ?? closed.MinBy(account => account.Credit.ShareUsed)!;
        closed.Remove(last);
        return new(uid, last.Credit);
    }

    void Close(Credit? payerBefore, int bornBefore)
    {
        var records = UnitManager.Instance.PendingRecords;
        int births = 0;
        for (int index = bornBefore; index < records.Count; index++)
            births += records[index].unitType == UnitType.BULLET ? WeightOfABullet : 1;
        CountBirths(births);
        Payer = payerBefore;
    }

    public readonly ref struct Bill(Accounts accounts, Credit? payerBefore, int bornBefore)
    {
        public void Dispose() => accounts.Close(payerBefore, bornBefore);
    }
}
