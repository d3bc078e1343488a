using System.Runtime.CompilerServices;

namespace ThornveilUnitComponent;

public enum DamageType : byte { Physical, Magic, Fixed }

public enum PlayerDeathCause : byte { Normal, Burn, Drop, Poison, Trap, Drown }

public enum TargetType : byte { All, HaveThreat, PlayerTeam, PlayerTeamAndHaveThreat, WithOutPlayer }

/// <summary>Asks for a blow on everybody in a rectangle of the world. It is checked once, then taken away.</summary>
public struct UnitAttackRectComponent : IComponent
{
    public uint attackerUnitId;
    public Entity attackerEntity;
    public DamageType damageType;
    public PlayerDeathCause deathCause;
    public TargetType targetType;
    public float damage;
    public Vector2 force;
    public float stunTime;
    public Rect attackRect;

    /// <summary>The point the blow comes from.</summary>
    public Vector2 attackRectPivot;

    public bool destoryEntityAfterAttack;

    /// <summary>If it hits anybody, the attacker's weapon loses a point.</summary>
    public bool useWeapon;

    /// <summary>What each victim gets, still without a direction.</summary>
    public readonly UnitBeAttackBufferData Hit =>
        new(attackerUnitId, attackerEntity, damageType, deathCause, damage, force, stunTime);

    /// <summary>The same blow on one unit, wherever it is.</summary>
    public readonly UnitAttackTargetArrayComponent OnlyOn(Entity victim) => new()
    {
        attackerUnitId = attackerUnitId,
        attackerEntity = attackerEntity,
        position = attackRectPivot,
        damageType = damageType,
        deathCause = deathCause,
        damage = damage,
        force = force,
        stunTime = stunTime,
        targetArray = Targets.Of(victim),
        destoryEntityAfterAttack = destoryEntityAfterAttack,
        useWeapon = useWeapon,
    };
}

/// <summary>Asks for a blow on the listed units, wherever they are.</summary>
public struct UnitAttackTargetArrayComponent : IComponent
{
    public uint attackerUnitId;
    public Entity attackerEntity;

    /// <summary>The point the blow comes from.</summary>
    public Vector2 position;

    public DamageType damageType;
    public PlayerDeathCause deathCause;
    public float damage;
    public Vector2 force;
    public float stunTime;
    public Targets targetArray;
    public bool destoryEntityAfterAttack;
    public bool useWeapon;

    /// <summary>What each victim gets, still without a direction.</summary>
    public readonly UnitBeAttackBufferData Hit =>
        new(attackerUnitId, attackerEntity, damageType, deathCause, damage, force, stunTime);
}

/// <summary>Up to four units, held in place so that a blow allocates nothing. The rest are none.</summary>
[InlineArray(4)]
public struct Targets
{
    Entity first;

    public static Targets Of(params ReadOnlySpan<Entity> units)
    {
        Targets targets = default;
        units.CopyTo(targets);
        return targets;
    }
}

/// <summary>A hit that a unit has taken. Its own controller applies the hits and empties the list.</summary>
[ListCapacity(64)]
public record struct UnitBeAttackBufferData(
    uint attackerUnitId,
    Entity attackerEntity,
    DamageType damageType,
    PlayerDeathCause deathCause,
    float damage,
    Vector2 force,
    float stunTime) : IListElement
{
    /// <summary>From the victim towards the blow. |x| + |y| is at most 1, unless it also lifts him.</summary>
    public Vector2 direction;

    public static Vector2 Direction(Vector2 victim, Vector2 source)
    {
        var way = source - victim;
        float length = MathF.Abs(way.X) + MathF.Abs(way.Y);
        return length == 0 ? way : way / length;
    }
}

/// <summary>Whom a player hit and who hit him in this frame, and the last of either: what his summons fight.</summary>
public record struct OwnerCombatIntent(Entity activeAttackTarget, Entity attackingMeTarget, Entity lastCombatTarget) : IComponent;

public record struct UnitOwnerComponent(Entity ownerEntity, uint ownerUnitId) : IComponent;

/// <summary>The owner of a summon, and the buff that called it, if one did.</summary>
public record struct SuitSummonOwner(Entity owner, uint ownerUnitId, uint buffId) : IComponent;

public record struct UnitFactionComponent(byte factionId) : IComponent;
