namespace Engine.Entities;

/// <summary>Seconds since the world began and since the step before, both following the time scale.</summary>
public readonly record struct WorldTime(double Elapsed, float Delta);

public interface IGroupRate
{
    /// <summary>Asked again and again in each frame until it says no.</summary>
    /// <param name="taken">How many steps this frame has had so far.</param>
    bool TryStep(WorldTime frame, int taken, out WorldTime step);
}

/// <summary>
/// Steps of equal length on the frame's own clock. A slow frame leaves at most one of them to the next and drops the others, so
/// that the world does not race after a pause.
/// </summary>
public sealed class FixedRate(float length, int maxStepsAFrame) : IGroupRate
{
    double owed;

    public bool TryStep(WorldTime frame, int taken, out WorldTime step)
    {
        if (taken == 0) owed = Math.Min(owed + frame.Delta, (double)length * (maxStepsAFrame + 1));
        bool isDue = owed >= length && taken < maxStepsAFrame;
        if (isDue) owed -= length;
        step = new(frame.Elapsed - owed, length);
        return isDue;
    }
}
