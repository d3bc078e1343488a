using Engine.Physics;
using Thornveil.Network;
using static Thornveil.CreatureFigure;

namespace ThornveilCreatureSystem;

/// <summary>
/// One creature as the loops and a species' own parts see it. It holds nothing itself; do not keep it beyond the frame.
/// </summary>
public readonly partial record struct Creature(CreatureScene Scene, Entity Entity, Species Species, CreatureData Row)
{
    public EntityManager Entities => Scene.Entities;

    /// <summary>Seconds since the last pass of the group that is running.</summary>
    public float Delta => Scene.World.Time.Delta;

    public uint UnitId => Get<UnitIDComponent>().id;

    /// <summary>The middle of its feet.</summary>
    public Vector2 Place => Get<Position>().XY;

    public Rect Box => Entities.UnitBox(Entity);
    public ref Vector2 Velocity => ref Get<Velocity>().Linear;
    public float Gravity { set => Get<GravityFactor>() = new(value); }
    public ref CreatureAIStateType State => ref Get<CreatureAIState>().aiState;
    public ref CreatureTimerComponent Timers => ref Get<CreatureTimerComponent>();
    public ref CreatureInfomationComponent Vitals => ref Get<CreatureInfomationComponent>();
    public ref CreatureSpineComponent Figure => ref Get<CreatureSpineComponent>();
    public UnitColliderStatusComponent Contacts => Get<UnitColliderStatusComponent>();
    public float SpeedFactor => Get<UnitMoveSpeedFactorCpt>().value;

    /// <summary>
    /// A fast screen shows frames without a physics step, in which one that has just jumped still touches the floor.
    /// </summary>
    public bool IsGrounded => Contacts.Bottom && Velocity.Y <= 0 && !Has<UnitIgnorePlatform>();

    public bool FacesWall => Figure.faceLeft ? Contacts.Left : Contacts.Right;
    public bool IsInLiquid => Has<UnitInWaterComponent>() || Has<UnitInLavaComponent>();
    public bool TouchesLiquid => Has<UnitOnWaterComponent>() || Has<UnitOnLavaComponent>();
    public bool IsSeen => Has<UnitInAnyPlayerPauseView>();
    public bool IsAsleep => Species.SleepsUnseen && !IsSeen;
    public bool IsOwned => Has<SuitSummonOwner>() || Has<UnitOwnerComponent>();

    /// <summary>By a buff, as against the short stun of a blow.</summary>
    public bool IsHeld => Get<UnitStunCounterCpt>().count > 0;

    public bool IsStunned => Timers.beStunTimer > 0 || (IsHeld && !Species.Hurt.IgnoresHolds);

    /// <summary>It got nowhere, and now goes a few tiles aside.</summary>
    public bool IsOnDetour => Get<RecoveryState>().recoveryTime > 0;

    public EntityList<CreatureMovingPathData> Path => Entities.GetList<CreatureMovingPathData>(Entity);

    /// <summary>The cell that its position lies in.</summary>
    public Spot Cell => new((int)Place.Y, (int)Place.X);

    public Spot Goal
    {
        get => new(Get<CreatureTargetPosComponent>().targetPosI, Get<CreatureTargetPosComponent>().targetPosJ);
        set => Get<CreatureTargetPosComponent>() = new((short)value.I, (short)value.J);
    }

    /// <summary>Asks for a path to the goal, until the search has answered.</summary>
    public bool WantsPath
    {
        get => Get<CreatureShouldSearchPathComponent>().should;
        set => Get<CreatureShouldSearchPathComponent>().should = value;
    }

    public bool Has<T>() where T : struct, IEntityData => Entities.Has<T>(Entity);
    public ref T Get<T>() where T : struct, IComponent => ref Entities.Get<T>(Entity);
    public bool TryGet<T>(out T component) where T : struct, IComponent => Entities.TryGet(Entity, out component);

    /// <summary>At once; overwrites the one that is there.</summary>
    public void Add<T>(in T component = default) where T : struct, IComponent => Entities.Add(Entity, component);

    /// <summary>At once; false when it had none.</summary>
    public bool Remove<T>() where T : struct, IEntityData => Entities.Remove<T>(Entity);

    public void HeadFor(Spot goal)
    {
        Goal = goal;
        WantsPath = true;
    }

    /// <summary>When it next stands anywhere else, it looks for a new path.</summary>
    public void ExpectLanding(float row, float column) => Add(new CreatureMovePointCheckComponent(row, column));

    /// <summary>With or without a hop, the platform underfoot does not hold it; the next one below does.</summary>
    public void DropOff(Vector2 hop = default)
    {
        const float SecondsToSinkPast = 0.28f;
        Velocity = hop;
        Add(new UnitIgnorePlatform(Leaps.SecondsAloft(hop) + SecondsToSinkPast));
    }

    public void Loop(AnimationType clip) => Figure.loopAnima = clip;

    /// <summary>Plays the clip once, over the loop. One that is playing goes on.</summary>
    public void Act(AnimationType clip) => Figure.actAnima = clip;

    /// <summary>Plays the clip from its start, so that its events are sure to come.</summary>
    public void ActAnew(AnimationType clip)
    {
        Get<CreatureClipClock>().act = AnimationType.None;
        Act(clip);
    }

    public void Face(float x) => Figure.faceLeft = x < Place.X;

    public void FaceTheWayItMoves()
    {
        if (Velocity.X != 0) Figure.faceLeft = Velocity.X < 0;
    }

    /// <summary>Speeds up sideways. What is too fast in that direction is cut to the top speed at once.</summary>
    public void Accelerate(bool toTheLeft, float topSpeed, float factor = 1) =>
        Velocity.X = Pushed(Velocity.X, toTheLeft ? -1 : 1, topSpeed, factor);

    /// <summary>One part of a velocity after a frame of acceleration towards the sign.</summary>
    public float Pushed(float speed, int sign, float topSpeed, float factor) =>
        sign * MathF.Min(sign * speed + Row.Acceleration * factor * Delta, topSpeed * factor);

    /// <summary>Heard by the whole room. An id that the audio table lacks, such as 0, plays nothing.</summary>
    public void Sound(int audioId, Vector2? place = null) =>
        Sound3DCreateEvent.PostToRoom(Entities, audioId, place ?? Place, ref Scene.Random);

    /// <summary>Seen by the whole room. Without a place it follows the creature; for guests it stays where it began.</summary>
    public void ShowEffect(int effectId, Vector2? place = null)
    {
        if (effectId < 1) return;
        var effect = place is { } there ? EffectCreateEvent.At(effectId, there) : EffectCreateEvent.Following(effectId, Entity);
        effect.Post(Entities);
        NetGameManager.Instance?.Report(new EffectReport(effectId, place ?? Place));
    }
}

/// <summary>A row and a column, in the world or beyond it.</summary>
public readonly record struct Spot(int I, int J);
