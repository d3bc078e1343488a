namespace Thornveil;

public enum CreatureSkillType : byte { None, BulletAttack, Buff, Summon, Heal, IceArrow, FireBall, WindSummon, WindBreath, Blink }

public enum HealthConditionType : byte { LessThan, GreaterThan, Equal }

/// <summary>
/// What a species does besides its plain attack, and when. Rows may be sparse: a column that is left out or cannot
/// be read takes its default.
/// </summary>
public sealed record CreatureSkillData : ITableRecord<CreatureSkillData>
{
    public int Id { get; init; }
    public CreatureSkillType SkillType { get; init; }
    public float Cooldown { get; init; }
    public bool OnlyOnce { get; init; }

    public bool CheckHealth { get; init; }
    public float HealthThreshold { get; init; }
    public HealthConditionType HealthCondition { get; init; }
    public bool CheckDistance { get; init; }
    public float DistanceMin { get; init; }

    /// <summary>0 or less for no limit.</summary>
    public float DistanceMax { get; init; }

    public bool RandomTrigger { get; init; }
    public float TriggerProbability { get; init; }

    public int BulletID { get; init; }
    public int SkillLevel { get; init; }
    public float BulletOffsetY { get; init; }
    public float HealAmount { get; init; }
    public int BuffID { get; init; }
    public int BuffLevel { get; init; }
    public float BuffDuration { get; init; }
    public bool IsContinuous { get; init; }
    public float Duration { get; init; }
    public int SummonCreatureID { get; init; }
    public int SummonCount { get; init; }
    public float SummonRadius { get; init; }
    public int EffectID { get; init; }

    public static CreatureSkillData Parse(TableRow row) => new()
    {
        Id = Int(row.Optional("id"), 0),
        SkillType = Member<CreatureSkillType>(row.Optional("skillType")),
        Cooldown = Float(row.Optional("cooldown"), 3),
        OnlyOnce = Flag(row.Optional("onlyOnce")),
        CheckHealth = Flag(row.Optional("checkHealth")),
        HealthThreshold = Float(row.Optional("healthThreshold"), 0.5f),
        HealthCondition = Member<HealthConditionType>(ConditionOf(row)),
        CheckDistance = Flag(row.Optional("checkDistance")),
        DistanceMin = Float(row.Optional("distanceMin"), 0),
        DistanceMax = Float(row.Optional("distanceMax"), 0),
        RandomTrigger = Flag(row.Optional("randomTrigger")),
        TriggerProbability = Float(row.Optional("triggerProbability"), 1),
        BulletID = Int(row.Optional("bulletID"), 0),
        SkillLevel = Int(row.Optional("bulletLevel"), 1),
        BulletOffsetY = Float(row.Optional("bulletOffsetY"), 0.75f),
        HealAmount = Float(row.Optional("healAmount"), 0),
        BuffID = Int(row.Optional("buffID"), 0),
        BuffLevel = Int(row.Optional("buffLevel"), 1),
        BuffDuration = Float(row.Optional("buffDuration"), 0),
        IsContinuous = Flag(row.Optional("isContinuous")),
        Duration = Float(row.Optional("duration"), 0),
        SummonCreatureID = Int(row.Optional("summonCreatureID"), 0),
        SummonCount = Int(row.Optional("summonCount"), 1),
        SummonRadius = Float(row.Optional("summonRadius"), 0),
        EffectID = Int(row.Optional("effectID"), 0),
    };

    static TableCell ConditionOf(TableRow row) =>
        row.Optional("healthCondition") is { Text: not "" } cell ? cell : row.Optional("healthConditionLessThanGreaterThanEqual");

    static int Int(TableCell cell, int otherwise) => cell.TryInt(out int value) ? value : otherwise;

    static float Float(TableCell cell, float otherwise) => cell.TryFloat(out float value) ? value : otherwise;

    static bool Flag(TableCell cell) => cell.Text == "1" || cell.Text.Equals("true", StringComparison.OrdinalIgnoreCase);

    static T Member<T>(TableCell cell) where T : struct, Enum => Enum.TryParse(cell.Text, true, out T member) ? member : default;
}
