namespace Thornveil.Network;

/// <summary>
/// Whoever leaves a room takes home what is his. What has left one side, and was never confirmed by the other, is where it was
/// before: better twice than nowhere. On a guest's side that takes no knowledge of any message, only of his bag.
/// </summary>
public sealed class Farewells : RoomSubject
{
    /// <summary>
    /// On a guest, whenever his things have changed: how many dealings he had sent by then. The first is the latest that the
    /// host has confirmed; from there on, all that has gone comes back.
    /// </summary>
    readonly Queue<(uint Count, Belongings Things)> notes = [];

    Belongings? latest;

    ReliableChannel WithHost => Room.Subject<Dealings>().WithHost;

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
    /// unless he means harm.
    /// </summary>
    public void LayDown(Guest guest)
    {
        var channel = Room.Subject<Dealings>().With(guest);
        var place = Entities.TryGet(guest.Player, out Position body) ? body.XY : guest.SpawnPlace;
        foreach (var pile in Belongings.Surplus(now: channel.Unconfirmed.SelectMany(GivenBy), before: []))
            if (guest.Credit.TryCountPermanent()) PlayerDeathTombstoneUtil.LayDown(pile, place);

        var codec = new MessageCodec();
        foreach (byte[] dealing in channel.Unconfirmed)
            if (codec.TryRead(dealing, out H2R_TileStateChange granted)) RuneReadings.CallOff(granted);
        channel.Withdraw();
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
            ? granted.Rows.Select(row => Sanitizer.TryReadPile(row.Bytes, out var pile) ? pile : default)
                .Where(pile => pile.count > 0)
            : [];
    }

    /// <summary>Returns whether a guest has got anything back. It works once, since it forgets the dealings.</summary>
    bool TakeBack()
    {
        if (IsHost)
        {
            foreach (var guest in Room.Guests.Values) LayDown(guest);
            return false;
        }

        ForgetOldNotes();
        if (WithHost.IsSettled) return false;

        // Nothing that he has claimed will come now.
        ItemProxy.Instance.Claimed.Clear();
        if (notes.TryDequeue(out var confirmed)) confirmed.Things.PutBack(since: notes.Reverse().Select(note => note.Things));
        WithHost.Withdraw();
        return true;
    }

    void ForgetOldNotes()
    {
        while (notes.Count > 1 && WithHost.IsConfirmedUpTo(notes.ElementAt(1).Count)) notes.Dequeue();
    }
}
