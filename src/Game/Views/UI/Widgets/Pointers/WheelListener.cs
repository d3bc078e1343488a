using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>Takes the mouse wheel over a node and reports whole notches; a touchpad turns it by fractions.</summary>
public sealed class WheelListener : Behaviour, IWheelHandler
{
    /// <summary>Positive away from the player.</summary>
    public Action<int>? onNotches;

    float unspent;

    public void OnWheel(PointerEvent pointer)
    {
        unspent += pointer.Wheel.Y;
        int whole = (int)unspent;
        unspent -= whole;
        if (whole != 0) onNotches?.Invoke(whole);
    }
}
