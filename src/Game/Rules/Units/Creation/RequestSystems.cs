namespace ThornveilUnitSystem;

/// <summary>Turns delayed requests into requests when their time has come.</summary>
[In<UnitLifeGroup>, Before<UnitCreateDelayCompleteSystem>]
public sealed class UnitCreateDelaySystem : EntitySystem
{
    [Gate] readonly Query delayed = new Query().All<UnitCreateDelayComponent>();

    protected override void OnUpdate()
    {
        foreach (var entity in delayed)
        {
            ref var delay = ref Entities.Get<UnitCreateDelayComponent>(entity);
            delay.delayTimer -= Time.Delta;
            if (delay.delayTimer > 0) continue;
            Commands.Create(delay.request);
            Commands.Destroy(entity);
        }
    }
}

/// <summary>Gives each request a unit id and queues it as a create record for the next frame.</summary>
[In<UnitLifeGroup>, Before<UnitCreateSystem>]
public sealed class UnitCreateDelayCompleteSystem : EntitySystem
{
    [Gate] readonly Query requests = new Query().All<UnitCreateComponent>();

    protected override void OnUpdate()
    {
        var units = UnitManager.Instance;
        foreach (var entity in requests)
        {
            var request = Entities.Get<UnitCreateComponent>(entity);
            if (!UnitManager.HandOverToHost(request.ToRecord(0)))
                Commands.Append(units.UnitEventBufferEntity, request.ToRecord(units.NextUnitId()));
            Commands.Destroy(entity);
        }
    }
}
