using Engine.Scene;

namespace Thornveil;

/// <summary>
/// The panel of a tile that holds items. It borrows the HUD's bag, passes what the player does on to its container, draws
/// that anew when it has changed, and closes when it is gone.
/// </summary>
public abstract class ContainerPanel<TContainer> : ViewBase<StationArgs> where TContainer : OpenContainer
{
    protected TContainer Container { get; private set; } = null!;

    protected SceneMain? Hud { get; private set; }

    /// <summary>The slot for which the count picker is open.</summary>
    protected SceneObject? AskedSlot => GetView<PanelNumberFilter>()?.Args.Slot;

    protected abstract TContainer Open(Cell root);

    protected abstract void Redraw();

    /// <summary>Every frame, for what moves by itself.</summary>
    protected virtual void ShowProgress() { }

    protected abstract void OnClickInventoryUIItem(InventoryUIItem slot, ItemModel item);

    /// <summary>An item of the bag was let go somewhere outside the bag.</summary>
    protected abstract void OnInventoryItemDropped(InventoryUIItem slot, Vector2 screenPoint);

    /// <summary>Every frame: greys, lights or frames a slot of the bag, to say what the panel would take.</summary>
    protected abstract void Mark(InventoryUIItem slot);

    protected override void OnAppearStart()
    {
        Container = Own(Open(Args.Root));
        Listen(Container, nameof(Container.Changed), Redraw);
        Own(TileLeash.Tie(this, Args.Root));
        Defer(HidePopups);
        AddObserver(InventoryUIItem.EVT_OnBeginDrag, _ => HidePopups());
        Hud = GetView<SceneMain>();
        if (Hud is not null)
        {
            Own(Hud.LendInventory(OnClickInventorySlot, OnInventoryItemDropped));
            Defer(UnmarkBag);
        }
        Redraw();
    }

    protected override void OnLateUpdate()
    {
        if (state is not (VState.appearing or VState.appeared)) return;
        Container.Update(Engine.Time.Clock.Delta);
        if (Container.IsGone)
        {
            HideSelf();
            return;
        }
        ShowProgress();
        foreach (var slot in Hud?.UiItemList ?? []) Mark(slot);
    }

    /// <summary>Lets the player choose a number of pieces of the item in a slot.</summary>
    protected static void AskCount(SceneObject slot, ItemModel item, int most, Action<int> confirmed)
    {
        HidePopups();
        new NumberFilterArgs(slot, item.GetDisplayName(), most, confirmed).Show();
    }

    /// <summary>The same for a slot of the bag, which may hold something else by the time he has chosen.</summary>
    protected static void AskCount(InventoryUIItem slot, ItemModel item, int most, Action<int> confirmed) =>
        AskCount(slot.ItemGameObject, item, most, pieces =>
        {
            if (slot.Item == item) confirmed(pieces);
        });

    protected static void HidePopups()
    {
        HideView(nameof(PanelNumberFilter));
        HideView(nameof(PanelItemInfo));
    }

    protected void OnClickInventorySlot(InventoryUIItem slot)
    {
        if (slot.Item is { IsEmpty: false, ItemCount: > 0 } item) OnClickInventoryUIItem(slot, item);
    }

    void UnmarkBag()
    {
        foreach (var slot in Hud!.UiItemList)
        {
            slot.Available = true;
            slot.ShowFire = false;
        }
    }
}
