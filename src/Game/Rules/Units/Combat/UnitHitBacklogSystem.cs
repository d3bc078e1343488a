namespace ThornveilUnitSystem;

/// <summary>
/// Hits wait for their victim's controller. Where none is at work, as for the dead, only the latest are kept.
/// </summary>
[In<PlayerActionGroup>, Before<UnitAttackCheckSystem>]
public sealed class UnitHitBacklogSystem : EntitySystem
{
    /// <summary>Far more than one frame brings.</summary>
    public const int MaxWaiting = 64;

    [Gate] readonly Query victims = new Query().All<UnitBeAttackBufferData>();

    protected override void OnUpdate()
    {
        foreach (var victim in victims)
        {
            var hits = Entities.GetList<UnitBeAttackBufferData>(victim);
            while (hits.Count > MaxWaiting) hits.RemoveAt(0);
        }
    }
}
