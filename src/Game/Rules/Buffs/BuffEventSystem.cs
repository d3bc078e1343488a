namespace ThornveilBuffSystem;

/// <summary>Something has happened to a buff of a unit.</summary>
public readonly record struct ABuffEvent(ABuffEvent.EventType eventType, Entity unitEntity, uint buffId, int buffLevel)
{
    public enum EventType { Create, Reset, SecondUpdate, Destroy }
}

/// <summary>Carries out, event by event and in order, what <see cref="BuffRules"/> says of each buff.</summary>
[In<BuffRootSystemGroup>, After<BuffDelayCreateSystem>]
public sealed class BuffEventSystem : EntitySystem
{
    List<ABuffEvent> due = [], nextFrame = [];

    internal void Post(ABuffEvent happened) => due.Add(happened);

    /// <summary>Ticks and ends wait a frame, so that even the shortest buff is seen by every system once.</summary>
    internal void PostForNextFrame(ABuffEvent happened) => nextFrame.Add(happened);

    protected override void OnUpdate()
    {
        foreach (var happened in due)
            if (BuffRules.Of(happened.buffId) is { } rule && Entities.Exists(happened.unitEntity)) Dispatch(happened, rule);
        due.Clear();
        (due, nextFrame) = (nextFrame, due);
    }

    void Dispatch(ABuffEvent happened, BuffRule rule)
    {
        var (eventType, unit, buffId, level) = happened;
        var values = ConfigManager.Instance.BuffLevelDataMap[BuffLevelData.GetId((int)buffId, level)];
        var buff = new ActingBuff(World, unit, buffId, values.Value0, values.Value1);
        switch (eventType)
        {
            case ABuffEvent.EventType.Create:
                foreach (var mark in rule.Tags) mark(Entities, unit, true);
                foreach (var (stat, amount) in rule.Stats) BuffStats.Add(Entities, unit, buffId, stat, amount(buff));
                rule.OnCreate?.Invoke(buff);
                break;
            case ABuffEvent.EventType.Reset:
                foreach (var (stat, amount) in rule.Stats) BuffStats.Change(Entities, unit, buffId, stat, amount(buff));
                rule.OnReset?.Invoke(buff);
                break;
            case ABuffEvent.EventType.SecondUpdate:
                rule.EverySecond?.Invoke(buff);
                break;
            case ABuffEvent.EventType.Destroy:
                // The same buff may have been granted anew since this one ended.
                if (!Entities.HasBuff(unit, buffId))
                    foreach (var mark in rule.Tags) mark(Entities, unit, false);
                foreach (var (stat, _) in rule.Stats) BuffStats.TakeBack(Entities, unit, buffId, stat);
                break;
        }
    }
}
