namespace ThornveilBuffSystem;

/// <summary>Grants buffs. One that the unit already has takes the new level and time, and keeps its beat.</summary>
[In<BuffRootSystemGroup>, After<BuffDestroySystem>]
public sealed class BuffCreateSystem : BuffGrantSystem;

/// <summary>The same after the timers have run: the buff's own starts a frame later.</summary>
[In<BuffRootSystemGroup>, After<BuffUpdateSystem>]
public sealed class BuffDelayCreateSystem : BuffGrantSystem;

public abstract class BuffGrantSystem : EntitySystem
{
    public const float Permanent = -1;

    readonly record struct ABuffCreate(Entity Unit, uint BuffId, int Level, float Timer, bool Local);

    readonly List<ABuffCreate> requests = [];

    /// <summary>A request for a unit that is gone by then, or for a buff that the table lacks, is dropped.</summary>
    public void AddBuffToUnit(Entity unitEntity, uint buffId, int level, float timer, bool local = true) =>
        requests.Add(new(unitEntity, buffId, level, timer, local));

    protected sealed override void OnUpdate()
    {
        foreach (var request in requests)
        {
            if (!Entities.Exists(request.Unit) || !ConfigManager.Instance.BuffDataMap.ContainsKey((int)request.BuffId)) continue;
            AchievementEventBridge.ReportBuffApplied(Entities, request.Unit, request.BuffId);
            var happened = request.Local ? Grant<BuffComponent_Local>(request) : Grant<BuffComponent_UnLocal>(request);
            World.GetSystem<BuffEventSystem>().Post(new(happened, request.Unit, request.BuffId, request.Level));
        }
        requests.Clear();
    }

    ABuffEvent.EventType Grant<TEntry>(ABuffCreate request) where TEntry : struct, IBuffEntry
    {
        var buffs = Entities.EnsureList<TEntry>(request.Unit);
        int index = Entities.IndexOfBuff<TEntry>(request.Unit, request.BuffId);
        if (index >= 0)
        {
            buffs[index].level = request.Level;
            buffs[index].timer = request.Local ? request.Timer : Permanent;
            return ABuffEvent.EventType.Reset;
        }

        buffs.Add(new()
        {
            id = request.BuffId,
            level = request.Level,
            timer = request.Timer,
            secondTimer = request.Local ? 0 : BuffUpdateSystem.SecondsPerTick,
            effectEntity = CreateBuffEffect(request.Unit, ConfigManager.Instance.BuffDataMap[(int)request.BuffId].Effect),
        });
        return ABuffEvent.EventType.Create;
    }

    /// <summary>Returns the entity whose end stops the effect; none for an effect that ends by itself.</summary>
    Entity CreateBuffEffect(Entity unit, int effectId)
    {
        if (effectId < 1 || !Entities.TryGet(unit, out Position place)) return Entity.None;

        // The glow of a potion must outlast its buff, which is over in a frame.
        var carrier = Entity.None;
        if (ConfigManager.Instance.GetEffectDataByEffectId(effectId).StopTime < 0)
        {
            carrier = Entities.Create(new BuffEffectFollowEntityComponent(unit));
            Entities.Add(carrier, place);
        }
        EffectCreateEvent.Following(effectId, carrier.IsNone ? unit : carrier).Post(Entities);
        return carrier;
    }
}
