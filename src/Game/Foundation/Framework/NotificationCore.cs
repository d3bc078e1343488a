namespace Vesk.Framework;

/// <summary>Named messages between parts that do not know each other. The newest observer hears first.</summary>
public sealed class NotificationCore
{
    readonly record struct NotificationObserver(long Id, Delegates.D_ParamsObj Func, bool Once, object? FollowData)
    {
        public void Post(object?[] args) => Func(FollowData is null ? args : [FollowData, .. args]);
    }

    /// <summary>Each list is in the order of registration, which is the order of the ids.</summary>
    readonly Dictionary<string, List<NotificationObserver>> observers = [];
    long nextId = 1;

    /// <param name="coverBefore">Replaces earlier registrations of the callback instead of adding one more.</param>
    /// <param name="followData">Put in front of the posted arguments.</param>
    public void AddObs(string? notificationName, Delegates.D_ParamsObj? func, bool coverBefore, bool once, object? followData)
    {
        if (func is null || notificationName is null)
        {
            Log.Error(func is null ? "无效观察者" : "无效通知");
            return;
        }

        if (coverBefore) RemoveObs(notificationName, func);
        else if (ObsExisted(notificationName, func)) Log.Info($"重复添加观察者,notificationName={notificationName}");

        if (!observers.TryGetValue(notificationName, out var list)) observers[notificationName] = list = [];
        list.Add(new(nextId++, func, once, followData));
    }

    public void RemoveObs(string notificationName, Delegates.D_ParamsObj func)
    {
        if (!observers.TryGetValue(notificationName, out var list)) return;
        list.RemoveAll(observer => observer.Func == func);
        TryClear(notificationName);
    }

    public void RemoveObsByName(string notificationName) => observers.Remove(notificationName);

    public bool ObsExisted(string notificationName, Delegates.D_ParamsObj func) =>
        observers.GetValueOrDefault(notificationName)?.Exists(observer => observer.Func == func) ?? false;

    /// <summary>
    /// Callbacks may add and remove observers: one added during the post is not called, one removed is not called any
    /// more, and none is called twice. That is why the walk goes by id and not by position.
    /// </summary>
    public void Post(string notificationName, object?[] args)
    {
        for (long below = nextId; observers.TryGetValue(notificationName, out var list);)
        {
            int index = list.Count - 1;
            while (index >= 0 && list[index].Id >= below) index--;
            if (index < 0) return;

            var observer = list[index];
            below = observer.Id;
            if (observer.Once)
            {
                list.RemoveAt(index);
                TryClear(notificationName);
            }
            observer.Post(args);
        }
    }

    public void Dispose() => observers.Clear();

    void TryClear(string notificationName)
    {
        if (observers[notificationName].Count == 0) observers.Remove(notificationName);
    }
}
