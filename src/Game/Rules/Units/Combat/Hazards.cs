using Engine.Physics;
using Engine.Time;
using ThornveilTileSystem;

namespace ThornveilUnitSystem;

// The three ways in which the ground itself hurts.

/// <summary>A hard landing hurts by how much too fast it was.</summary>
[In<ContactGroup>]
public sealed class UnitFallEventSystem : EntitySystem
{
    [Gate]
    readonly Query fallen = new Query().All<UnitFallResultComponent, UnitBeAttackBufferData>()
        .None<UnLocalUnitComponent, UnitBeGrabComponent>();

    protected override void OnUpdate()
    {
        foreach (var unit in fallen)
        {
            Commands.Remove<UnitFallResultComponent>(unit);
            float excess = ConfigManager.FALL_THRESHOLD_VALUE - Entities.Get<UnitFallResultComponent>(unit).resultFallValue;
            if (excess <= 0) continue;

            Commands.Append(unit, new UnitBeAttackBufferData
            {
                deathCause = PlayerDeathCause.Drop,
                damage = ConfigManager.FALL_HARM_VALUE * excess,
                direction = Vector2.UnitY,
            });
        }
    }
}

/// <summary>A cactus pricks whoever leans on it, once a second.</summary>
[In<ContactGroup>]
public sealed class UnitEnterTriggerEventSystem : TileSystem
{
    const float Damage = 10, SecondsBetween = 1;

    [Gate] readonly Query pricked = new Query().All<UnitEnterCactusBlock, Position>();

    protected override void Update(TileGrid grid)
    {
        foreach (var unit in pricked.Snapshot())
        {
            var (cactus, time) = Entities.Get<UnitEnterCactusBlock>(unit);
            Entities.Remove<UnitEnterCactusBlock>(unit);
            if (!Entities.Has<UnitBeAttackBufferData>(unit)) continue;
            if (Entities.TryGet(unit, out UnitEnterCactusBlockLastTime last) && time - last.enterTime < SecondsBetween) continue;

            Entities.Add(unit, new UnitEnterCactusBlockLastTime(time));
            var towards = UnitBeAttackBufferData.Direction(Entities.Get<Position>(unit).XY, grid[cactus].Center);
            Commands.Append(
                unit, new UnitBeAttackBufferData { deathCause = PlayerDeathCause.Trap, damage = Damage, direction = towards });
        }
    }
}

/// <summary>Whoever is buried from head to foot at two checks in a row chokes. He is not moved.</summary>
[In<ContactGroup>]
public sealed class UnitInBlockSystem : TileSystem
{
    public const float UPDATE_INTERVAL = 0.3f;

    readonly Query breathers = new Query().All<UnitKindComponent, Position, Collider>()
        .Any<PlayerUnitComponent, CreatureUnitComponent>()
        .None<UnitDisappearComponent, UnitDestroyComponent, InteractivingComponent>();

    Interval check;

    protected override void OnStartRunning() => check = new(UPDATE_INTERVAL);

    protected override void Update(TileGrid grid)
    {
        if (!check.Tick(Time.Delta)) return;
        foreach (var unit in breathers)
        {
            var collider = Entities.Get<Collider>(unit);
            bool isBuried = collider.Layer < UnitLayers.Phantom
                && new TileBody(grid, Entities.Get<Position>(unit).XY, collider.Bounds).IsBuried;
            if (isBuried && Entities.Has<UnitInBlockCpt>(unit)) Choke(unit);
            Entities.Mark<UnitInBlockCpt>(unit, isBuried);
        }
    }

    void Choke(Entity unit) => Commands.Create(new UnitAttackTargetArrayComponent
    {
        targetArray = Targets.Of(unit),
        position = Entities.Get<Position>(unit).XY,
        damage = Entities.Has<PlayerUnitComponent>(unit)
            ? ConfigManager.Instance.PlayerData.OxygenHurtHpValue
            : ConfigManager.Instance.CreatureDataMap[Entities.UnitIndex(unit)].OxygenHurtHpValue,
        damageType = DamageType.Fixed,
        deathCause = PlayerDeathCause.Drown,
        destoryEntityAfterAttack = true,
    });
}
