using System.Reflection;

namespace Engine.Scene;

[Flags]
enum Turns { None = 0, Start = 1, Update = 2, LateUpdate = 4 }

/// <summary>
/// Gives running behaviours their turns, in the order they were enabled. One that overrides no hook costs nothing.
/// </summary>
sealed class Schedule
{
    const int InitialCapacity = 4096;

    static readonly Dictionary<Type, Turns> wantedByType = [];

    readonly List<Behaviour> starting = new(InitialCapacity), updating = new(InitialCapacity),
        lateUpdating = new(InitialCapacity);

    public void Enlist(Behaviour behaviour)
    {
        var missing = Wanted(behaviour.GetType()) & ~behaviour.Enlisted;
        behaviour.Enlisted |= missing;

        // HasFlag would box, for as long as the runtime has not optimised this method.
        if ((missing & Turns.Start) != 0) starting.Add(behaviour);
        if ((missing & Turns.Update) != 0) updating.Add(behaviour);
        if ((missing & Turns.LateUpdate) != 0) lateUpdating.Add(behaviour);
    }

    public void Update() => Give(updating, Turns.Update, static behaviour => behaviour.OnUpdate());

    public void LateUpdate() => Give(lateUpdating, Turns.LateUpdate, static behaviour => behaviour.OnLateUpdate());

    void StartNewcomers()
    {
        for (int i = 0; i < starting.Count; i++)
        {
            // One that has started keeps its flag, and so never starts again.
            if (starting[i].IsRunning) starting[i].Guarded(static behaviour => behaviour.OnStart());
            else starting[i].Enlisted &= ~Turns.Start;
        }
        starting.Clear();
    }

    void Give(List<Behaviour> list, Turns turn, Action<Behaviour> hook)
    {
        StartNewcomers();
        int kept = 0, due = list.Count;
        for (int i = 0; i < due; i++)
        {
            var behaviour = list[i];
            if (!behaviour.IsRunning)
            {
                behaviour.Enlisted &= ~turn;
                continue;
            }
            list[kept++] = behaviour;
            behaviour.Guarded(hook);
            if (starting.Count > 0) StartNewcomers();
        }
        list.RemoveRange(kept, due - kept);
    }

    static Turns Wanted(Type type)
    {
        if (wantedByType.TryGetValue(type, out var turns)) return turns;
        return wantedByType[type] = IfOverridden(nameof(Behaviour.OnStart), Turns.Start)
            | IfOverridden(nameof(Behaviour.OnUpdate), Turns.Update)
            | IfOverridden(nameof(Behaviour.OnLateUpdate), Turns.LateUpdate);

        Turns IfOverridden(string hook, Turns turn) =>
            type.GetMethod(hook, BindingFlags.Instance | BindingFlags.NonPublic, [])!.DeclaringType == typeof(Behaviour)
                ? Turns.None
                : turn;
    }
}
