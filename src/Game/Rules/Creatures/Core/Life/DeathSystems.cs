using Engine.Physics;
using ThornveilBuffSystem;
using static Thornveil.CreatureFigure;

namespace ThornveilCreatureSystem;

/// <summary>A creature without health dies, once: it loses its buffs, falls, drops what it has and begins to fade.</summary>
[In<CreatureGroup>, After<CreatureControlGroup>]
public sealed class CreatureInfomationSystem : CreatureSystem
{
    const float FadeSeconds = 2;

    readonly Query living = new Query().All<CreatureUnitComponent, CreatureInfomationComponent>()
        .None<UnLocalUnitComponent, UnitDisappearComponent, UnitDestroyComponent, FortressGuardianComponent>();

    /// <summary>From now on nothing aims at it or strikes it.</summary>
    public static void BeginToFade(EntityManager entities, Entity creature) =>
        entities.Add(creature, new UnitDisappearComponent(FadeSeconds, FadeSeconds));

    protected override void OnUpdate()
    {
        foreach (var creature in living.Snapshot())
        {
            if (Entities.Get<CreatureInfomationComponent>(creature).hp > 0) continue;
            Entities.Add<UnitDieComponent>(creature);
            BeginToFade(Entities, creature);
            Entities.Add(creature, new GravityFactor(1));
            World.GetSystem<BuffClearSystem>().AddBuffClearToUnit(creature);

            if (!Entities.GetOrDefault<DaylightUndeadBurnComponent>(creature).OnlyTheSunDidIt) DropLoot(creature);
            if (Scene.Find(creature) is { } me) me.Species.OnDeath?.Invoke(me);
        }
    }

    void DropLoot(Entity creature)
    {
        var row = ConfigManager.Instance.CreatureDataMap[Entities.UnitIndex(creature)];
        var drops = new TileDrops(Commands, World.GetSystem<RandomSystem>());
        var middle = Entities.UnitBox(creature).Center;

        foreach (var drop in row.DropItems) Throw(drop.ItemId, drops.Random.NextInt(drop.Min, drop.Max + 1));
        foreach (var drop in row.DropRandomItems)
            if (drop.Threshold < drops.Random.NextFloat()) Throw(drop.ItemId, drop.Count);
        if (Entities.GetOrDefault<MountableCreatureComponent>(creature) is { isSaddled: 1, saddleId: not 0 and var saddle })
            Throw(saddle, 1);

        void Throw(int itemId, int count)
        {
            for (int thrown = 0; thrown < count; thrown++) drops.Throw(itemId, 1, middle);
        }
    }
}

/// <summary>Keeps the dead in their pose.</summary>
[In<CreatureGroup>, After<CreatureInfomationSystem>]
public sealed class CreatureDieSystem : EntitySystem
{
    [Gate] readonly Query dead = new Query().All<CreatureSpineComponent, UnitDieComponent>().None<UnLocalUnitComponent>();

    protected override void OnUpdate()
    {
        foreach (var creature in dead)
        {
            ref var figure = ref Entities.Get<CreatureSpineComponent>(creature);
            figure.actAnima = AnimationType.None;
            figure.loopAnima = Bestiary.Find(Entities.UnitIndex(creature))?.DeadLoop ?? UsualPose(creature);
        }
    }

    AnimationType UsualPose(Entity creature)
    {
        if (!Entities.Has<CreatureMoveTypeFlyComponent>(creature)) return AnimationType.Die;
        return Entities.Get<UnitColliderStatusComponent>(creature).Bottom ? AnimationType.Die_Step_2 : AnimationType.Die_Step_1;
    }
}
