namespace Thornveil.Network;

/// <summary>
/// A guest hands his bucket or bottle to the host, who pours or fills it and returns what is left. Each errand has a number,
/// so after a dropped line he simply asks again: the host does it once, and he takes its answer once.
/// </summary>
public sealed class VesselErrands : RoomSubject
{
    /// <summary>On a guest. A vessel always goes alone, so the field for the count carries the errand's number.</summary>
    readonly List<C2H_TileChanged> unanswered = [];

    readonly Recent<(C2H_TileChanged Errand, int ReturnedId)> done = new();
    bool hasLostAnswers;

    protected internal override void Begin()
    {
        OnReport<TileReport.Placed>(wish =>
        {
            if (IsHost || !Vessels.IsVessel(wish.ItemId)) return;

            // From the counter of his units, since the answer comes like the grant of a pile.
            var errand = new C2H_TileChanged(IsPlace: true, wish.I, wish.J, 0, 0, wish.ItemId, (int)Units.NextUnitId());
            unanswered.Add(errand);
            Room.SendToHost(errand);
        });
        FromGuest<C2H_TileChanged>((guest, errand) =>
        {
            if (errand.IsPlace && Vessels.IsVessel(errand.ItemId)) Answer(guest, errand);
        });
        FromHost<H2P_EntityMessage>(answers =>
        {
            foreach (var (number, contents) in answers.Rows)
            {
                if (unanswered.RemoveAll(errand => errand.ItemCount == (int)number) == 0) continue;
                if (Hearsay.TryReadPile(contents, out var left)) ItemProxy.Instance.PickItem(ItemProxy.CreateItem(left));
            }
        });
    }

    protected internal override void OnResync() => hasLostAnswers = true;

    protected internal override void OnTick()
    {
        if (!hasLostAnswers) return;
        hasLostAnswers = false;
        foreach (var errand in unanswered) Room.SendToHost(errand);
    }

    protected internal override void OnGuestLeft(Guest guest) => done.Forget(guest);

    void Answer(Guest guest, C2H_TileChanged errand)
    {
        var (earlier, returnedId) = done.With(guest).FirstOrDefault(dealing => dealing.Errand == errand);
        if (earlier != errand)
        {
            returnedId = PourOrScoop(Tiles.Grid[errand.I, errand.J], errand.ItemId);
            done.Add(guest, (errand, returnedId));
        }
        byte[] contents = returnedId == 0 ? [] : ItemBlob.Write(new(returnedId, 1)).Span.ToArray();
        Room.SendTo(guest, new H2P_EntityMessage([new((uint)errand.ItemCount, contents)]));
    }

    /// <summary>Returns the item that he gets back, or 0: a full bucket is spent with what it pours.</summary>
    static int PourOrScoop(Cell cell, int vesselId)
    {
        if (Vessels.IsFull(vesselId)) return Vessels.TryPour(cell, vesselId) ? 0 : vesselId;
        int filledId = Vessels.PeekFilledContainerItemId(cell, vesselId);
        return Tiles.RemoveLiquid(cell.I, cell.J) == LiquidKind.None ? vesselId : filledId;
    }
}
