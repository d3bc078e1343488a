using Engine.Physics;
using Thornveil.Network;

namespace ThornveilUnitSystem;

/// <summary>Turns the queued create records into units, which are complete at the start of the next frame.</summary>
[In<UnitLifeGroup>]
public sealed class UnitCreateSystem : EntitySystem
{
    /// <summary>The system rests while the unit manager has no queue.</summary>
    [Gate] readonly Query queues = new Query().All<UnitCreateBufferData>();

    protected override void OnUpdate()
    {
        if (!WorldEntryWarmupGate.UnitCreationAllowed) return;

        // Emptied first, so that a record that fails cannot have the others made again in every frame.
        var queue = UnitManager.Instance.PendingRecords;
        var records = queue.ToArray();
        queue.Clear();
        foreach (var record in records)
            if (!UnitManager.HandOverToHost(record)) Create(record);
    }

    /// <summary>A record that names no real item, or a unit without a template, is dropped; its id stays used.</summary>
    void Create(in UnitCreateBufferData record)
    {
        var units = UnitManager.Instance;
        ItemUnitComponent pile = default;
        if (record.unitType == UnitType.ITEM && !ItemBlob.TryRead(record.info, out pile)) return;

        // A negative kind would reach down into the templates of the type before.
        if (record is { unitType: UnitType.CREATURE or UnitType.BULLET, unitKind: < 0 }) return;

        int index = UnitManager.GetUnitPrefabIndex(record.unitType, record.unitKind);
        if (!units.WarmupUnitPrefab(index, prewarmVisual: true)) return;

        var unit = new UnitBuilder(Commands, Commands.Instantiate(units.UnitPrefabMap[index]), record);
        units.Expect(unit.Entity, record);
        AddCommonParts(unit);
        switch (record.unitType)
        {
            case UnitType.PLAYER: PlayerParts.Add(unit); break;
            case UnitType.ITEM: ItemParts.Add(unit, pile, (float)Time.Elapsed); break;
            case UnitType.CREATURE: CreatureParts.Add(unit); break;
            case UnitType.BULLET: BulletParts.Add(unit, ref World.GetSystem<RandomSystem>().Stream); break;
        }
        if (!record.local) AddRemoteParts(unit);
        NetGameManager.Instance?.TryRelayHostCreatureBulletCreate(record);

        // The ghouls of graves, creatures out of a save and those that a guest orders have not been announced yet.
        if (record is { unitType: UnitType.CREATURE, local: true })
            NetGameManager.Instance?.BroadcastHostAuthoritativeEntitySpawnIfNeeded(record);
    }

    static void AddCommonParts(UnitBuilder unit) => unit
        .With(new UnitIDComponent(unit.Record.unitId))
        .With(new UnitTypeComponent(unit.Record.unitType))
        .With(new UnitKindComponent(unit.Record.unitKind))
        .With<UnitColliderStatusComponent>()
        .With(new UnitMoveSpeedFactorCpt(1))
        .With(new UnitAttackFactorCpt(1))
        .With(new UnitDefendFactorCpt(1))
        .With(new UnitElementFactorCpt(1, 1, 1, 1))
        .With<UnitStunCounterCpt>()
        .With(new UnitLastPosCpt(unit.Record.unitPos))
        .WithList<UnitTriggerEventBufferData>();

    /// <summary>Its own peer moves it; here it does not even fall.</summary>
    static void AddRemoteParts(UnitBuilder unit)
    {
        var record = unit.Record;
        unit.With<UnLocalUnitComponent>().With(new GravityFactor(0));
        if (record.unitType == UnitType.ITEM) return;

        bool flies = record is { unitType: UnitType.BULLET, velocity: > 0 };
        unit.With(new RemoteNetTransformSync(
            record.unitPos, flies ? Velocity.Along(record.angle, record.velocity).Linear : default));
    }
}
