using Engine.Animation;
using static Thornveil.CreatureFigure;

namespace ThornveilCreatureSystem;

/// <summary>
/// Plays every creature's one-shot clip, seen or not: tags the creature as the clip passes an event, and ends the clip.
/// It runs after the controllers, so that a view sees each clip end before the same one begins again.
/// </summary>
[In<CreatureGroup>, After<CreatureControlGroup>]
public sealed class CreatureClipClockSystem : EntitySystem
{
    const string TemplatePrefix = "PF_Creature_";
    const string Blow = "Attack", PushOff = "Jump", Skill = "Skill", Reload = "Reload";

    [Gate]
    readonly Query creatures = new Query().All<CreatureClipClock, CreatureSpineComponent>()
        .None<UnLocalUnitComponent, UnitDieComponent, BuffPetrificationCpt>();

    readonly Dictionary<int, Rig?> rigs = [];

    /// <summary>Null for a creature without a figure.</summary>
    public Rig? RigOf(Entity creature)
    {
        int id = Entities.UnitIndex(creature);
        if (rigs.TryGetValue(id, out var rig)) return rig;
        return rigs[id] = Rigs.Content.Find(ConfigManager.Instance.CreatureDataMap[id].PrefabUrl.Replace(TemplatePrefix, ""));
    }

    protected override void OnCreate() => UnitManager.Registered += FindRigs;
    protected override void OnDestroy() => UnitManager.Registered -= FindRigs;

    protected override void OnUpdate()
    {
        foreach (var creature in creatures)
        {
            ref var clock = ref Entities.Get<CreatureClipClock>(creature);
            ref var act = ref Entities.Get<CreatureSpineComponent>(creature).actAnima;
            if (act != clock.act) Change(creature, ref clock, act);
            if (clock.owedBlow > 0)
            {
                clock.owedBlow -= Time.Delta;
                if (clock.owedBlow <= 0) Entities.Add<SpineAnimaOnAttack>(creature);
            }
            if (act == AnimationType.None || Advance(creature, ref clock)) continue;
            act = AnimationType.None;
            clock.act = AnimationType.None;
        }
    }

    /// <summary>
    /// A blow that was on its way still falls: a creature that waits for it would otherwise never strike again.
    /// </summary>
    void Change(Entity creature, ref CreatureClipClock clock, AnimationType act)
    {
        if (clock.act != AnimationType.None && ClipOf(creature, clock.act) is { } interrupted)
            foreach (var clipEvent in interrupted.Events)
                if (clipEvent.Name == Blow && clipEvent.Time > clock.time) clock.owedBlow = clipEvent.Time - clock.time;
        clock.act = act;
        clock.time = 0;
    }

    /// <summary>False when the clip is over.</summary>
    bool Advance(Entity creature, ref CreatureClipClock clock)
    {
        if (ClipOf(creature, clock.act) is not { } clip)
        {
            // A figure without the clip must not keep its creature from striking or hopping.
            if (clock.act is AnimationType.Attack) Entities.Add<SpineAnimaOnAttack>(creature);
            if (clock.act is AnimationType.Jump) Entities.Add<SpineAnimaOnJump>(creature);
            return false;
        }

        float before = clock.time;
        clock.time += Time.Delta;
        foreach (var clipEvent in clip.Events)
            if ((clipEvent.Time > before || before == 0) && clipEvent.Time <= clock.time) Mark(creature, clipEvent);
        return clock.time < clip.Length;
    }

    void Mark(Entity creature, ClipEvent clipEvent)
    {
        switch (clipEvent.Name)
        {
            case Blow: Entities.Add<SpineAnimaOnAttack>(creature); break;
            case PushOff: Entities.Add<SpineAnimaOnJump>(creature); break;
            case Skill: Entities.Add(creature, new SpineAnimaOnSkill(clipEvent.Number)); break;
            case Reload: Entities.Add<SpineAnimaOnReload>(creature); break;
        }
    }

    Clip? ClipOf(Entity creature, AnimationType act) => RigOf(creature)?.Clips.GetValueOrDefault(NameOf.Member(act));

    /// <summary>At a birth, so that no first blow has to.</summary>
    void FindRigs()
    {
        foreach (var creature in creatures) RigOf(creature);
    }
}
