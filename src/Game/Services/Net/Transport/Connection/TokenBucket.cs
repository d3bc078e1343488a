using Engine.Time;

namespace Thornveil.Network;

/// <summary>So much at once, and so much more with every second of real time.</summary>
public sealed class TokenBucket(double capacity, double aSecond)
{
    double taken, lastTime = Clock.Real;

    /// <summary>Above 1 when more was taken than there is.</summary>
    public double ShareTaken
    {
        get
        {
            Recover();
            return taken / capacity;
        }
    }

    /// <summary>False when that would be too much, which then does not count.</summary>
    public bool TryTake(double amount = 1)
    {
        Recover();
        if (taken + amount > capacity) return false;
        taken += amount;
        return true;
    }

    /// <summary>For what has happened already, and may be more than there is. No debt is larger than the whole.</summary>
    public void Take(double amount)
    {
        Recover();
        taken = Math.Min(taken + amount, 2 * capacity);
    }

    /// <summary>For time in which nothing could be taken. The surplus lasts just as long.</summary>
    public void MakeUpFor(double seconds)
    {
        Recover();
        taken -= seconds * aSecond;
    }

    public void Renew() => taken = 0;

    void Recover()
    {
        double change = (Clock.Real - lastTime) * aSecond;
        taken = taken > 0 ? Math.Max(0, taken - change) : Math.Min(0, taken + change);
        lastTime = Clock.Real;
    }
}
