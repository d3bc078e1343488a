namespace ThornveilUnitComponent;

public record struct BulletUnitComponent(Entity creatorEntity, uint creatorUnitId) : IComponent;

/// <summary>Seconds until it may hit again, and its age.</summary>
public record struct BulletTimerComponent(float attackTimer, float updateTimer) : IComponent;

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

public record struct ArrowBulletComponent(byte isStuck, float stuckTimer, int stuckTileI, int stuckTileJ) : IComponent;
