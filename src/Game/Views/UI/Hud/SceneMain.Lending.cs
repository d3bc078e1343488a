namespace Thornveil;

// The panel of a tile borrows the bag while it is open: clicks on the slots are then the panel's.
public sealed partial class SceneMain
{
    /// <summary>In cells: who goes further from where he opened the panel has left its tile, and the panel closes.</summary>
    const float Leash = 6;

    /// <summary>What the widest such panel takes of the upper right corner.</summary>
    const float TilePanelWidth = 476;

    Action<InventoryUIItem>? ClickInventoryUIItemCallBack;
    Action<int, Vector2>? TryHandleInventoryItemDrop;
    bool wasOpenBeforeLending;
    Vector2 placeOfLending;

    public bool IsInventoryLent => ClickInventoryUIItemCallBack is not null;

    /// <summary>Disposing the loan gives the bag back.</summary>
    /// <param name="onDropped">With the slot and the screen point of a drop off the slots; nothing is thrown then.</param>
    public IDisposable LendInventory(Action<InventoryUIItem> onSlotClicked, Action<int, Vector2>? onDropped = null)
    {
        TryHandleInventoryItemDrop = onDropped;
        wasOpenBeforeLending = InventoryIsOpen;
        placeOfLending = UnitManager.Instance.LocalPlayerPosition;
        HideInventoryItemInfo();
        ShowInventory();
        HandInventoryTo(onSlotClicked);
        var loan = new Subscriptions();
        loan.Defer(TakeInventoryBack);
        return loan;
    }

    void CloseWhatHeHasLeft()
    {
        if (IsInventoryLent && Vector2.Distance(UnitManager.Instance.LocalPlayerPosition, placeOfLending) > Leash)
            TilePanels.CloseAll();
    }

    void TakeInventoryBack()
    {
        if (state >= VState.destroying) return;
        TryHandleInventoryItemDrop = null;
        CancelActiveInventoryDragWithoutThrow();
        HandInventoryTo(null);
        if (!wasOpenBeforeLending) HideInventory();
    }

    void HandInventoryTo(Action<InventoryUIItem>? borrower)
    {
        ClickInventoryUIItemCallBack = borrower;
        Find("[CLK]HideAllPanel").Active = IsInventoryLent;
        UpdateSelections();
        MakeWayForDrawers();
    }
}
