using static Thornveil.CreatureFigure;

namespace ThornveilCreatureSystem;

/// <summary>
/// How one or more kinds of creature behave: a row of parameters over the loops that all share. Its numbers (speed, health,
/// damage) are in the creature table. The rows are in <see cref="Bestiary"/>.
/// </summary>
public sealed record Species
{
    /// <summary>From <see cref="CreatureIDConst"/>. A row without any is only there for others to start from.</summary>
    public int[] Ids { get; init; } = [];

    public ThreatRule Threat { get; init; } = new();
    public Mind Mind { get; init; } = Mind.OnFoot;
    public HurtRule Hurt { get; init; } = new();
    public Attack? Attack { get; init; }
    public required Gait Gait { get; init; }

    /// <summary>What takes over in water and lava; none for those who live there.</summary>
    public LiquidRule? Liquid { get; init; } = new();

    /// <summary>In every frame that it spends on dry land and far from all players; see <see cref="Unseen"/>.</summary>
    public Action<Creature>? WhenUnseen { get; init; }

    /// <summary>Far from all players it neither thinks nor moves, and nothing hurts it.</summary>
    public bool SleepsUnseen { get; init; }

    /// <summary>In every frame on dry land, before it takes its hits.</summary>
    public Action<Creature>? EachFrame { get; init; }

    /// <summary>After its hits, in liquid too. True while it sits in its shell, where it neither strikes nor moves.</summary>
    public Func<Creature, bool>? Hides { get; init; }

    /// <summary>Once, where the creature is simulated.</summary>
    public Action<Creature>? OnDeath { get; init; }

    /// <summary>Without one, a flyer tumbles and then lies, and all others play their death.</summary>
    public AnimationType? DeadLoop { get; init; }

    public DeathBurst Burst { get; init; }

    /// <summary>A wild one burns in the sun, and appears in the deep at any hour.</summary>
    public bool ShunsDaylight { get; init; }
}

/// <summary>The effect of a death. Slime and bones take the body's place; feathers fly while it falls.</summary>
public enum DeathBurst { None, Slime, IceSlime, FireSlime, Bones, HawkFeathers, FalconFeathers }
