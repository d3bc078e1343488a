using Engine.Audio;
using Engine.Resources;

namespace ThornveilCreatureSystem;

/// <summary>A slime hurts every player who touches it, whatever it is doing.</summary>
public sealed record SlimeTouch : Attack
{
    /// <summary>One sound after another, while it has somebody in mind.</summary>
    public static void Gurgle(Creature me)
    {
        double now = me.Scene.World.Time.Elapsed;
        if (me.State == CreatureAIStateType.Wander || me.TargetBox is null) return;
        if (!me.Has<Gurgling>())
            me.Add(new Gurgling(LongestLength(ConfigManager.Instance.AudioDataMap[me.Row.AttackAudio]), now));
        ref var gurgling = ref me.Get<Gurgling>();
        if (now < gurgling.next) return;
        me.Sound(me.Row.AttackAudio);
        gurgling.next = now + gurgling.length;
    }

    public override bool ClosesIn => true;

    public override bool Begin(Creature me)
    {
        if (me.Timers.attackTimer > 0 || me.Nearest(me.Scene.Players, IsTouched).IsNone) return false;
        me.StrikeArea(me.Box, TargetType.PlayerTeam);
        me.Timers.attackTimer += me.Row.AttackCD;
        return false;
    }

    static readonly UnitPredicate IsTouched = (me, player) =>
        me.Box.Touches(me.Entities.UnitBox(player)) && !me.Entities.Has<UnitInvincibleComponent>(player);

    static double LongestLength(AudioData audio)
    {
        double longest = 0;
        foreach (string path in audio.AudioUrl.Paths) longest = Math.Max(longest, Assets.Load<SoundFile>(path)?.Seconds ?? 0);
        return longest / (audio.Pitch - audio.PitchVariant);
    }

    record struct Gurgling(double length, double next) : IComponent;
}
