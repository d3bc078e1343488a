namespace Thornveil.Network;

/// <summary>
/// Carries the locks of <see cref="ContainerSyncSystem"/> over the line. A guest moves items ahead of the host, who answers
/// every request and every move with what the container holds. Until the last answer the guest believes no news of it:
/// older contents would show him again what is in his bag already.
/// </summary>
public sealed class ContainerLending : RoomSubject
{
    /// <summary>In the order in which the host will answer.</summary>
    readonly List<(Cell Root, bool IsMove)> unanswered = [];

    /// <summary>Of his last container: what the host has confirmed, and what each move since has made of it.</summary>
    readonly List<byte[]> contents = [];

    /// <summary>A chest whose last moves may have been lost with the line, while his bag has kept them.</summary>
    Cell? torn;

    static ContainerSyncSystem Containers => ContainerSyncSystem.Instance;

    public bool HasUnansweredMoves(Cell root) => unanswered.Contains((root, true));

    protected internal override void Begin()
    {
        if (IsHost) Lend();
        else Borrow();
    }

    protected internal override void OnGuestAway(Guest guest) => Containers.UnlockAllOf(guest.Uid);

    /// <summary>While a line is down his moves would reach nobody.</summary>
    protected internal override void OnFrame()
    {
        if (!IsHost && ThornveilNetworkSession.Instance.Trouble.Current is not null) TilePanels.CloseAll();
    }

    protected internal override void OnResync()
    {
        TilePanels.CloseAll();
        foreach (var (root, isMove) in unanswered)
            if (isMove && root.Type is not (TileTypeConst.Furnace or TileTypeConst.EnchantmentTable)) torn = root;
        unanswered.Clear();
    }

    protected internal override void OnTick()
    {
        if (torn is { } root && unanswered.Count == 0) AskFor((short)root.I, (short)root.J);
    }

    void Lend()
    {
        FromGuest<C2H_OpenContainerReq>((guest, wanted) => Containers.AnswerOpenRequest(guest.Uid, wanted.I, wanted.J));
        FromGuest<C2H_CloseContainer>((guest, closed) => Containers.Unlock(closed.I, closed.J, guest.Uid));
        FromGuest<C2H_CloseInventory>((guest, _) => Containers.UnlockAllOf(guest.Uid));
        FromGuest<C2H_TileInfoChange>((guest, move) =>
        {
            if (!ContainerSyncSystem.IsContainer(move.TileType)) return;
            Containers.ApplyGuestChange(guest.Uid, move.I, move.J, move.ExtraData);
            Room.SendTo(guest, Containers.HeldBy(guest.Uid, move.I, move.J) is { } root
                ? ContentsOf(root)
                : H2P_ContainerData.Refusal(move.I, move.J));
        });
        FromGuest<C2H_ContainerItemChanged>((guest, move) =>
        {
            if (move.Count >= 0) Containers.ApplyGuestSlotChange(guest.Uid, move.I, move.J, move.Slot, move.ItemId, move.Count);
        });

        OnReport<ContainerDataReport>(answer => SendTo(answer.UserId, answer.Bytes is null
            ? H2P_ContainerData.Refusal(answer.I, answer.J)
            : ContentsOf(Tiles.Grid[answer.I, answer.J])));
        OnReport<ContainerProgressReport>(work => SendTo(work.UserId, new H2P_ContainerUI(work.I, work.J, work.Progress)));
    }

    void SendTo<T>(string uid, in T message) where T : struct, ILayout<T>
    {
        if (Room.Guests.TryGetValue(uid, out var guest)) Room.SendTo(guest, message);
    }

    static H2P_ContainerData ContentsOf(Cell root) =>
        new(Success: true, (short)root.I, (short)root.J, root.Type, root.State, CellSync.Sendable(root, root.ExtraData));

    void Borrow()
    {
        OnReport<OpenContainerReport>(wanted => AskFor(wanted.I, wanted.J));
        OnReport<TileReport.ExtraData>(move =>
        {
            if (!ContainerSyncSystem.IsContainer(move.TileType)) return;
            unanswered.Add((Tiles.Grid[move.I, move.J], IsMove: true));
            contents.Add(move.Bytes);
            Room.SendToHost(new C2H_TileInfoChange(move.I, move.J, move.TileType, move.Bytes));
        });
        OnReport<ContainerSlotReport>(move =>
            Room.SendToHost(new C2H_ContainerItemChanged(move.I, move.J, move.Slot, move.Stack.ItemId, move.Stack.Count)));
        OnReport<CloseContainerReport>(closed => Room.SendToHost(new C2H_CloseContainer(closed.I, closed.J)));

        FromHost<H2P_ContainerData>(TakeAnswer);
        FromHost<H2P_ContainerUI>(work => Containers.NotifyContainerProgress(work.I, work.J, Scalar.Clamp01(work.Progress)));
    }

    void AskFor(short i, short j)
    {
        unanswered.Add((Tiles.Grid[i, j], IsMove: false));
        Room.SendToHost(new C2H_OpenContainerReq(i, j));
    }

    /// <summary>Only if the chest is as one of his earlier moves left it: else somebody has been at it since.</summary>
    void RepeatLostMoves(H2P_ContainerData found)
    {
        torn = null;
        if (!found.Success) return;
        if (contents.SkipLast(1).Any(earlier => earlier.SequenceEqual(found.ExtraData)))
            TileExtraDataNetSync.PersistTileExtraData(found.I, found.J, found.TileType, contents[^1]);
        Containers.NotifyPanelClosed(found.I, found.J);
    }

    void TakeAnswer(H2P_ContainerData answer)
    {
        var root = Tiles.Grid[answer.I, answer.J];
        int oldest = unanswered.FindIndex(asked => asked.Root == root);
        if (oldest < 0) return;
        bool wasMove = unanswered[oldest].IsMove;
        unanswered.RemoveAt(oldest);

        if (root == torn)
        {
            RepeatLostMoves(answer);
            return;
        }

        bool isCurrent = answer.Success && !HasUnansweredMoves(root);
        if (isCurrent)
        {
            contents.Clear();
            contents.Add(answer.ExtraData);
        }
        if (!wasMove) Containers.NotifyContainerData(answer.I, answer.J, answer.Success, isCurrent ? answer.ExtraData : null);
        else if (isCurrent) CellSync.SetRecord(root, answer.ExtraData);
        else if (!answer.Success) TilePanels.CloseAll();
    }
}
