using Engine.Time;

namespace Thornveil.Network;

/// <summary>So much at once, and so much more with every second of real time.</summary>
public sealed class Allowance(double most, double aSecond)
{
    double taken, lastTime = Clock.Real;

    /// <summary>False when that would be too much, which then does not count.</summary>
    public bool TryTake(double amount = 1)
    {
        taken = Math.Max(0, taken - (Clock.Real - lastTime) * aSecond);
        lastTime = Clock.Real;
        if (taken + amount > most) return false;
        taken += amount;
        return true;
    }
}
