namespace ThornveilBuffSystem;

/// <summary>Ends buffs. It comes first, so that a buff which is ended and granted in one frame stays.</summary>
[In<BuffGroup>]
public sealed class BuffDestroySystem : EntitySystem
{
    readonly List<(Entity Unit, uint BuffId)> requests = [];

    public void AddBuffToUnit(Entity unitEntity, uint buffId) => requests.Add((unitEntity, buffId));

    protected override void OnUpdate()
    {
        foreach (var (unit, buffId) in requests)
            if (Entities.TryGetList<BuffComponent_Local>(unit, out var buffs) && IndexOf(buffs, buffId) is >= 0 and int index)
                buffs.RemoveAt(index);
        requests.Clear();
    }

    internal static int IndexOf(EntityList<BuffComponent_Local> buffs, uint buffId)
    {
        int index = buffs.Count - 1;
        while (index >= 0 && buffs[index].id != buffId) index--;
        return index;
    }
}

/// <summary>Puts buffs on the lists of units; one that is there already takes the new level and time.</summary>
[In<BuffGroup>, After<BuffDestroySystem>]
public sealed class BuffCreateSystem : EntitySystem
{
    public const float Permanent = -1;

    readonly List<(Entity Unit, BuffComponent_Local Buff)> requests = [];

    public void AddBuffToUnit(Entity unitEntity, uint buffId, int level, float timer) =>
        requests.Add((unitEntity, new() { id = buffId, level = level, timer = timer }));

    protected override void OnUpdate()
    {
        foreach (var (unit, buff) in requests)
        {
            if (!Entities.Exists(unit)) continue;
            var buffs = Entities.EnsureList<BuffComponent_Local>(unit);
            if (BuffDestroySystem.IndexOf(buffs, buff.id) is >= 0 and int index)
                buffs[index] = buffs[index] with { level = buff.level, timer = buff.timer };
            else buffs.Add(buff);
        }
        requests.Clear();
    }
}
