namespace ThornveilBuffSystem;

/// <summary>Runs the timers: every buff ticks once a second, and goes when its time is over.</summary>
[In<BuffRootSystemGroup>, After<BuffCreateSystem>]
public sealed class BuffUpdateSystem : EntitySystem
{
    internal const float SecondsPerTick = 1;

    [Gate] readonly Query localBearers = new Query().All<BuffComponent_Local>();
    [Gate] readonly Query remoteBearers = new Query().All<BuffComponent_UnLocal>();

    BuffEventSystem events = null!;

    protected override void OnCreate() => events = World.GetSystem<BuffEventSystem>();

    protected override void OnUpdate()
    {
        foreach (var unit in localBearers) Advance<BuffComponent_Local>(unit, ageing: Time.Delta);
        foreach (var unit in remoteBearers) Advance<BuffComponent_UnLocal>(unit, ageing: 0);
    }

    void Advance<TEntry>(Entity unit, float ageing) where TEntry : struct, IBuffEntry
    {
        var buffs = Entities.GetList<TEntry>(unit);
        for (int index = buffs.Count - 1; index >= 0; index--)
        {
            ref var buff = ref buffs[index];
            buff.secondTimer -= Time.Delta;
            if (buff.secondTimer <= 0)
            {
                buff.secondTimer += SecondsPerTick;
                events.PostForNextFrame(new(ABuffEvent.EventType.SecondUpdate, unit, buff.id, buff.level));
            }

            if (buff.timer == BuffGrantSystem.Permanent) continue;
            buff.timer -= ageing;
            if (buff.timer > 0) continue;

            events.PostForNextFrame(new(ABuffEvent.EventType.Destroy, unit, buff.id, buff.level));
            Entities.Destroy(buff.effectEntity);
            buffs.RemoveAt(index);
        }
    }
}

/// <summary>
/// Keeps the entities that carry the buffs' effects with their units, and ends them with their units. A ridden mount counts
/// as gone: it is not where its entity sleeps.
/// </summary>
[In<BuffRootSystemGroup>, After<BuffUpdateSystem>]
public sealed class BuffUpdateEffectFollowEntitySystem : EntitySystem
{
    [Gate] readonly Query carriers = new Query().All<BuffEffectFollowEntityComponent, Position>();

    protected override void OnUpdate()
    {
        foreach (var carrier in carriers)
        {
            var unit = Entities.Get<BuffEffectFollowEntityComponent>(carrier).unitEntity;
            bool isThere = Entities.TryGet(unit, out Position place) && !Entities.Has<Disabled>(unit);
            if (isThere) Entities.Get<Position>(carrier) = place;
            else Commands.Destroy(carrier);
        }
    }
}
