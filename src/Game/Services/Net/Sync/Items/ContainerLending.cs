namespace Thornveil.Network;

/// <summary>
/// Carries the locks of <see cref="ContainerSyncSystem"/> over the line. A guest moves items ahead of the host, and believes no
/// news of that container until his last move is confirmed: older contents would show him again what is in his bag already.
/// </summary>
public sealed class ContainerLending : RoomSubject
{
    /// <summary>On a guest, each with the count of his dealings up to it.</summary>
    (Cell Root, uint Count) lastMove, lastRequest;

    /// <summary>On the host, of each guest: what he has last made of a container that was not his to change.</summary>
    readonly Dictionary<Guest, (Cell Root, byte[] Record)> refused = [];

    static ContainerSyncSystem Containers => ContainerSyncSystem.Instance;

    ReliableChannel Channel => Room.Subject<Dealings>().WithHost;

    public bool HasUnconfirmedMoves(Cell root) => IsUnderWay(lastMove, root);

    protected internal override void Begin()
    {
        if (IsHost) Lend();
        else Borrow();
    }

    /// <summary>His bag may hold the other half of a move that is still to come, so the container waits for him.</summary>
    protected internal override void OnGuestAway(Guest guest)
    {
        if (!Room.Subject<Dealings>().With(guest).IsShared) Containers.UnlockAllContainersForUid(guest.Uid);
    }

    protected internal override void OnGuestLeft(Guest guest) => Release(guest);

    /// <summary>Until he has the world again, what he sees in a container may be out of date.</summary>
    protected internal override void OnFrame()
    {
        bool isCutOff = ThornveilNetworkSession.Instance.Trouble.Current is not null || !Room.Manager.HasWorld;
        if (!IsHost && isCutOff) TilePanels.CloseAll();
    }

    /// <summary>He may hold a container without knowing: the answer was lost, or his game was restarted.</summary>
    protected internal override void OnResync() => GiveAllBack();

    /// <summary>On a guest.</summary>
    public void GiveAllBack()
    {
        TilePanels.CloseAll();
        Containers.CancelPendingOpen();
        Room.SendToHost(new C2H_CloseInventory());
    }

    void Lend()
    {
        FromGuest<C2H_OpenContainerReq>((guest, wanted) =>
        {
            // His game shows one at a time. A table that is held works, and is reported, in every frame.
            Release(guest);
            Containers.AnswerOpenRequest(guest.Uid, wanted.I, wanted.J);
        });
        FromGuest<C2H_CloseContainer>((guest, closed) => Containers.Unlock(closed.I, closed.J, guest.Uid));
        FromGuest<C2H_CloseInventory>((guest, _) => Release(guest));
        FromGuest<C2H_TileInfoChange>((guest, move) =>
        {
            if (ContainerSyncSystem.IsContainer(move.TileType)) Fill(move.I, move.J, () => Take(guest, move));
        });
        FromGuest<C2H_ContainerItemChanged>((guest, move) =>
        {
            if (move.Count >= 0) Fill(move.I, move.J, () =>
                Containers.ApplyGuestSlotChange(guest.Uid, move.I, move.J, move.Slot, move.ItemId, move.Count));
        });

        OnReport<ContainerDataReport>(answer => SendTo(answer.UserId, answer.Bytes is null
            ? H2P_ContainerData.Refusal(answer.I, answer.J)
            : ContentsOf(Tiles.Grid[answer.I, answer.J])));
        OnReport<ContainerProgressReport>(work => SendTo(work.UserId, new H2P_ContainerUI(work.I, work.J, work.Progress)));
    }

    /// <summary>A stack is paid for when it is put in. After that, digging up the container costs nobody anything.</summary>
    void Fill(short i, short j, Action change)
    {
        int before = Stacks();
        change();
        Room.Accounts.CountBirths(Math.Max(0, Stacks() - before));

        int Stacks() => (Tiles.Grid[i, j].ExtraData?.Length ?? 0) / TileChestData.RecordSize;
    }

    void Release(Guest guest)
    {
        refused.Remove(guest);
        Containers.UnlockAllContainersForUid(guest.Uid);
    }

    void Take(Guest guest, C2H_TileInfoChange move)
    {
        var root = Tiles.Grid[move.I, move.J];
        if (guest.SpeaksOfFormerGame && !refused.ContainsKey(guest) && root.Type == move.TileType)
            Containers.RestoreFromGuest(guest.Uid, move.I, move.J, move.ExtraData);
        if (Containers.ApplyGuestChange(guest.Uid, move.I, move.J, move.ExtraData)) return;

        // His next record has all that is in this one, too.
        byte[]? before = root.Type == move.TileType ? root.ExtraData : null;
        if (refused.TryGetValue(guest, out var last) && last.Root == root) before = last.Record;
        refused[guest] = (root, move.ExtraData);
        Room.Subject<BagSync>().GiveBack(guest, PutIn(move, before));
    }

    /// <summary>It has left his bag, and found no place.</summary>
    static IEnumerable<StackRow> PutIn(C2H_TileInfoChange move, byte[]? before)
    {
        return Belongings.Surplus(now: PilesIn(move.ExtraData), PilesIn(before))
            .Select(pile => new StackRow(pile.itemId, pile.count)).Where(stack => Sanitizer.IsPile(stack.ItemId, stack.Count));

        IEnumerable<ItemUnitComponent> PilesIn(byte[]? record) =>
            TileExtraDataBase.CreateTileExtraData(move.TileType, record)?.Piles() ?? [];
    }

    void SendTo<T>(string uid, in T message) where T : struct, ILayout<T>
    {
        if (Room.Guests.TryGetValue(uid, out var guest)) Room.SendTo(guest, message);
    }

    static H2P_ContainerData ContentsOf(Cell root) =>
        new(Success: true, (short)root.I, (short)root.J, root.Type, root.State, CellSync.Sendable(root, root.ExtraData));

    void Borrow()
    {
        OnReport<OpenContainerReport>(wanted =>
        {
            Room.SendToHost(new C2H_OpenContainerReq(wanted.I, wanted.J));
            lastRequest = (Tiles.Grid[wanted.I, wanted.J], Channel.Count);
        });
        OnReport<TileReport.ExtraData>(move =>
        {
            if (!ContainerSyncSystem.IsContainer(move.TileType)) return;
            Room.SendToHost(new C2H_TileInfoChange(move.I, move.J, move.TileType, move.Bytes));
            lastMove = (Tiles.Grid[move.I, move.J], Channel.Count);
        });
        OnReport<ContainerSlotReport>(move =>
            Room.SendToHost(new C2H_ContainerItemChanged(move.I, move.J, move.Slot, move.Stack.ItemId, move.Stack.Count)));
        OnReport<CloseContainerReport>(closed => Room.SendToHost(new C2H_CloseContainer(closed.I, closed.J)));

        FromHost<H2P_ContainerData>(TakeAnswer);
        FromHost<H2P_ContainerUI>(work => Containers.NotifyContainerProgress(work.I, work.J, Scalar.Clamp01(work.Progress)));
    }

    bool IsUnderWay((Cell Root, uint Count) dealing, Cell root) =>
        dealing.Root == root && !Channel.IsConfirmedUpTo(dealing.Count);

    /// <summary>Of two answers only the second counts: he may have given the container back in between.</summary>
    void TakeAnswer(H2P_ContainerData answer)
    {
        var root = Tiles.Grid[answer.I, answer.J];
        if (IsUnderWay(lastRequest, root)) return;
        Containers.NotifyContainerData(answer.I, answer.J, answer.Success, HasUnconfirmedMoves(root) ? null : answer.ExtraData);
    }
}
