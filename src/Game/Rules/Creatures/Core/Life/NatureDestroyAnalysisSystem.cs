using ThornveilBuffSystem;
using ThornveilWorldSystem;

namespace ThornveilCreatureSystem;

/// <summary>Since when, by the world's clock, a wild creature has been out of sight and unhurt.</summary>
public record struct NatureDestroyComponent(float recordWorldTime) : IComponent;

/// <summary>A wild creature that nobody has seen for a minute fades away, unless it is hurt or somebody keeps it.</summary>
[In<NatureCreateGroup>]
public sealed class NatureDestroyAnalysisSystem : EntitySystem
{
    const float SecondsUnseen = ConfigManager.NATURECREATURE_DESTROY_OFFEST_WORLDTIME, FadeSeconds = 0.5f;

    /// <summary>Wider than the strips in which creatures appear, so that a newcomer counts as seen.</summary>
    const float BeyondTheView = 6;

    const float Scratch = 0.001f;

    [Gate]
    readonly Query wild = new Query().All<NatureCreatureComponent, CreatureInfomationComponent, Position>()
        .None<UnitDisappearComponent, UnLocalUnitComponent, CreatureMarkedForeverComponent, MapEntityPersistentComponent>();

    Viewers viewers = null!;

    protected override void OnCreate() => viewers = new(Entities);

    protected override void OnUpdate()
    {
        if (!viewers.Look()) return;
        float now = World.GetSystem<WorldTimeSystem>().WorldTime;
        foreach (var creature in wild)
        {
            var vitals = Entities.Get<CreatureInfomationComponent>(creature);
            if (viewers.Covers(Entities.Get<Position>(creature).XY, BeyondTheView) || vitals.hp < vitals.hpMax - Scratch)
                Entities.Remove<NatureDestroyComponent>(creature);
            else if (!Entities.TryGet(creature, out NatureDestroyComponent unseen))
                Entities.Add(creature, new NatureDestroyComponent(now));
            else if (now - unseen.recordWorldTime >= SecondsUnseen)
            {
                Commands.Add(creature, new UnitDisappearComponent(FadeSeconds, FadeSeconds));
                World.GetSystem<BuffClearSystem>().AddBuffClearToUnit(creature);
            }
        }
    }
}
