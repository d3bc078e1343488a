namespace Thornveil;

/// <summary>The player with nothing on.</summary>
public sealed record PlayerData : ITableRecord<PlayerData>
{
    const float DefaultHeatResisting = 15, DefaultColdResistant = -15;

    public int Id { get; init; }
    public string PrefabUrl { get; init; } = "";
    public bool HaveGameObject { get; init; }

    public float Acceleration { get; init; }
    public float JumpVelocity { get; init; }
    public float WalkMaxVelocity { get; init; }
    public float RunMaxVelocity { get; init; }
    public float Gravity { get; init; }

    public float Hp { get; init; }
    public float Mp { get; init; }
    public float Hpregen { get; init; }
    public float Mpregen { get; init; }
    public Vector2 UnitSize { get; init; }

    public float AttackCD { get; init; }
    public Vector2 AttackRectSize { get; init; }
    public float Damage { get; init; }
    public float StunTime { get; init; }
    public Vector2 AttackForce { get; init; }

    public float HeatResisting { get; init; }
    public float ColdResistant { get; init; }
    public float OxygenConsumeValue { get; init; }
    public float OxygenMaxValue { get; init; }
    public float OxygenHurtHpInterval { get; init; }
    public float OxygenHurtHpValue { get; init; }

    public float UnitSizeHalfY => UnitSize.Y / 2;

    public static PlayerData Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        PrefabUrl = row["prefabUrl"].Text,
        HaveGameObject = row["haveGameObject"].Flag(),
        Acceleration = row["acceleration"].Float(),
        JumpVelocity = row["jumpVelocity"].Float(),
        WalkMaxVelocity = row["walkMaxVelocity"].Float(),
        RunMaxVelocity = row["runMaxVelocity"].Float(),
        Gravity = row["gravity"].Float(),
        Hp = row["hp"].Float(),
        Mp = row["mp"].Float(),
        Hpregen = row["Hpregen"].Float(),
        Mpregen = row["Mpregen"].Float(),
        UnitSize = row["unitSize"].Pair(),
        AttackCD = row["attackCD"].Float(),
        AttackRectSize = row["attackRectSize"].Pair(),
        Damage = row["damage"].Float(),
        StunTime = row["stunTime"].Float(),
        AttackForce = row["attackForce"].Pair(),
        HeatResisting = row.Optional("heatResisting").FloatOr(DefaultHeatResisting),
        ColdResistant = row.Optional("coldResistant").FloatOr(DefaultColdResistant),
        OxygenConsumeValue = row["oxygenConsumeValue"].Float(),
        OxygenMaxValue = row["oxygenMaxValue"].Float(),
        OxygenHurtHpInterval = row["oxygenHurtHpInterval"].Float(),
        OxygenHurtHpValue = row["oxygenHurtHpValue"].Float(),
    };
}
