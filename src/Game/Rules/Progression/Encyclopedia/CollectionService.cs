using Engine.Time;

namespace Thornveil;

/// <summary>The account's encyclopedia. This file: what has been found.</summary>
public sealed partial class CollectionService : AccountService<CollectionService, CollectionSaveData>
{
    const float PendingMineSeconds = 12;

    /// <summary>A guest's digs, which count only when the host has confirmed them.</summary>
    readonly Dictionary<(int I, int J, bool Wall), (int ItemId, double ExpiresAt)> pendingMines = [];

    CollectionSaveData saveData = new();
    bool inventoryRechecked;

    /// <summary>After every unlock and every claim.</summary>
    public event Action? Changed;

    /// <summary>A find that is worth announcing.</summary>
    public event Action<CollectionDefinition>? Unlocked;

    public CollectionTable Table { get; internal set; } = CollectionTable.Load();

    public int CurrentProgress => Table.Entries.Count(entry => entry.IsCounted && IsUnlocked(entry.Id));
    public int TotalCount => Table.Entries.Count(entry => entry.IsCounted);

    public static void ConfirmPendingMineIfCreated(int tileI, int tileJ, bool wall)
    {
        if (HasInstance && Instance.pendingMines.Remove((tileI, tileJ, wall), out var mine) && Clock.Real < mine.ExpiresAt)
            Instance.ReportItemMined(mine.ItemId);
    }

    public bool IsUnlocked(int collectionId) => saveData.UnlockedIds.Contains(collectionId);

    public IEnumerable<CollectionDefinition> GetCategoryItems(CollectionCategory category) => Table.Listed(category);

    public int GetCategoryUnlockedCount(CollectionCategory category) =>
        Table.Listed(category).Count(entry => IsUnlocked(entry.Id));

    public bool ReportItemObtained(int itemId, int acceptedCount) =>
        acceptedCount > 0 && TryUnlockByItem(itemId, CollectionUnlockSource.Inventory, showToast: true);

    public bool ReportItemMined(int itemId) => TryUnlockByItem(itemId, CollectionUnlockSource.Mined, showToast: true);

    public bool ReportCreatureKilled(int creatureId) =>
        TryUnlock(Table.OfCreature(creatureId), CollectionUnlockSource.Killed, showToast: true);

    public bool TryUnlockByItem(int itemId, CollectionUnlockSource source, bool showToast) =>
        TryUnlock(Table.OfItem(itemId), source, showToast);

    public void RegisterPendingMine(int tileI, int tileJ, int itemId, bool wall)
    {
        foreach (var (place, mine) in pendingMines)
            if (Clock.Real >= mine.ExpiresAt) pendingMines.Remove(place);
        if (itemId > 0) pendingMines[(tileI, tileJ, wall)] = (itemId, Clock.Real + PendingMineSeconds);
    }

    /// <summary>Unlocks, without toasts, what came into the bag unreported. Returns how many entries that made.</summary>
    public int RecheckInventory(bool showSummary)
    {
        if (ItemProxy.IfPresent is not { } bag) return 0;
        inventoryRechecked = true;
        int found = 0;
        foreach (var item in bag.Items)
        {
            if (item.IsEmpty || item.ItemCount < 1) continue;
            if (TryUnlockByItem(item.ItemId, CollectionUnlockSource.InventoryRecheck, showToast: false)) found++;
        }
        if (found == 0) return 0;

        BeginSave();
        if (showSummary) TipsManager.GetInstance().AddTips($"根据当前背包补录了 {found} 项图鉴", blur: true);
        return found;
    }

    protected override void OnUpdate()
    {
        // The bag is empty until a character is in a world.
        if (!inventoryRechecked && UnitManager.Current?.TryGetLocalPlayerEntity(out _) == true)
            RecheckInventory(showSummary: false);
        base.OnUpdate();
    }

    protected override CollectionSaveData Capture()
    {
        saveData.Version = Table.Version;
        return saveData;
    }

    protected override void Restore(CollectionSaveData saved)
    {
        saveData = saved;
        RaiseMaxProgress();
    }

    bool TryUnlock(CollectionDefinition? entry, CollectionUnlockSource source, bool showToast)
    {
        if (entry is null || !saveData.UnlockedIds.Add(entry.Id)) return false;
        saveData.UnlockRecords.Add(new(entry.Id, UnixSeconds, source));
        RaiseMaxProgress();
        RequestSave();
        if (showToast) Unlocked?.Invoke(entry);
        Changed?.Invoke();
        return true;
    }

    void RaiseMaxProgress() => saveData.MaxProgress = Math.Max(saveData.MaxProgress, CurrentProgress);
}
