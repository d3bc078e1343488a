namespace ThornveilBuffSystem;

// Ending a buff only sets its timer to 0. The update system then takes it away like one whose time is over, unless it is
// granted again in between.

/// <summary>Ends all local buffs of a unit, the permanent ones too.</summary>
[In<BuffRootSystemGroup>]
public sealed class BuffClearSystem : EntitySystem
{
    readonly List<Entity> requests = [];

    public void AddBuffClearToUnit(Entity unitEntity) => requests.Add(unitEntity);

    protected override void OnUpdate()
    {
        foreach (var unit in requests)
        {
            if (!Entities.TryGetList<BuffComponent_Local>(unit, out var buffs)) continue;
            foreach (ref var buff in buffs) buff.timer = 0;
        }
        requests.Clear();
    }
}

/// <summary>Ends one buff of a unit.</summary>
[In<BuffRootSystemGroup>, After<BuffClearSystem>]
public sealed class BuffDestroySystem : EntitySystem
{
    readonly record struct ABuffDestroy(Entity Unit, uint BuffId, bool Local);

    readonly List<ABuffDestroy> requests = [];

    /// <summary>Asks for the buff to end. If the unit does not have it, nothing happens.</summary>
    public void AddBuffToUnit(Entity unitEntity, uint buffId, bool local = true) => requests.Add(new(unitEntity, buffId, local));

    protected override void OnUpdate()
    {
        foreach (var request in requests)
        {
            if (request.Local) End<BuffComponent_Local>(request);
            else End<BuffComponent_UnLocal>(request);
        }
        requests.Clear();
    }

    void End<TEntry>(ABuffDestroy request) where TEntry : struct, IBuffEntry
    {
        int index = Entities.IndexOfBuff<TEntry>(request.Unit, request.BuffId);
        if (index >= 0) Entities.GetList<TEntry>(request.Unit)[index].timer = 0;
    }
}
