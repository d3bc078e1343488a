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

public record struct ArrowBulletComponent(byte isStuck, float stuckTimer, int stuckTileI, int stuckTileJ) : IComponent;
