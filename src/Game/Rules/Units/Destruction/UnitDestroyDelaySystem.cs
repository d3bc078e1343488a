using Engine.Time;

namespace ThornveilUnitSystem;

/// <summary>Counts down, in tenths of a second, the units that are to end later.</summary>
[In<UnitLifeGroup>, After<UnitCreateSystem>]
public sealed class UnitDestroyDelaySystem : EntitySystem
{
    public const float TIME_INTERVAL = 0.1f;

    [Gate] readonly Query doomed = new Query().All<UnitDestroyDelayComponent>();
    Interval step = new(TIME_INTERVAL);

    protected override void OnUpdate()
    {
        if (!step.Tick(Time.Delta)) return;
        foreach (var unit in doomed)
        {
            ref var delay = ref Entities.Get<UnitDestroyDelayComponent>(unit);
            delay.timer -= TIME_INTERVAL;
            if (delay.timer <= 0) Commands.Add<UnitDestroyComponent>(unit);
        }
    }
}
