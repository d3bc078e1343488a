using Thornveil.Network;

namespace Thornveil;

// The host: he keeps the locks, judges what guests send, and works the furnaces and tables that somebody has open.
public sealed partial class ContainerSyncSystem
{
    /// <summary>As the holder of a lock; no user has this id.</summary>
    const string Host = "";

    /// <summary>The locks end with the room in which they were given.</summary>
    (NetGameManager? Room, Dictionary<(int I, int J), string> Holders, HashSet<Cell> EverLocked) locks = (null, [], []);

    Dictionary<(int I, int J), string> Holders
    {
        get
        {
            if (locks.Room != NetGameManager.Instance) locks = (NetGameManager.Instance, [], []);
            return locks.Holders;
        }
    }

    /// <summary>Its bytes may be changed only by whoever holds its lock.</summary>
    public static bool IsContainer(short tileType) => tileType is
        TileTypeConst.Chest or TileTypeConst.MultipleContainer or TileTypeConst.Furnace or TileTypeConst.EnchantmentTable;

    public bool IsLentToGuest(Cell root) => Holders.GetValueOrDefault((root.I, root.J), Host) != Host;

    public void AnswerOpenRequest(string userId, short tileI, short tileJ)
    {
        var root = TileManager.Instance.Grid[tileI, tileJ];
        bool isGranted = IsContainer(root.Type) && root == root.Root && !root.IsChanging && TryLock(root, userId);

        // Falling sand and lava overwrite a tile without a record, and what he is putting in would have nowhere to go.
        if (isGranted && root.OwnExtraData is null) root.Add(new TileExtraDataComponent([]));
        byte[]? bytes = isGranted ? root.ExtraData : null;
        NetGameManager.Instance?.Report(new ContainerDataReport(userId, tileI, tileJ, root.Type, root.State, bytes));
    }

    /// <summary>Nothing happens unless he holds it.</summary>
    public void Unlock(int tileI, int tileJ, string userId)
    {
        if (Holders.GetValueOrDefault((tileI, tileJ)) == userId) Holders.Remove((tileI, tileJ));
    }

    /// <summary>He has closed his bag, or is gone.</summary>
    public void UnlockAllContainersForUid(string userId)
    {
        foreach (var (tileI, tileJ) in Holders.Keys.ToArray()) Unlock(tileI, tileJ, userId);
    }

    /// <summary>
    /// A guest sends a container's whole record. What the host makes of it goes to the room, the sender included. False when
    /// it is not his to change.
    /// </summary>
    public bool ApplyGuestChange(string userId, int tileI, int tileJ, byte[] bytes)
    {
        if (HeldBy(userId, tileI, tileJ) is not { } root) return false;
        Persist(root, Judge(root.Type, current: root.ExtraData, bytes));
        return true;
    }

    /// <summary>
    /// For a host who was restarted: he has forgotten who had it open, and all that was moved since his last save. His guest
    /// knows both, unless somebody has opened it meanwhile. He gains no more than by opening one and filling it.
    /// </summary>
    public void RestoreFromGuest(string userId, int tileI, int tileJ, byte[] bytes)
    {
        var root = TileManager.Instance.Grid[tileI, tileJ];
        if (!IsContainer(root.Type) || root != root.Root || root.IsChanging) return;
        if (Holders.ContainsValue(userId) || locks.EverLocked.Contains(root)) return;
        Persist(root, Judge(root.Type, current: bytes, bytes));
        TryLock(root, userId);
    }

    /// <summary>A guest sends one slot of a chest.</summary>
    public void ApplyGuestSlotChange(string userId, int tileI, int tileJ, byte slot, int itemId, int count)
    {
        if (HeldBy(userId, tileI, tileJ) is not { } root || ChestOf(root) is not { } chest) return;
        chest.Expansion(OpenChest.Capacity);
        if (slot < OpenChest.Capacity) chest.SetChestData(slot, itemId, count);
        Persist(root, chest);
    }

    internal static void Persist(Cell root, TileExtraDataBase contents) =>
        TileExtraDataNetSync.PersistTileExtraData(root.I, root.J, root.Type, contents.InCode());

    protected override void OnUpdate()
    {
        if (!NetGameManager.HasAuthority || NetGameManager.Instance is not { } room) return;
        foreach (var ((tileI, tileJ), holder) in Holders)
        {
            var root = TileManager.Instance.Grid[tileI, tileJ];
            if (root.IsChanging) continue;
            if (root.Type == TileTypeConst.Furnace) FurnaceHostSimulator.CatchUpAndPersist(root);
            if (root.Type != TileTypeConst.EnchantmentTable) continue;
            if (EnchantmentTableHostSimulator.Tick(root, Time.Delta) is { } progress && holder != Host)
                room.Report(new ContainerProgressReport(holder, (short)tileI, (short)tileJ, progress));
        }
    }

    static TileExtraDataBase Judge(short tileType, byte[]? current, byte[] requested) => tileType switch
    {
        TileTypeConst.Furnace => FurnaceHostSimulator.Judge(new(current), new(requested)),
        TileTypeConst.EnchantmentTable => EnchantmentTableHostSimulator.MergeClientSlotUpdate(new(current), new(requested)),
        _ => new TileChestExtraData(requested),
    };

    static TileChestExtraData? ChestOf(Cell root) =>
        TileExtraDataBase.CreateTileExtraData(root.Type, root.ExtraData) as TileChestExtraData;

    Cell? HeldBy(string userId, int tileI, int tileJ)
    {
        var root = TileManager.Instance.Grid[tileI, tileJ];
        return Holders.GetValueOrDefault((tileI, tileJ)) == userId && IsContainer(root.Type) && !root.IsChanging ? root : null;
    }

    /// <summary>Whoever gets the lock finds the container up to date.</summary>
    bool TryLock(Cell root, string userId)
    {
        if (Holders.GetValueOrDefault((root.I, root.J), userId) != userId) return false;
        Holders[(root.I, root.J)] = userId;
        locks.EverLocked.Add(root);
        if (root.Type == TileTypeConst.Furnace) FurnaceHostSimulator.CatchUpAndPersist(root);
        else if (ChestOf(root) is { } chest) SpillWhatNoMessageHolds(root, chest);
        return true;
    }

    /// <summary>A tombstone from before the room may be longer than a message, and would come back cut short.</summary>
    void SpillWhatNoMessageHolds(Cell root, TileChestExtraData chest)
    {
        var surplus = chest.chestDataList.Where(slot => !slot.isEmpty).Skip(OpenChest.Capacity).ToList();
        foreach (var slot in surplus)
        {
            PlayerDeathTombstoneUtil.LayDown(new(slot.itemId, slot.itemCount), root.Center);
            chest.SetChestData(slot.index, slot.Empty());
        }
        if (surplus.Count > 0) Persist(root, chest);
    }
}
