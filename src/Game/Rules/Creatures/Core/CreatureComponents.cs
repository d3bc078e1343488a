using static Thornveil.CreatureFigure;

namespace ThornveilCreatureComponent;

// What every creature carries.

public struct CreatureUnitComponent : IComponent;

public record struct CreatureInfomationComponent(float hp, float hpMax, float def, float atk) : IComponent;

public enum CreatureAIStateType : byte
{
    Idle, Wander, PassiveAttack, PositiveAttack, PassiveEscape, PositiveEscape, PassiveAvoid,
}

public struct CreatureAIState(CreatureAIStateType aiState) : IComponent
{
    public CreatureAIStateType aiState = aiState;
}

/// <summary>Seconds left; all of them run down to 0 by themselves.</summary>
public struct CreatureTimerComponent : IComponent
{
    public float stateKeepTimer, beStunTimer, attackTimer, avoidTimer, wanderAudioTimer;

    /// <summary>While it runs, the creature hunts no other creatures.</summary>
    public float truceTimer;
}

/// <summary>What the creature's figure shows.</summary>
public struct CreatureSpineComponent : IComponent
{
    public AnimationType loopAnima;
    public AnimationType actAnima;
    public bool faceLeft;
    public float opacity;
    public bool injured;
}

/// <summary>How far its one-shot clip has played.</summary>
public struct CreatureClipClock : IComponent
{
    public AnimationType act;
    public float time;

    /// <summary>Seconds until a blow falls whose clip was cut short; 0 when none is owed.</summary>
    public float owedBlow;
}

/// <summary>A unit that the creature minds: above 0 it wants to attack, below 0 to flee.</summary>
[ListCapacity(32)]
public record struct CreatureThreatData(Entity entity, float value) : IListElement;

public record struct CreatureTargetComponent(Entity entity, float threatValue) : IComponent;

/// <summary>The goal cell of the next path search.</summary>
public record struct CreatureTargetPosComponent(short targetPosI, short targetPosJ) : IComponent;

public record struct CreatureShouldSearchPathComponent(bool should) : IComponent;

/// <summary>A point of its path as (row, column), and how to get there.</summary>
[ListCapacity(128)]
public record struct CreatureMovingPathData(Vector2 pos, CreatureMovingPathData.Way way) : IListElement
{
    public enum Way : byte { Move, JumpWidth, JumpHeight, Drop }

    public readonly float Row => pos.X;
    public readonly float Column => pos.Y;

    /// <summary>The x in the middle of its cell.</summary>
    public readonly float Middle => Column + 0.5f;
}

public struct CreatureMoveTypeNormalComponent : IComponent;

public struct CreatureMoveTypeFlyComponent : IComponent;

public struct CreatureMoveTypeSwimComponent : IComponent;

/// <summary>Whether it gets anywhere, and the detour it takes when it does not.</summary>
public struct RecoveryState : IComponent
{
    /// <summary>Where it last counted as moving, or where its detour began.</summary>
    public Vector2 lastPosition;

    public float stillTime;

    /// <summary>Seconds left of the detour; 0 when there is none.</summary>
    public float recoveryTime;

    public ThornveilCreatureSystem.Spot originalTarget, detour;
    public byte attempt;
}
