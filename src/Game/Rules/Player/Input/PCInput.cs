using Engine.Input;
using Engine.Interface;
using static Thornveil.GameAction;

namespace Thornveil;

/// <summary>
/// Works the hub with keyboard and mouse, as the sticks of a touch screen would. It runs before the physics, so a key moves
/// the player in the frame in which it is pressed, and it goes on while the game is paused. This file: keys and wheel.
/// </summary>
[In<InitializationGroup>]
public sealed partial class PCInput : EntitySystem
{
    const float ZoomPerNotch = 1.1f;

    [Gate] readonly Query players = LocalPlayer.DeadOrAlive();

    bool wasMoving;

    /// <summary>A touchpad turns the wheel by fractions of a notch.</summary>
    float unspentNotches;

    static InputManager Hub => InputManager.Instance!;

    /// <summary>No button, bar or panel lies under the pointer.</summary>
    static bool PointsAtWorld => Pointers.NodeAt(Mouse.Position) is null;

    protected override void OnUpdate()
    {
        if (InputManager.IsGameplayInputLocked) DropMouse();
        if (InputManager.Instance is null || WorldEntryWarmupGate.Active) return;
        if (Bag.WasPressed()) Hub.ToggleBag();
        if (Settings.WasPressed()) Facade.Instance.ViewCore.Escape();
        if (InputManager.IsGameplayInputLocked) return;

        bool hasPlayer = players.TryFirst(out var player);
        Move(hasPlayer ? LeanIntoShaft(player) : 0);
        if (DigMode.WasPressed()) Hub.DigTileMode = !Hub.DigTileMode;
        if (BuildMode.WasPressed()) Hub.BuildMode = !Hub.BuildMode;
        if (Mouse.Wheel != Vector2.Zero && PointsAtWorld) TurnWheel();
        if (hasPlayer) FollowMouse(player);
    }

    protected override void OnStopRunning() => DropMouse();

    /// <param name="lean">The sideways push while no key is held.</param>
    void Move(float lean)
    {
        if (Up.WasPressed()) Hub.TouchJumpBtn();
        var way = new Vector2(Axis(Left, Right), Axis(Down, Up));
        if (way == Vector2.Zero) way.X = lean;

        // Keys that rest say nothing, and leave the stick to a thumb.
        if (way != Vector2.Zero || wasMoving) Hub.MoveJoyStickVector(way);
        wasMoving = way != Vector2.Zero;

        static int Axis(GameAction less, GameAction more) => (more.IsDown() ? 1 : 0) - (less.IsDown() ? 1 : 0);
    }

    void TurnWheel()
    {
        for (unspentNotches += MathF.Abs(Mouse.Wheel.Y); unspentNotches >= 1; unspentNotches--) TurnOneNotch();
    }

    static void TurnOneNotch()
    {
        if (NextItem.WasPressed()) ItemProxy.Instance.SelectNeighbour(1);
        if (PreviousItem.WasPressed()) ItemProxy.Instance.SelectNeighbour(-1);
        if (ZoomIn.WasPressed()) RenderManager.Instance.ViewScale /= ZoomPerNotch;
        if (ZoomOut.WasPressed()) RenderManager.Instance.ViewScale *= ZoomPerNotch;
    }
}
