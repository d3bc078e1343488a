namespace ThornveilUnitComponent;

public record struct BulletUnitComponent(Entity creatorEntity, uint creatorUnitId) : IComponent;

public struct BulletTimerComponent : IComponent
{
    /// <summary>Seconds until it may hit again.</summary>
    public float attackTimer;

    /// <summary>Its age.</summary>
    public float updateTimer;
}

public struct BulletInfomationComponent : IComponent
{
    /// <summary>Its strength when it meets another bullet.</summary>
    public float hp;

    public float damage;
    public DamageType damageType;
    public TargetType targetType;
    public Vector2 force;
    public float stunTime;

    /// <summary>The size of the area it hits; without a width it hits only whom it touches.</summary>
    public Vector2 attackRect;

    public float attackCD;
    public bool collideDestroy;
}

/// <summary>
/// The way that a bullet has flown since it was last asked whom it meets. That is once a frame, and first in the frame after its
/// birth: by then it has passed whoever stands close.
/// </summary>
public record struct BulletWayComponent(Vector2 From, Vector2 To) : IComponent
{
    public readonly float Length => Vector2.Distance(From, To);
    readonly Vector2 Direction => From == To ? default : Vector2.Normalize(To - From);

    public readonly Vector2 At(float distance) => From + Direction * distance;

    /// <summary>All that a box that it has brought here has swept over.</summary>
    public readonly Rect Swept(Rect box) => box.Union(box.Move(From - To));

    /// <summary>How far it had come when a box that it has brought here met the target; null when it did not.</summary>
    public readonly float? DistanceTo(Rect target, Rect box) =>
        new Rect(target.Min - box.Max + To, target.Size + box.Size).DistanceAlong(From, Direction, Length);

    /// <summary>Where on its line it is nearest to the point. That may be still to come.</summary>
    public readonly float DistanceBeside(Vector2 point) => MathF.Max(0, Vector2.Dot(point - From, Direction));
}

public record struct ArrowBulletComponent(byte isStuck, float stuckTimer, int stuckTileI, int stuckTileJ) : IComponent;
