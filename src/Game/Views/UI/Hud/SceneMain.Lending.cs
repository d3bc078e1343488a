namespace Thornveil;

// The panel of a tile borrows the bag while it is open: clicks on the slots are then the panel's.
public sealed partial class SceneMain
{
    /// <summary>What the widest such panel takes of the upper right corner.</summary>
    const float TilePanelWidth = 476;

    Action<InventoryUIItem>? ClickInventoryUIItemCallBack;
    Action<InventoryUIItem, Vector2>? TryHandleInventoryItemDrop;
    bool wasOpenBeforeLending;

    public bool IsInventoryLent => ClickInventoryUIItemCallBack is not null;

    /// <summary>Disposing the loan gives the bag back.</summary>
    /// <param name="onDropped">With the slot and the screen point of a drop off the slots; nothing is thrown then.</param>
    public IDisposable LendInventory(Action<InventoryUIItem> onSlotClicked, Action<InventoryUIItem, Vector2> onDropped)
    {
        TryHandleInventoryItemDrop = onDropped;
        wasOpenBeforeLending = InventoryIsOpen;
        HideInventoryItemInfo();
        ShowInventory();
        HandInventoryTo(onSlotClicked);
        var loan = new Subscriptions();
        loan.Defer(TakeInventoryBack);
        return loan;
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
    }
}
