using System.Collections;
using Engine.Scene;
using Engine.Time;

namespace Vesk.Framework;

public enum TimerOwner { Undefined, Running, Free }

/// <summary>Calls back every <see cref="interval"/> seconds. Get one from the <see cref="TimerFacade"/>.</summary>
public sealed class Timer : Behaviour
{
    public delegate void D(Timer timer);

    /// <summary>What is left to wait when a timer was stopped with its tick overdue.</summary>
    const float ShortestWait = 0.00001f;

    public D? onTimer, onTimerReset, onTimerComplete;
    public float interval;

    /// <summary>0 for ever.</summary>
    public int repeatCount;

    public bool releaseOnComplete;

    /// <summary>Goes on while the game is paused.</summary>
    public bool realtime;

    public object? followData;

    Routine? ticking;
    double startTime;
    float timeWhenStopped;
    int resets;

    public int count { get; private set; }
    public bool forever => repeatCount == 0;
    public bool complete => !forever && count >= repeatCount;
    public bool running => ticking is { IsDone: false };
    public float time => interval * count + TimeInInterval;

    internal TimerOwner owner { get; set; }

    float TimeInInterval => running ? (float)(Clock.Elapsed - startTime) : timeWhenStopped;

    /// <summary>Starts, or goes on where it was stopped.</summary>
    public void Play()
    {
        if (!running) Start(count, timeWhenStopped);
    }

    /// <summary>Starts as if it had been running for this long.</summary>
    public void Play(float offset)
    {
        if (offset <= 0 || interval <= 0) Start(0, 0);
        else if (!forever && offset >= interval * repeatCount) Start(repeatCount, 0);
        else Start((int)(offset / interval), offset % interval);
    }

    public void Stop()
    {
        if (!running) return;
        timeWhenStopped = Math.Min(TimeInInterval, interval - ShortestWait);
        ticking!.Stop();
    }

    public void Reset()
    {
        ticking?.Stop();
        count = 0;
        timeWhenStopped = 0;
        resets++;
        onTimerReset?.Invoke(this);
    }

    public void ResetPlay()
    {
        Play(0);
        onTimerReset?.Invoke(this);
    }

    public void ClearNotifiers() => onTimer = onTimerReset = onTimerComplete = null;

    public void ClearFollowData() => followData = null;

    /// <summary>Gives it back for reuse; do not touch it afterwards.</summary>
    public void Release()
    {
        if (TimerFacade.HasInstance) TimerFacade.Instance.ReleaseTimer(this);
        else Destroy();
    }

    protected override void OnDestroy()
    {
        if (TimerFacade.HasInstance) TimerFacade.Instance.ReleaseTimer(this, TimerReleaseType.RemoveAppoint);
    }

    void Start(int ticksDone, float timeSpent)
    {
        ticking?.Stop();
        count = ticksDone;
        timeWhenStopped = 0;
        startTime = Clock.Elapsed - timeSpent;
        if (!complete) ticking = StartRoutine(Tick(interval - timeSpent));
    }

    IEnumerator Tick(float firstWait)
    {
        for (float wait = firstWait; ; wait = interval)
        {
            yield return realtime ? Wait.RealSeconds(wait) : Wait.Seconds(wait);
            OnTimer();
        }
    }

    void OnTimer()
    {
        count++;
        startTime = Clock.Elapsed;
        if (complete) ticking!.Stop();
        onTimer?.Invoke(this);
        if (!complete) return;

        // A callback that has reset, released or restarted the timer has taken it over: leave it alone.
        int resetsBefore = resets;
        onTimerComplete?.Invoke(this);
        if (releaseOnComplete && resets == resetsBefore && !running) Release();
    }
}
