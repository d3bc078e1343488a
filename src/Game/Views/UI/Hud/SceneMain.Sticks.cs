using Engine.Interface;
using Engine.Scene;
using ThornveilPlayerSystem;

namespace Thornveil;

// The controls for fingers: four sticks, the jump, the area that takes back a push of the item stick, and the bag's swipe.
public sealed partial class SceneMain
{
    const string CancelArea = "topRight/ControlCancelArea";
    const float ArmedCancelScale = 2.5f;

    /// <summary>Where the bag's handle rests, and how far a swipe pulls it before it lets go.</summary>
    const float ClosedHandleX = 29.3f, OpenHandleX = 506, HandlePull = 82.7f;

    SceneObject controlCancelAreaGo = null!;

    void InitJoyStick()
    {
        Find<JoyStick>("bottomLeft/JoyStickL").onDragVectorChange = input.MoveJoyStickVector;
        Find<JoyStick>("bottomRight/JoyStickTile").onDragVectorChange = input.TileJoyStickVector;
        UIPointerUtil.Get(Find("bottomRight/btnJump")).onPointerDown = _ => input.TouchJumpBtn();

        var attack = Find<JoyStick>("bottomRight/JoyStickAttack");
        attack.onDragVectorChange = input.AttackJoyStickVector;
        attack.onPointerDown = input.OnAttackJoyStickDown;
        attack.onPointerUp = input.OnAttackJoyStickUp;

        var item = Find<JoyStick>("bottomRight/JoyStickItem");
        item.onDragVectorChange = OnItemDragVectorChange;
        item.onPointerDown = input.OnItemJoyStickDown;
        item.onPointerUp = input.OnItemJoyStickUp;

        controlCancelAreaGo = Find(CancelArea);
        var cancel = UIPointerUtil.Get(controlCancelAreaGo);
        cancel.onPointerEnter = _ => ArmCancelArea(true);
        cancel.onPointerExit = _ => ArmCancelArea(false);

        var swipe = MyDragEventUtil.Get(Find($"{Inventory}/inventoryDragOpenArea"));
        swipe.onProgressChange = PullHandle;
        swipe.onDragPositive = ShowInventory;
        swipe.onDragNegative = HideInventory;
        swipe.onDragInvalid = () => PullHandle(0);
    }

    /// <summary>While the stick is pushed, the cancel area stands in the place of the player's face.</summary>
    void OnItemDragVectorChange(Vector2 vector)
    {
        input.ItemJoyStickVector(vector);
        bool isShown = vector != Vector2.Zero && itemProxy.ItemSelectItem is not { ItemData.IsMagic: true };
        if (isShown == controlCancelAreaGo.Active) return;
        controlCancelAreaGo.Active = isShown;
        Find(Character).Active = !isShown;
        if (isShown) ArmCancelArea(false);
    }

    void ArmCancelArea(bool isArmed)
    {
        Find($"{CancelArea}/ControlCancelAreaImg").LocalScale = new(isArmed ? ArmedCancelScale : 1);
        var user = World.Default!.GetSystem<ItemHandleSystem>();
        if (isArmed) user.OnControlCancelAreaPointEnter();
        else user.OnControlCancelAreaPointExit();
    }

    /// <param name="progress">In lengths of a swipe; the handle gives only towards the other end.</param>
    void PullHandle(float progress) => Find($"{Inventory}/slider").Rect().SetAnchoredPosX(InventoryIsOpen
        ? OpenHandleX + Math.Clamp(progress, -1, 0) * HandlePull
        : ClosedHandleX + Math.Clamp(progress, 0, 1) * HandlePull);
}
