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
    [Gate] readonly Query players = LocalPlayer.DeadOrAlive();

    bool wasMoving;

    /// <summary>A touchpad turns the wheel by fractions of a notch.</summary>
    float unspentNotches;

    static InputManager Hub => InputManager.Instance!;

    /// <summary>No button, bar or panel lies under the pointer.</summary>
    static bool PointsAtWorld => Pointers.NodeAt(Mouse.Position) is null;

    /// <summary>
    /// Over a list the wheel is the list's, and a panel keeps it from the world behind. The rest of the HUD lets it through.
    /// </summary>
    static bool WheelReachesWorld => Pointers.NodeAt(Mouse.Position) is not { } node
        || (ViewLayers.GetLayerByChild(node)?.index == ViewLayers.LayerScene && Pointers.HandlerOf<IWheelHandler>(node) is null);

    protected override void OnUpdate()
    {
        if (InputManager.IsGameplayInputLocked) DropMouse();
        if (InputManager.Instance is null || WorldEntryWarmupGate.Active) return;
        if (Mouse.WasTakenAway) TakeMouseAway();
        PassPressesOn();
        if (InputManager.IsGameplayInputLocked || !players.TryFirst(out var player)) return;

        Move(LeanIntoShaft(player));
        FollowMouse(player);
    }

    protected override void OnStopRunning() => DropMouse();

    void PassPressesOn()
    {
        int notches = TakeNotches();
        foreach (var (action, control) in Controls.Table)
        {
            if (!control.WasPressed) continue;
            for (int times = control.Wheel == 0 ? 1 : notches; times > 0; times--)
            {
                if (!InputManager.IsGameplayInputLocked) Perform(action);
                Hub.Press(action);
            }
        }
    }

    int TakeNotches()
    {
        if (Mouse.Wheel.Y == 0 || !WheelReachesWorld) return 0;
        unspentNotches += MathF.Abs(Mouse.Wheel.Y);
        int whole = (int)unspentNotches;
        unspentNotches -= whole;
        return whole;
    }

    void Perform(GameAction action)
    {
        switch (action)
        {
            case Up: Hub.TouchJumpBtn(); break;
            case Ride: Hub.TryMountThisFrame = true; break;
            case DigMode: Hub.DigTileMode = !Hub.DigTileMode; break;
            case BuildMode: Hub.BuildMode = !Hub.BuildMode; break;
            case NextItem: ItemProxy.Instance.SelectNeighbour(1); break;
            case PreviousItem: ItemProxy.Instance.SelectNeighbour(-1); break;
            case >= Slot1 and <= Slot5: ItemProxy.Instance.ActivateInventoryItem(action - Slot1); break;
        }
    }

    /// <param name="lean">The sideways push while no key is held.</param>
    void Move(float lean)
    {
        var way = new Vector2(Axis(Left, Right), Axis(Down, Up));
        if (way == Vector2.Zero) way.X = lean;

        // While no key is held the stick is not written, so that a finger can work it.
        if (way != Vector2.Zero || wasMoving) Hub.MoveJoyStickVector(way);
        wasMoving = way != Vector2.Zero;

        static int Axis(GameAction less, GameAction more) => (more.IsDown() ? 1 : 0) - (less.IsDown() ? 1 : 0);
    }
}
