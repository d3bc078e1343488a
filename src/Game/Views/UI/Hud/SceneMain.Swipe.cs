using Engine.Animation;
using Engine.Interface;

namespace Thornveil;

// A swipe pulls the bag out or pushes it in: from its handle, from its frame, or from the edge of the screen.
public sealed partial class SceneMain
{
    /// <summary>Where the bag's handle rests, and how far a swipe pulls it before it lets go.</summary>
    const float ClosedHandleX = 29.3f, OpenHandleX = 506, HandlePull = 82.7f;

    const float HandleShakeSeconds = 0.1f;

    Tween? handleShake;

    void InitInventorySwipe()
    {
        var swipe = MyDragEventUtil.Get(Find(Inventory));
        swipe.onProgressChange = PullHandle;
        swipe.onDragPositive = () => EndSwipe(ShowInventory);
        swipe.onDragNegative = () => EndSwipe(HideInventory);
        swipe.onDragInvalid = () => PullHandle(0);
    }

    /// <summary>The handle goes back first, since the bag may refuse to move.</summary>
    void EndSwipe(Action slideBag)
    {
        PullHandle(0);
        slideBag();
    }

    /// <param name="progress">In lengths of a swipe; the handle gives only towards the other end.</param>
    void PullHandle(float progress)
    {
        float pull = InventoryIsOpen ? Math.Clamp(progress, -1, 0) : Math.Clamp(progress, 0, 1);
        Find($"{Inventory}/slider").Box().SetAnchoredPosX((InventoryIsOpen ? OpenHandleX : ClosedHandleX) + pull * HandlePull);
        if (Math.Abs(pull) == 1 && handleShake is not { IsActive: true }) ShakeHandle();
    }

    /// <summary>It tells the finger that it may let go.</summary>
    void ShakeHandle()
    {
        var handle = Find($"{Inventory}/slider/handle").Box();
        handleShake = Tween.To(0, 2, HandleShakeSeconds, halfTurns => handle.SetAnchoredPosY(float.SinPi(halfTurns)))
            .Eased(Ease.Linear).Unscaled().BoundTo(this);
    }
}
