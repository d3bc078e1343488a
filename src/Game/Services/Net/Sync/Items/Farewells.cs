namespace Thornveil.Network;

/// <summary>
/// Whoever leaves a room takes home what is his. What has left one side, and was never confirmed by the other, is where it was
/// before: rather twice than nowhere. No message needs to be known for that on a guest's side, only his bag.
/// </summary>
public sealed class Farewells : RoomSubject
{
    /// <summary>On a guest, whenever his things have changed: how many dealings he had sent by then.</summary>
    readonly Queue<(uint Count, Belongings Things)> notes = [];

    Belongings? latest, confirmed;

    Ledger WithHost => Room.Subject<Dealings>().WithHost;

    protected internal override void Begin() { }

    protected internal override void OnFrame()
    {
        if (IsHost) return;
        if (latest is not { AreUnchanged: true }) notes.Enqueue((WithHost.Count, latest = new()));
        ForgetOldNotes();
    }

    /// <summary>Right before the last save.</summary>
    public void Settle()
    {
        // Otherwise what is still under way could arrive after all.
        if (TakeBack()) ThornveilNetworkSession.Instance.Connection.Cut();
    }

    /// <summary>
    /// On the host: what a guest was given, and has perhaps never got, waits for him where he stands. There is never much of it,
    /// unless he means ill.
    /// </summary>
    public void LayDown(Guest guest)
    {
        var ledger = Room.Subject<Dealings>().With(guest);
        var place = Entities.TryGet(guest.Player, out Position body) ? body.XY : guest.SpawnPlace;
        foreach (var pile in Belongings.Surplus(now: ledger.Unconfirmed.SelectMany(GivenBy), before: []))
            if (guest.Credit.TryLeaveForGood()) PlayerDeathTombstoneUtil.LayDown(pile, place);

        var codec = new MessageCodec();
        foreach (byte[] dealing in ledger.Unconfirmed)
            if (codec.TryRead(dealing, out H2R_TileStateChange granted)) RuneReadings.CallOff(granted);
        ledger.Withdraw();
    }

    /// <summary>The room may end without a word, and is saved after that.</summary>
    protected internal override void OnEnd()
    {
        if (WorldCtrl.Instance.IsWorldReady) TakeBack();
    }

    static IEnumerable<ItemUnitComponent> GivenBy(byte[] dealing)
    {
        var codec = new MessageCodec();
        if (codec.TryRead(dealing, out H2P_PickItem given))
            return given.Rows.Select(stack => new ItemUnitComponent(stack.ItemId, stack.Count));
        if (codec.TryRead(dealing, out H2P_PlaceRejectedRefund refund)) return [new(refund.ItemId, 1)];
        return codec.TryRead(dealing, out H2P_EntityMessage granted)
            ? granted.Rows.Select(row => Hearsay.TryReadPile(row.Bytes, out var pile) ? pile : default)
                .Where(pile => pile.count > 0)
            : [];
    }

    /// <summary>Returns whether a guest has got anything back. Once: the dealings are forgotten with that.</summary>
    bool TakeBack()
    {
        if (IsHost)
        {
            foreach (var guest in Room.Guests.Values) LayDown(guest);
            return false;
        }

        ForgetOldNotes();
        if (WithHost.IsSettled) return false;

        // Backwards, so that he ends with the most that he has had of anything, and the oldest finds its place first.
        foreach (var (_, things) in notes.Reverse()) things.PutBack();
        confirmed?.PutBack();
        WithHost.Withdraw();
        return true;
    }

    /// <summary>The latest that the host has confirmed stays: from there on, all that has gone comes back.</summary>
    void ForgetOldNotes()
    {
        while (notes.TryPeek(out var note) && WithHost.IsConfirmedUpTo(note.Count)) confirmed = notes.Dequeue().Things;
    }
}
