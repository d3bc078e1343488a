namespace Thornveil;

/// <summary>Anything that is shot. Its id is 300000 plus its kind.</summary>
public sealed record BulletData : ITableRecord<BulletData>
{
    public int Id { get; init; }
    public string PrefabUrl { get; init; } = "";
    public int CreateEffectId { get; init; }
    public int UpdateEffectId { get; init; }
    public int DestroyEffectId { get; init; }

    public float Velocity { get; init; }
    public float Gravity { get; init; }

    /// <summary>Its strength when it meets another bullet.</summary>
    public float Hp { get; init; }

    public float AttackCD { get; init; }

    /// <summary>With a width of 0 it strikes only the unit that it touches.</summary>
    public Vector2 AttackRectSize { get; init; }

    public float Damage { get; init; }
    public float StunTime { get; init; }
    public Vector2 AttackForce { get; init; }

    public int CreateAudio { get; init; }
    public int LoopAudio { get; init; }
    public int DestroyAudio { get; init; }

    /// <summary>Seconds; negative for no limit.</summary>
    public float LifeTime { get; init; }

    public bool CollideDestroy { get; init; }
    public IReadOnlyList<BuffGrant> Buffs { get; init; } = [];

    public static BulletData Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        PrefabUrl = row["prefabUrl"].Text,
        CreateEffectId = row["createEffectId"].Int(),
        UpdateEffectId = row["updateEffectId"].Int(),
        DestroyEffectId = row["destroyEffectId"].Int(),
        Velocity = row["velocity"].Float(),
        Gravity = row["gravity"].Float(),
        Hp = row["hp"].Float(),
        AttackCD = row["attackCD"].Float(),
        AttackRectSize = row["attackRectSize"].Pair(),
        Damage = row["damage"].Float(),
        StunTime = row["stunTime"].Float(),
        AttackForce = row["attackForce"].Pair(),
        CreateAudio = row["createAudio"].IntOr(0),
        LoopAudio = row["loopAudio"].IntOr(0),
        DestroyAudio = row["destroyAudio"].IntOr(0),
        LifeTime = row["lifeTime"].Float(),
        CollideDestroy = row["collideDestroy"].Flag(),
        Buffs = row["buff"].List(BuffGrant.Parse),
    };
}
