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
public record struct BulletSweepComponent(Segment Way) : IComponent
{
    /// <summary>It has flown nowhere yet.</summary>
    public BulletSweepComponent(Vector2 place) : this(new Segment(place, place)) { }

    /// <summary>All that a box that it has brought here has swept over.</summary>
    public readonly Rect Swept(Rect box) => box.Union(box.Move(Way.From - Way.To));

    /// <summary>How far it had come when a box that it has brought here met the target; null when it did not.</summary>
    public readonly float? DistanceTo(Rect target, Rect box) =>
        Way.DistanceTo(new(target.Min - box.Max + Way.To, target.Size + box.Size));

    /// <summary>Where on its line it is nearest to the point. That may be still to come.</summary>
    public readonly float DistanceBeside(Vector2 point, Vector2 heading) => MathF.Max(0, Vector2.Dot(point - Way.From, heading));
}

public record struct ArrowBulletComponent(byte isStuck, float stuckTimer, int stuckTileI, int stuckTileJ) : IComponent;
