namespace ThornveilPlayerSystem;

/// <summary>The air of a unit that is under water. It goes when the unit surfaces, so every dive starts full.</summary>
public record struct OxygenCpt(float maxValue, float consume, float hurtHpInterval, float hurtHpValue) : IComponent
{
    public float value = maxValue;
    public float hurtHpTimer;
}

[In<BuffGroup>]
public sealed class OxygenRootSystemGroup : SystemGroup;

[In<OxygenRootSystemGroup>]
public sealed class OxygenWaterChangeSystem : EntitySystem
{
    [Gate] readonly Query diving = new Query().All<UnitUnderWaterComponent>().Any<PlayerUnitComponent, CreatureUnitComponent>();
    [Gate] readonly Query surfaced = new Query().All<OxygenCpt>().None<UnitUnderWaterComponent>();

    protected override void OnUpdate()
    {
        foreach (var unit in diving)
        {
            if (!Entities.Has<OxygenCpt>(unit))
            {
                if (FullLungs(unit) is not { } lungs) continue;
                Entities.Add(unit, lungs);
            }
            ref var oxygen = ref Entities.Get<OxygenCpt>(unit);
            oxygen.value = MathF.Max(0, oxygen.value - oxygen.consume * Time.Delta);
        }
        foreach (var unit in surfaced.Snapshot()) Entities.Remove<OxygenCpt>(unit);
    }

    /// <summary>Null for a creature that needs no air.</summary>
    OxygenCpt? FullLungs(Entity unit)
    {
        if (Entities.Has<PlayerUnitComponent>(unit))
        {
            var player = ConfigManager.Instance.PlayerData;
            return new(player.OxygenMaxValue, player.OxygenConsumeValue, player.OxygenHurtHpInterval, player.OxygenHurtHpValue);
        }

        var species = ConfigManager.Instance.CreatureDataMap[Entities.UnitIndex(unit)];
        return species.OxygenConsumeValue > 0
            ? new(species.OxygenMaxValue, species.OxygenConsumeValue, species.OxygenHurtHpInterval, species.OxygenHurtHpValue)
            : null;
    }
}

/// <summary>Drowning begins a little before the air is gone: when less is left than one hit takes of the health.</summary>
[In<OxygenRootSystemGroup>, After<OxygenWaterChangeSystem>]
public sealed class OxygenHurtSystem : EntitySystem
{
    [Gate] readonly Query diving = new Query().All<OxygenCpt>();

    protected override void OnUpdate()
    {
        foreach (var unit in diving)
        {
            ref var oxygen = ref Entities.Get<OxygenCpt>(unit);
            if (oxygen.value >= oxygen.hurtHpValue) continue;
            oxygen.hurtHpTimer += Time.Delta;
            if (oxygen.hurtHpTimer <= oxygen.hurtHpInterval) continue;
            oxygen.hurtHpTimer -= oxygen.hurtHpInterval;
            Entities.Harm(unit, oxygen.hurtHpValue, DamageType.Magic, PlayerDeathCause.Drown);
        }
    }
}
