using Engine.Scene;

namespace Vesk.Framework;

public enum TimerReleaseType { Cache, RemoveAppoint, RemoveAppointAndDestroy }

/// <summary>Which of a timer's callbacks a search looks at.</summary>
[Flags]
public enum TimerCallbacks { Tick = 1, Complete = 2, Reset = 4, All = Tick | Complete | Reset }

/// <summary>Hands out timers and takes them back for reuse.</summary>
public sealed class TimerFacade : MonoSingle<TimerFacade>
{
    readonly SceneObject timerGO = new("TimerCpts") { Persistent = true };
    readonly List<Timer> freeTimers = [], runningTimers = [];

    /// <summary>Not yet started.</summary>
    public Timer GetTimer(
        float interval, int repeatCount, Timer.D? onTimer = null, bool releaseOnComplete = true, bool realtime = false)
    {
        var timer = freeTimers.FirstOrDefault() ?? timerGO.Add<Timer>();
        File(timer, TimerOwner.Running);
        timer.interval = interval;
        timer.repeatCount = repeatCount;
        timer.onTimer = onTimer;
        timer.releaseOnComplete = releaseOnComplete;
        timer.realtime = realtime;
        return timer;
    }

    /// <inheritdoc cref="Loop"/>
    public Timer Once(float interval, Timer.D onTimer, object? followData = null, bool coverBefore = true) =>
        Loop(interval, onTimer, repeatCount: 1, followData, coverBefore);

    /// <summary>Starts a timer in game time that releases itself.</summary>
    /// <param name="coverBefore">Ends a running timer with the same callback first.</param>
    public Timer Loop(float interval, Timer.D onTimer, int repeatCount = 0, object? followData = null, bool coverBefore = true)
    {
        if (coverBefore) ReleaseTimer(FindRunningTimer(onTimer, TimerCallbacks.Tick));
        var timer = GetTimer(interval, repeatCount, onTimer);
        timer.followData = followData;
        timer.Play();
        return timer;
    }

    public void Clear(Timer.D handler) => ReleaseTimer(FindRunningTimer(handler));

    public void ClearByCaller(object handlerTarget) => FindRunningTimersByCaller(handlerTarget).ForEach(timer => timer.Release());

    public Timer? FindRunningTimer(Timer.D handler, TimerCallbacks among = TimerCallbacks.All) =>
        runningTimers.Find(timer => CallbacksOf(timer, among).Contains(handler));

    public List<Timer> FindRunningTimersByCaller(object handlerTarget, TimerCallbacks among = TimerCallbacks.All) =>
        runningTimers.FindAll(timer => CallbacksOf(timer, among).Any(callback => callback.Target == handlerTarget));

    public void ReleaseTimer(Timer? timer, TimerReleaseType releaseType = TimerReleaseType.Cache)
    {
        if (timer is null || (releaseType == TimerReleaseType.Cache && timer.owner == TimerOwner.Free)) return;
        timer.ClearNotifiers();
        timer.ClearFollowData();
        timer.Reset();
        File(timer, releaseType == TimerReleaseType.Cache ? TimerOwner.Free : TimerOwner.Undefined);
        if (releaseType == TimerReleaseType.RemoveAppointAndDestroy) timer.Destroy();
    }

    protected override void OnDestroy() => timerGO.DestroyNow();

    static IEnumerable<Timer.D> CallbacksOf(Timer timer, TimerCallbacks among)
    {
        if (among.HasFlag(TimerCallbacks.Tick) && timer.onTimer is { } tick) yield return tick;
        if (among.HasFlag(TimerCallbacks.Complete) && timer.onTimerComplete is { } complete) yield return complete;
        if (among.HasFlag(TimerCallbacks.Reset) && timer.onTimerReset is { } reset) yield return reset;
    }

    void File(Timer timer, TimerOwner owner)
    {
        ListOf(timer.owner)?.Remove(timer);
        timer.owner = owner;
        ListOf(owner)?.Add(timer);
    }

    List<Timer>? ListOf(TimerOwner owner) => owner switch
    {
        TimerOwner.Running => runningTimers,
        TimerOwner.Free => freeTimers,
        _ => null,
    };
}
