using Engine.Input;
using Engine.Interface;
using Engine.Scene;
using ThornveilPlayerSystem;

namespace Thornveil;

// The controls for fingers: four sticks, the jump, and the area that takes back a push of the item stick.
public sealed partial class SceneMain
{
    const string CancelArea = "topRight/ControlCancelArea";
    const float ArmedCancelScale = 2.5f;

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
        item.onPointerUp = OnItemStickUp;
        item.onPointerCancel = OnItemStickCancel;

        controlCancelAreaGo = Find(CancelArea);
        var cancel = UIPointerUtil.Get(controlCancelAreaGo);
        cancel.onPointerEnter = pointer => ArmCancelArea(pointer, true);
        cancel.onPointerExit = pointer => ArmCancelArea(pointer, false);
    }

    /// <summary>A pause has let go of the stick before the finger does. That was no tap.</summary>
    void OnItemStickUp()
    {
        if (input.ItemPointerDown && input.ItemVector == Vector2.Zero) TellToPush();
        input.OnItemJoyStickUp();
    }

    void OnItemStickCancel()
    {
        input.OnItemJoyStickUp();
        input.ItemJoyStickVector(Vector2.Zero);
        World.Default!.GetSystem<ItemHandleSystem>().LetGo();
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

    /// <summary>A mouse that merely rests there takes back nothing.</summary>
    void ArmCancelArea(PointerEvent pointer, bool isArmed)
    {
        if (pointer.PointerId != Touches.MouseFinger) ArmCancelArea(isArmed);
    }

    void ArmCancelArea(bool isArmed)
    {
        Find($"{CancelArea}/ControlCancelAreaImg").LocalScale = new(isArmed ? ArmedCancelScale : 1);
        var user = World.Default!.GetSystem<ItemHandleSystem>();
        if (isArmed) user.OnControlCancelAreaPointEnter();
        else user.OnControlCancelAreaPointExit();
    }
}
