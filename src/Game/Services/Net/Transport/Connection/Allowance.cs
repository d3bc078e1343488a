using Engine.Time;

namespace Thornveil.Network;

/// <summary>So much at once, and so much more with every second of real time.</summary>
public sealed class Allowance(double most, double aSecond)
{
    double taken, lastTime = Clock.Real;

    /// <summary>Above 1 when more was taken than there is.</summary>
    public double ShareTaken
    {
        get
        {
            Recover();
            return taken / most;
        }
    }

    /// <summary>False when that would be too much, which then does not count.</summary>
    public bool TryTake(double amount = 1)
    {
        Recover();
        if (taken + amount > most) return false;
        taken += amount;
        return true;
    }

    /// <summary>For what has happened already, and may be more than there is.</summary>
    public void Take(double amount)
    {
        Recover();
        taken += amount;
    }

    public void Renew() => taken = 0;

    void Recover()
    {
        taken = Math.Max(0, taken - (Clock.Real - lastTime) * aSecond);
        lastTime = Clock.Real;
    }
}
