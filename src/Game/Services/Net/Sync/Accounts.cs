namespace Thornveil.Network;

/// <summary>On the host: whose <see cref="Credit"/> pays for what this game sends and brings into the world.</summary>
public sealed class Accounts(IReadOnlyDictionary<string, Guest> guests)
{
    /// <summary>It touches all that it meets, and hundreds in one place are too much for a frame.</summary>
    const int WeightOfABullet = 2;

    readonly Credit[] credits = [.. Enumerable.Range(1, Wire.MaxPlayersInRoom - 1).Select(_ => new Credit())];

    Credit? payer;

    /// <summary>
    /// Whoever joins goes on with the least that anybody has left behind. So nobody gains by leaving and joining again, under
    /// whatever name.
    /// </summary>
    public Credit ForNewcomer =>
        credits.Except(guests.Values.Select(guest => guest.Credit)).DefaultIfEmpty(credits[0]).MaxBy(credit => credit.ShareUsed)!;

    public Credit Of(string uid) => guests.TryGetValue(uid, out var guest) ? guest.Credit : ForNewcomer;

    /// <summary>Until the bill is disposed, all is on that credit.</summary>
    public Bill Open(Credit? credit)
    {
        payer = credit;
        return new(this, UnitManager.Instance.PendingRecords.Count);
    }

    public void NoteSent(int bytes) => payer?.CountNews(bytes);

    /// <summary>While the host stood still, the guests played on, and he hears it all at once.</summary>
    public void MakeUpFor(double seconds) => Array.ForEach(credits, credit => credit.MakeUpFor(seconds));

    void Close(int bornBefore)
    {
        var units = UnitManager.Instance;
        var records = units.PendingRecords;
        int births = 0, lasting = 0;
        for (int index = bornBefore; index < records.Count; index++)
        {
            var record = records[index];
            births += record.unitType == UnitType.BULLET ? WeightOfABullet : 1;
            if (record.unitType == UnitType.CREATURE || units.IsToBePersistent(record.unitId)) lasting++;
        }
        payer?.CountBirths(births, lasting);
        payer = null;
    }

    public readonly ref struct Bill(Accounts accounts, int bornBefore)
    {
        public void Dispose() => accounts.Close(bornBefore);
    }
}
