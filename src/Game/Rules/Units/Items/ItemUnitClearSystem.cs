using Engine.Time;

namespace ThornveilUnitSystem;

/// <summary>Once a second, sweeps up the piles that nobody has wanted for a minute.</summary>
[In<ContactGroup>, After<ItemUnitBeCombineSystem>]
public sealed class ItemUnitClearSystem : EntitySystem
{
    public const float CLEAR_TIME = 60;

    [Gate]
    readonly Query piles = new Query().All<ItemUnitComponent, ItemCreateTimeCpt>()
        .None<UnitDestroyComponent, MapEntityPersistentComponent, UnLocalUnitComponent>();
    Interval sweep = new(1);

    protected override void OnUpdate()
    {
        if (!sweep.Tick(Time.Delta)) return;
        foreach (var pile in piles)
            if (Time.Elapsed - Entities.Get<ItemCreateTimeCpt>(pile).time >= CLEAR_TIME) Commands.Add<UnitDestroyComponent>(pile);
    }
}
