using System.Diagnostics;

namespace Engine.Time;

/// <summary>Holds frames to a rate. Deadlines follow each other exactly, so a late frame is made up for by the next.</summary>
public sealed class FrameLimiter
{
    /// <summary>Sleep may overshoot by about this much, so the last stretch is spent awake.</summary>
    const double SleepSlack = 0.0015;

    readonly Stopwatch watch = Stopwatch.StartNew();
    double deadline, lastFrame;

    /// <summary>Waits until the next frame is due and returns the seconds since the last one began.</summary>
    /// <param name="isExact">If not, it sleeps for the whole wait, and the frame may come a moment late.</param>
    public double NextFrame(int framesPerSecond, bool isExact = true)
    {
        double length = 1.0 / framesPerSecond;
        deadline = Math.Max(deadline + length, Now - length / 2);
        for (double left = deadline - Now; left > 0; left = deadline - Now)
        {
            if (!isExact) Thread.Sleep((int)Math.Ceiling(left * 1000));
            else if (left > SleepSlack) Thread.Sleep(1);
            else Thread.Yield();
        }

        double previous = lastFrame;
        lastFrame = Now;
        return lastFrame - previous;
    }

    double Now => watch.Elapsed.TotalSeconds;
}
