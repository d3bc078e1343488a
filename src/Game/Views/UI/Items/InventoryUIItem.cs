using Engine.Scene;

namespace Thornveil;

/// <summary>A slot of the bag. It only reports what pointers do to it; what that means is for whoever observes it.</summary>
public sealed class InventoryUIItem : NormalUIItem
{
    /// <summary>With the slot's index and the pointer's place on the screen.</summary>
    public const string
        EVT_OnClick = "InventoryUIItem_EVT_OnClick", EVT_OnBeginDrag = "InventoryUIItem_EVT_OnBeginDrag",
        EVT_OnDrag = "InventoryUIItem_EVT_OnDrag", EVT_OnEndDrag = "InventoryUIItem_EVT_OnEndDrag",
        EVT_OnCancelDrag = "InventoryUIItem_EVT_OnCancelDrag";

    /// <summary>The same. A long press is also a mouse that rests on the slot; it lasts until the pointer leaves.</summary>
    public const string
        EVT_OnFirstLongPress = "InventoryUIItem_EVT_OnFirstLongPress", EVT_OnPointerExit = "InventoryUIItem_EVT_OnPointerExit";

    readonly SceneObject hightLightGo;
    bool hasLongPress;

    public InventoryUIItem(SceneObject slot, int index) : base(slot)
    {
        Index = index;
        hightLightGo = slot.Find("hightLight")!;
        var pointer = UIPointerUtil.Get(slot);
        pointer.onPointerDown = _ => hasLongPress = false;
        pointer.onFirstLongPress = place =>
        {
            hasLongPress = true;
            Post(EVT_OnFirstLongPress, place);
        };
        pointer.onRest = place => Post(EVT_OnFirstLongPress, place);
        pointer.onPointerClick = click =>
        {
            ClickCount = click.ClickCount;
            if (!hasLongPress) Post(EVT_OnClick, click.Position);
        };
        pointer.onPointerExit = exit => Post(EVT_OnPointerExit, exit.Position);
        pointer.onBeginDrag = drag => Post(EVT_OnBeginDrag, drag.Position);
        pointer.onDrag = drag => Post(EVT_OnDrag, drag.Position);
        pointer.onEndDrag = drag => Post(drag.IsCanceled ? EVT_OnCancelDrag : EVT_OnEndDrag, drag.Position);
    }

    public int Index { get; }

    /// <summary>Of the last click: 2 for the second of a double one.</summary>
    public int ClickCount { get; private set; }

    /// <summary>
    /// On, a fuel shows by its flames how hot it burns. They are those of the item that it holds when this is set.
    /// </summary>
    public bool ShowFire
    {
        set => ItemGameObject.Find("fireInfoGrid")!
            .ShowFlames(value ? FuelInfoProvider.Instance.Get(Item?.ItemId ?? 0).Temperature : 0);
    }

    public bool Highlighted { get => hightLightGo.Active; set => hightLightGo.Active = value; }

    void Post(string notification, Vector2 place) => Facade.Instance.PostNotification(notification, Index, place);
}
