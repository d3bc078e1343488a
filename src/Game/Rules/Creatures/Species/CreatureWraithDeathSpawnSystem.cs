using Thornveil.Network;

namespace ThornveilCreatureSystem;

/// <summary>It is settled whether a skeleton rises from this dying wraith.</summary>
public struct WraithDeathSpawnHandledComponent : IComponent;

/// <summary>It is settled whether this dying rider's alpaca outlives him.</summary>
public record struct DarkAlpacaDeathSpawnHandledComponent(bool leftItsMount) : IComponent;

/// <summary>A skeleton rises where a wraith falls, and now and then a dark rider's alpaca outlives him.</summary>
[In<CreatureControlGroup>]
public sealed class CreatureWraithDeathSpawnSystem : EntitySystem
{
    const float Scatter = 1.5f, ArcherShare = 0.2f, AlpacaShare = 0.2f;

    [Gate]
    readonly Query wraiths = new Query().All<UnitDieComponent, Position>().Any<WraithUnitComponent, WraithDarkUnitComponent>()
        .None<WraithDeathSpawnHandledComponent>();

    [Gate]
    readonly Query riders = new Query().All<UnitDieComponent, Position, DarkAlpacaRiderUnitComponent>()
        .None<DarkAlpacaDeathSpawnHandledComponent>();

    protected override void OnUpdate()
    {
        if (!NetGameManager.HasAuthority) return;
        ref var random = ref World.GetSystem<RandomSystem>().Stream;
        foreach (var wraith in wraiths.Snapshot())
        {
            Entities.Add<WraithDeathSpawnHandledComponent>(wraith);

            // A risen skeleton never burns: after each dawn more of them would stand around a house on the mountain.
            if (Entities.GetOrDefault<DaylightUndeadBurnComponent>(wraith).OnlyTheSunDidIt) continue;
            RaiseSkeleton(Entities.Get<Position>(wraith).XY, ref random);
        }

        foreach (var rider in riders.Snapshot())
        {
            bool leavesMount = random.NextFloat() < AlpacaShare;
            Entities.Add(rider, new DarkAlpacaDeathSpawnHandledComponent(leavesMount));
            if (leavesMount) LeaveAlpaca(Entities.Get<Position>(rider).XY);
        }
    }

    static void RaiseSkeleton(Vector2 wraith, ref XorShift32 random)
    {
        var offset = new Vector2(random.NextFloat(-Scatter, Scatter), random.NextFloat(0, Scatter));
        var place = CreatureSummonUtil.Reachable(wraith + offset, wraith);
        int id = random.NextFloat() < ArcherShare ? CreatureIDConst.SKELETON_ARCHER : CreatureIDConst.SKELETON;
        CreatureSummonUtil.Spawn(id, place, riseFromGround: true);
    }

    static void LeaveAlpaca(Vector2 place)
    {
        var units = UnitManager.Instance;
        float hp = ConfigManager.Instance.CreatureDataMap[CreatureIDConst.ALPACA].Hp;
        var info = CreatureBlob.Write(hp, saddleId: ItemIDConst.ITEM_ID_DARK_ALPACA_SADDLE);
        uint alpaca = units.CreateLocalCreature(place, info, (short)UnitManager.GetUnitKind(CreatureIDConst.ALPACA));
        units.MarkMapEntityPersistent(alpaca);
    }
}
