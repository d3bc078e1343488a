using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

/// <summary>Where a species wants to go in each state. The usual answers are in <see cref="Goals"/>.</summary>
public sealed record Mind
{
    const float ShortestMood = ConfigManager.CREATURE_AI_CHANGE_TIME_MIN, LongestMood = ConfigManager.CREATURE_AI_CHANGE_TIME_MAX;

    public static readonly Mind OnFoot = new() { NeedsGround = true, WhenWandering = Goals.Stroll };
    public static readonly Mind Aloft = new() { WhenWandering = Goals.Roam, WhenAttacking = Goals.Pounce };

    /// <summary>On foot, to wherever its target will come down, and never away from anybody.</summary>
    public static readonly Mind Pursuer = OnFoot with { WhenAttacking = Goals.ChaseBelow, WhenFleeing = null };

    /// <summary>It decides nothing while it jumps or falls.</summary>
    public bool NeedsGround { get; init; }

    /// <summary>In water and lava it gives up its goal.</summary>
    public bool StopsInLiquid { get; init; } = true;

    /// <summary>First of all, in any state, on the ground or not. True ends its turn.</summary>
    public Func<Creature, bool>? First { get; init; }

    public Action<Creature>? WhenIdle { get; init; }
    public Action<Creature>? WhenWandering { get; init; }
    public Action<Creature>? WhenAttacking { get; init; } = Goals.Chase;
    public Action<Creature>? WhenFleeing { get; init; } = Goals.Flee;

    public void Decide(Creature me, bool tileChanged)
    {
        if (First?.Invoke(me) == true) return;
        bool canDecide = NeedsGround ? me.IsGrounded : !tileChanged;
        if (StopsInLiquid && me.IsInLiquid)
        {
            me.Goal = me.Cell;
            me.WantsPath |= canDecide;
        }

        if (!canDecide)
        {
            me.WantsPath |= tileChanged;
            return;
        }

        ChangeMood(me);
        var next = me.State switch
        {
            Idle => WhenIdle,
            Wander or PassiveAttack => WhenWandering,
            PositiveAttack => WhenAttacking,
            PassiveEscape or PositiveEscape => WhenFleeing,
            _ => null,
        };
        if (tileChanged && next is not null && me.Path.Count > 0) me.WantsPath = true;
        next?.Invoke(me);
    }

    static void ChangeMood(Creature me)
    {
        bool isCalm = me.State is Idle or Wander or PassiveAttack || (me.State == PassiveAvoid && me.Timers.avoidTimer <= 0);
        if (me.Timers.stateKeepTimer > 0 || !isCalm) return;
        me.State = me.State == Idle ? Wander : Idle;
        me.Timers.stateKeepTimer = me.Scene.Random.NextFloat(ShortestMood, LongestMood);

        // With each mood it sets out anew, or it would try for ever to reach a goal that it cannot.
        if (me.State == Wander) me.Path.Clear();
    }
}
