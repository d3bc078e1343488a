namespace Engine.Time;

/// <summary>
/// For work that is due every so many seconds, at most once a frame. It is a value: keep it in a writable field.
/// </summary>
public struct Interval(float seconds)
{
    float passed;

    /// <summary>True when the time is up; what is left over counts towards the next time.</summary>
    public bool Tick(float delta)
    {
        passed += delta;
        if (passed < seconds) return false;
        passed -= seconds;
        return true;
    }
}
