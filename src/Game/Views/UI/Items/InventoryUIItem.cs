using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>A slot of the bag. It only tells what pointers do to it; what that means is for whoever observes it.</summary>
public sealed class InventoryUIItem : NormalUIItem
{
    /// <summary>With the slot's index and the pointer's place on the screen.</summary>
    public const string
        EVT_OnClick = "InventoryUIItem_EVT_OnClick", EVT_OnBeginDrag = "InventoryUIItem_EVT_OnBeginDrag",
        EVT_OnDrag = "InventoryUIItem_EVT_OnDrag", EVT_OnEndDrag = "InventoryUIItem_EVT_OnEndDrag";

    readonly SceneObject hightLightGo;

    public InventoryUIItem(SceneObject slot, int index) : base(slot)
    {
        Index = index;
        hightLightGo = slot.Find("hightLight")!;
        var pointer = UIPointerUtil.Get(slot);
        pointer.onPointerClick = Post(EVT_OnClick);
        pointer.onBeginDrag = Post(EVT_OnBeginDrag);
        pointer.onDrag = Post(EVT_OnDrag);
        pointer.onEndDrag = Post(EVT_OnEndDrag);
    }

    public int Index { get; }

    public bool Highlighted { get => hightLightGo.Active; set => hightLightGo.Active = value; }

    Action<PointerEvent> Post(string notification) =>
        pointer => Facade.Instance.PostNotification(notification, Index, pointer.Position);
}
