using Thornveil.Network;

namespace ThornveilCreatureSystem;

/// <summary>This death has left behind what it leaves.</summary>
public record struct DeathSpawnHandledComponent(bool leftItsMount) : IComponent;

/// <summary>A skeleton rises where a wraith falls, and now and then a dark rider's alpaca outlives him.</summary>
[In<CreatureControlGroup>]
public sealed class CreatureWraithDeathSpawnSystem : EntitySystem
{
    const float Scatter = 1.5f, ArcherShare = 0.2f, AlpacaShare = 0.2f;

    [Gate]
    readonly Query dying = new Query().All<UnitDieComponent, Position>()
        .Any<WraithUnitComponent, WraithDarkUnitComponent, DarkAlpacaRiderUnitComponent>().None<DeathSpawnHandledComponent>();

    protected override void OnUpdate()
    {
        if (!NetGameManager.HasAuthority) return;
        ref var random = ref World.GetSystem<RandomSystem>().Stream;
        foreach (var creature in dying.Snapshot())
        {
            var place = Entities.Get<Position>(creature).XY;
            bool isRider = Entities.Has<DarkAlpacaRiderUnitComponent>(creature);
            bool leavesMount = isRider && random.NextFloat() < AlpacaShare;
            Entities.Add(creature, new DeathSpawnHandledComponent(leavesMount));
            if (leavesMount) LeaveAlpaca(place);
            else if (!isRider) RaiseSkeleton(place, ref random);
        }
    }

    static void RaiseSkeleton(Vector2 wraith, ref XorShift32 random)
    {
        var offset = new Vector2(random.NextFloat(-Scatter, Scatter), random.NextFloat(0, Scatter));
        var place = CreatureSummonUtil.Unburied(wraith + offset, wraith);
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
