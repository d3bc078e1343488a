using ThornveilBuffSystem;
using ThornveilWorldSystem;

namespace ThornveilCreatureSystem;

/// <summary>In world time: since when a wild creature has been out of sight and unhurt, and since when out of sight.</summary>
public record struct NatureDestroyComponent(float recordWorldTime, float unseenSince) : IComponent;

/// <summary>
/// A wild creature that nobody has seen for a minute fades away, unless somebody keeps it. A hurt one stays for a day: whoever
/// comes back finds it, and it does not keep others of its kind away for good.
/// </summary>
[In<NatureCreateGroup>]
public sealed class NatureDestroyAnalysisSystem : EntitySystem
{
    const float SecondsUnseen = ConfigManager.NATURECREATURE_DESTROY_OFFEST_WORLDTIME, FadeSeconds = 0.5f;
    const float SecondsUnseenWhenHurt = WorldTimeSystem.SecondsADay;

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
            bool isSeen = viewers.Covers(Entities.Get<Position>(creature).XY, BeyondTheView);
            if (isSeen) Entities.Remove<NatureDestroyComponent>(creature);
            else if (!Entities.Has<NatureDestroyComponent>(creature))
                Entities.Add(creature, new NatureDestroyComponent(now, now));
            else if (HasHadItsTime(creature, now))
            {
                Commands.Add(creature, new UnitDisappearComponent(FadeSeconds, FadeSeconds));
                World.GetSystem<BuffClearSystem>().AddBuffClearToUnit(creature);
            }
        }
    }

    bool HasHadItsTime(Entity creature, float now)
    {
        ref var unseen = ref Entities.Get<NatureDestroyComponent>(creature);
        var vitals = Entities.Get<CreatureInfomationComponent>(creature);
        if (vitals.hp < vitals.hpMax - Scratch) unseen.recordWorldTime = now;
        return now - unseen.recordWorldTime >= SecondsUnseen || now - unseen.unseenSince >= SecondsUnseenWhenHurt;
    }
}
