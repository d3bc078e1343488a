using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

/// <summary>How a species turns its list of threats into one target and a state.</summary>
public sealed record ThreatRule
{
    /// <summary>Enough to be noticed, too little to anger a mild species.</summary>
    const float UsualPlayerThreat = 49;

    const float TruceSeconds = 30;

    /// <summary>Attacks even what it has reason to fear.</summary>
    public static readonly ThreatRule Fearless = new() { Fear = PositiveAttack };

    /// <summary>The state towards somebody it is angry at.</summary>
    public CreatureAIStateType Anger { get; init; } = PositiveAttack;

    /// <summary>The state towards somebody it fears.</summary>
    public CreatureAIStateType Fear { get; init; } = PositiveEscape;

    /// <summary>Anger up to this only makes it watchful: it goes on wandering.</summary>
    public float MildUpTo { get; init; }

    /// <summary>Whoever has this buff is no threat to it.</summary>
    public BuffId? BlindTo { get; init; }

    public bool ForgetsTheDead { get; init; }

    /// <summary>Its target, that is; whoever has hit it from afar may still come.</summary>
    public bool ForgetsWhoLeaves { get; init; }

    /// <summary>A summoned one keeps to its target at any distance.</summary>
    public bool OwnedIgnoresRange { get; init; }

    /// <summary>A wild one takes the nearest player for a threat without being provoked.</summary>
    public bool NoticesPlayers { get; init; }

    /// <summary>A wild one forgets everybody, and calms down, far from all players.</summary>
    public bool CalmsUnseen { get; init; }

    /// <summary>After target and state are chosen.</summary>
    public Action<Creature>? Then { get; init; }

    public void Apply(Creature me)
    {
        bool calmsDown = CalmsUnseen && !me.IsSeen && !me.IsOwned;
        if (calmsDown) me.Threats.Clear();

        var target = FadeAndChoose(me);
        if (NoticesPlayers && !calmsDown && !me.IsOwned) NoticePlayer(me, ref target);
        me.Get<CreatureTargetComponent>() = target;

        ref var state = ref me.State;
        if (target.threatValue < 0) state = Fear;
        else if (target.threatValue > MildUpTo) state = Anger;
        else if (target.threatValue > 0) state = PassiveAttack;
        else if (state == Anger || state == Fear || state == PassiveAttack) state = Idle;
        Then?.Invoke(me);
    }

    /// <summary>Unlike <see cref="ForgetsTheDead"/>, it does not forget a dead player.</summary>
    public static void ForgetDeadCreatures(Creature me)
    {
        var threats = me.Threats;
        for (int index = threats.Count - 1; index >= 0; index--)
        {
            if (!me.Entities.TryGet(threats[index].entity, out CreatureInfomationComponent foe) || foe.hp > 0) continue;
            threats.RemoveAt(index);
            me.State = Idle;
        }
    }

    /// <summary>The strongest within range, and of equals the latest.</summary>
    CreatureTargetComponent FadeAndChoose(Creature me)
    {
        var threats = me.Threats;
        CreatureTargetComponent strongest = default;
        for (int index = threats.Count - 1; index >= 0; index--)
        {
            ref var threat = ref threats[index];
            threat.value = Scalar.MoveTowards(threat.value, 0, me.Row.ThreatDecay * me.Delta);
            if (threat.value == 0 && IsVainlyAfter(me, threat.entity)) me.Timers.truceTimer = TruceSeconds;
            if (threat.value == 0 || IsForgotten(me, threat.entity)) threats.RemoveAt(index);
            else if (MathF.Abs(threat.value) > MathF.Abs(strongest.threatValue) && IsInRange(me, threat.entity))
                strongest = new(threat.entity, threat.value);
        }

        return strongest;
    }

    /// <summary>It has not bitten lately: its prey may be behind rock, and it would hover there for ever.</summary>
    static bool IsVainlyAfter(Creature me, Entity unit) =>
        me.State == PositiveAttack && me.Target == unit && me.Timers.attackTimer == 0;

    bool IsForgotten(Creature me, Entity unit) =>
        me.PlaceOf(unit) is null || me.IsBlindTo(unit) || (ForgetsTheDead && me.Entities.Has<UnitDieComponent>(unit))
        || (ForgetsWhoLeaves && me.Target == unit && !IsInRange(me, unit));

    bool IsInRange(Creature me, Entity unit) => me.DistanceTo(unit) <= me.Row.AlarmRange || (OwnedIgnoresRange && me.IsOwned);

    /// <summary>This threat never enters the list: it lasts exactly as long as the player is near.</summary>
    static void NoticePlayer(Creature me, ref CreatureTargetComponent target)
    {
        var player = me.Nearest(me.Scene.Players, static (me, player) =>
            me.IndexOfThreat(player) < 0 && !me.IsBlindTo(player) && !CreatureThreatUtil.IsSpared(me.Entities, player));
        if (me.DistanceTo(player) > me.Row.AlarmRange) return;

        float threat = PlayerThreat(me.Row);
        if (MathF.Abs(threat) > MathF.Abs(target.threatValue)) target = new(player, threat);
    }

    static float PlayerThreat(CreatureData row)
    {
        for (int index = 0; index < row.DefaultThreats.Count; index++)
            if (row.DefaultThreats[index] is { TargetKind: UnitType.PLAYER, Threat: var threat })
                return threat == 0 ? UsualPlayerThreat : threat;
        return UsualPlayerThreat;
    }
}
