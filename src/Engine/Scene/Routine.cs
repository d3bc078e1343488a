using System.Collections;
using Engine.Time;

namespace Engine.Scene;

/// <summary>Steps that a behaviour takes over several frames; see <see cref="Wait"/> for what may come between them.</summary>
public sealed class Routine
{
    static readonly List<Routine> waiting = [];

    readonly Behaviour owner;
    readonly int era;
    readonly Stack<IEnumerator> calls = new();
    Wait wait = Wait.NextFrame;
    int waitingSince;

    Routine(Behaviour owner)
    {
        this.owner = owner;
        era = owner.RoutineEra;
    }

    public bool IsDone => calls.Count == 0 || era != owner.RoutineEra;

    public void Stop() => calls.Clear();

    internal static Routine Start(Behaviour owner, IEnumerator steps)
    {
        var routine = new Routine(owner);
        if (!owner.Alive() || !owner.Object.ActiveInHierarchy)
        {
            Log.WarningOnce($"[{owner.GetType().Name}] A routine cannot start on the inactive object {owner.Object.Name}.");
            return routine;
        }

        routine.calls.Push(steps);
        routine.Resume();
        if (!routine.IsDone) waiting.Add(routine);
        return routine;
    }

    internal static void ResumeAll(bool atEndOfFrame)
    {
        for (int i = 0, due = waiting.Count; i < due; i++) waiting[i].ResumeIfDue(atEndOfFrame);
        waiting.RemoveAll(static routine => routine.IsDone);
    }

    internal static void ForgetAll() => waiting.Clear();

    void ResumeIfDue(bool atEndOfFrame)
    {
        if (IsDone || atEndOfFrame != (wait == Wait.EndOfFrame)) return;
        if (atEndOfFrame || waitingSince < Clock.Frame) Resume();
    }

    void Resume()
    {
        try
        {
            if (wait.IsOver) RunToNextWait();
        }
        catch (Exception e) when (Log.Survives(e, owner))
        {
            Stop();
        }
    }

    void RunToNextWait()
    {
        while (!IsDone)
        {
            var steps = calls.Peek();
            if (!steps.MoveNext()) calls.TryPop(out _);
            else if (IsDone) return;
            else if (steps.Current is IEnumerator inner) calls.Push(inner);
            else
            {
                wait = AsWait(steps.Current);
                waitingSince = Clock.Frame;
                return;
            }
        }
    }

    static Wait AsWait(object? yielded) => yielded switch
    {
        null => Wait.NextFrame,
        Wait wait => wait,
        Routine other => Wait.Until(() => other.IsDone),
        Task task => Wait.Until(() => task.IsCompleted),
        _ => throw new InvalidOperationException($"A routine cannot wait for a {yielded.GetType().Name}."),
    };
}
