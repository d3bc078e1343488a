namespace Thornveil;

/// <summary>The threat that a creature sees at first sight in units of one type code (0 for players).</summary>
public readonly record struct DefaultThreat(int TargetKind, int Threat)
{
    public static DefaultThreat Parse(TableCell entry) => new(entry[0].Int(), entry[1].Int());
}

/// <summary>A species. Its id is in <see cref="CreatureIDConst"/>.</summary>
public sealed record CreatureData : ITableRecord<CreatureData>
{
    public int Id { get; init; }
    public string PrefabUrl { get; init; } = "";
    public bool HaveGameObject { get; init; }

    public float Acceleration { get; init; }

    /// <summary>The longest jump towards the next point of a path.</summary>
    public float JumpCoefficient { get; init; }

    public float WalkMaxVelocity { get; init; }
    public float RunMaxVelocity { get; init; }
    public short JumpWidth { get; init; }
    public short JumpHeight { get; init; }
    public short DropHeight { get; init; }
    public float Gravity { get; init; }

    /// <summary>0 walks, 1 flies, 2 swims.</summary>
    public byte MoveType { get; init; }

    public float Hp { get; init; }
    public float OxygenConsumeValue { get; init; }
    public float OxygenMaxValue { get; init; }
    public float OxygenHurtHpInterval { get; init; }
    public float OxygenHurtHpValue { get; init; }

    /// <summary>Threat gained against an attacker with each hit.</summary>
    public float ThreatAdd { get; init; }

    public float ThreatDecay { get; init; }
    public float AlarmRange { get; init; }
    public float AttackCD { get; init; }
    public Vector2 AttackRectSize { get; init; }
    public float Damage { get; init; }
    public float StunTime { get; init; }
    public Vector2 AttackForce { get; init; }

    /// <summary>X is the audio id of the idle call, Y the seconds between two calls.</summary>
    public Vector2 WanderAudioFloat2 { get; init; }

    public int AttackAudio { get; init; }
    public int BeAttackAudio { get; init; }
    public int DieAudio { get; init; }

    /// <summary>Dropped items that it seeks and picks up.</summary>
    public IReadOnlyList<int> SearchItems { get; init; } = [];

    public IReadOnlyList<DefaultThreat> DefaultThreats { get; init; } = [];
    public string Name { get; init; } = "";
    public string PetrifyIcon { get; init; } = "";
    public int SkillId { get; init; }
    public float ColdResistant { get; init; }
    public float HeatResisting { get; init; }
    public IReadOnlyList<ItemDrop> DropItems { get; init; } = [];
    public IReadOnlyList<RandomItemDrop> DropRandomItems { get; init; } = [];

    public static CreatureData Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        PrefabUrl = row["prefabUrl"].Text,
        HaveGameObject = row["haveGameObject"].Flag(),
        Acceleration = row["acceleration"].Float(),
        JumpCoefficient = row["jumpCoefficient"].Float(),
        WalkMaxVelocity = row["walkMaxVelocity"].Float(),
        RunMaxVelocity = row["runMaxVelocity"].Float(),
        JumpWidth = row["jumpWidth"].Short(),
        JumpHeight = row["jumpHeight"].Short(),
        DropHeight = row["dropHeight"].Short(),
        Gravity = row["gravity"].Float(),
        MoveType = row["moveType"].Byte(),
        Hp = row["hp"].Float(),
        OxygenConsumeValue = row["oxygenConsumeValue"].Float(),
        OxygenMaxValue = row["oxygenMaxValue"].Float(),
        OxygenHurtHpInterval = row["oxygenHurtHpInterval"].Float(),
        OxygenHurtHpValue = row["oxygenHurtHpValue"].Float(),
        ThreatAdd = row["threatAdd"].Float(),
        ThreatDecay = row["threatDecay"].Float(),
        AlarmRange = row["alarmRange"].Float(),
        AttackCD = row["attackCD"].Float(),
        AttackRectSize = row["attackRectSize"].Pair(),
        Damage = row["damage"].Float(),
        StunTime = row["stunTime"].Float(),
        AttackForce = row["attackForce"].Pair(),
        WanderAudioFloat2 = row["wanderAudio"] is { IsBlank: false } call ? call.Pair() : default,
        AttackAudio = row["attackAudio"].IntOr(0),
        BeAttackAudio = row["beAttackAudio"].IntOr(0),
        DieAudio = row["dieAudio"].IntOr(0),
        SearchItems = row["searchItem"].Ints(':'),
        DefaultThreats = row["defaultThreat"].List(DefaultThreat.Parse),
        Name = row["name"].Text,
        PetrifyIcon = row.Optional("petrifyIcon").Text,
        SkillId = row.Optional("skillId", "skillID").TryInt(out int skill) ? skill : 0,
        ColdResistant = row["coldResistant"].Float(),
        HeatResisting = row["heatResisting"].Float(),
        DropItems = row["dropItem"].List(ItemDrop.Parse),
        DropRandomItems = row["dropRandomItem"].List(RandomItemDrop.Parse),
    };
}
