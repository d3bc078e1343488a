namespace Thornveil.Network;

/// <summary>
/// On the host: whose <see cref="Credit"/> pays for what this game sends and brings into the world. It is always he whose
/// message is being heard, whomever that names; so whatever a handler counts, it can count on nobody else.
/// </summary>
public sealed class Accounts
{
    /// <summary>It touches all that it meets, and hundreds in one place are too much for a frame.</summary>
    const int WeightOfABullet = 2;

    readonly Dictionary<string, Credit> ofMembers = [];

    /// <summary>With whoever had it last. However many come and go, they share as many as a full room has.</summary>
    readonly List<(string Uid, Credit Credit)> free =
        [.. Enumerable.Range(1, Wire.MaxPlayersInRoom - 1).Select(_ => ("", new Credit()))];

    /// <summary>
    /// For each time that somebody has left, until all that he said before has been heard. By then his credit may have passed on
    /// to a newcomer.
    /// </summary>
    readonly List<(string Uid, Credit Credit)> leaving = [];

    Credit? payer;

    public Credit Of(string uid)
    {
        if (CreditOfLeaving(uid) is { } last) return last;
        if (!ofMembers.TryGetValue(uid, out var his)) ofMembers[uid] = his = TakeFree(uid);
        return his;
    }

    /// <summary>Last words may use up half a credit, so that they silence nobody who has it now.</summary>
    public bool MustWait(string uid) =>
        CreditOfLeaving(uid) is { } last ? last.ShareUsed > 0.5 : Of(uid).ShareUsed > 1;

    /// <summary>Until the bill is disposed, all is on that credit, or on nobody's.</summary>
    public Bill Open(Credit? credit)
    {
        var bill = new Bill(this, payer, UnitManager.Instance.PendingRecords.Count);
        payer = credit;
        return bill;
    }

    public void CountSent(int bytes) => payer?.CountNews(bytes);

    /// <summary>Of what is born later than in this message.</summary>
    public void CountBirths(int count = 1) => payer?.CountBirths(count);

    /// <inheritdoc cref="Credit.TryLeaveForGood"/>
    public bool TryLeaveForGood(int things = 1) => payer?.TryLeaveForGood(things) != false;

    /// <summary>While the host stood still, the guests played on, and he hears it all at once.</summary>
    public void MakeUpFor(double seconds)
    {
        foreach (var credit in ofMembers.Values) credit.MakeUpFor(seconds);
    }

    /// <summary>His place in the room is free at once.</summary>
    internal void BeginLeave(string uid)
    {
        leaving.Add((uid, Of(uid)));
        if (ofMembers.Remove(uid, out var his)) free.Add((uid, his));
    }

    internal void EndLeave(string uid) => leaving.Remove(leaving.Find(who => who.Uid == uid));

    /// <summary>Null for whoever is still here. Asked for every message, so it leaves no garbage.</summary>
    Credit? CreditOfLeaving(string uid)
    {
        foreach (var (who, credit) in leaving)
            if (who == uid) return credit;
        return null;
    }

    /// <summary>Who comes back has his own again. Anybody else gets the best there is.</summary>
    Credit TakeFree(string uid)
    {
        // He was let in while this game had no line, and has not heard yet who left.
        if (free.Count == 0) return new();

        int index = free.FindIndex(credit => credit.Uid == uid);
        if (index < 0) index = free.IndexOf(free.MinBy(credit => credit.Credit.ShareUsed));
        var his = free[index].Credit;
        free.RemoveAt(index);
        return his;
    }

    void Close(Credit? payerBefore, int bornBefore)
    {
        var records = UnitManager.Instance.PendingRecords;
        int births = 0;
        for (int index = bornBefore; index < records.Count; index++)
            births += records[index].unitType == UnitType.BULLET ? WeightOfABullet : 1;
        CountBirths(births);
        payer = payerBefore;
    }

    public readonly ref struct Bill(Accounts accounts, Credit? payerBefore, int bornBefore)
    {
        public void Dispose() => accounts.Close(payerBefore, bornBefore);
    }
}
