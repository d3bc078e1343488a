namespace Thornveil;

/// <summary>One level of a spell; the id is that of the item which carries it.</summary>
public sealed record MagicData : ITableRecord<MagicData>
{
    public enum ElementType : byte { None, Fire, Earth, Water, Wind, Death = 101, Dark, Life, Holy }

    public int Id { get; init; }

    /// <summary>The spell of which this is a level.</summary>
    public int Kind { get; init; }

    public int Lv { get; init; }

    public int BulletId { get; init; }
    public int BulletCount { get; init; }
    public float BulletCreateInterval { get; init; }
    public int BulletCreateCountOneTime { get; init; }
    public float BulletDestroyDelay { get; init; }

    public float MpCost { get; init; }
    public float MpCostContinuous { get; init; }
    public float CastTime { get; init; }
    public float GatherTime { get; init; }

    /// <summary>It is cast even when charging is interrupted.</summary>
    public bool CastWhenAccumBreak { get; init; }

    public bool CreateBulletWhenAccum { get; init; }
    public float ContinuouCD { get; init; }
    public ElementType Element { get; init; }
    public bool CanInterrupted { get; init; }

    public int UpgradeNeed { get; init; }
    public int UpgradeMagicId { get; init; }
    public IReadOnlyList<ItemAmount> RechargeInput { get; init; } = [];

    /// <summary>Where its bullets appear; at least one.</summary>
    public IReadOnlyList<Vector2> CreatePosOffset { get; init; } = [];

    public IReadOnlyList<BuffGrant> Buffs { get; init; } = [];
    public int FireEffectId { get; init; }
    public int CastFXEffectId { get; init; }
    public int CastCompleteFXEffectId { get; init; }
    public SoundList CastAudioUrl { get; init; }

    public static MagicData Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        Kind = row["kind"].Int(),
        Lv = row["lv"].Int(),
        BulletId = row["bulletId"].Int(),
        BulletCount = row["bulletCount"].Int(),
        BulletCreateInterval = row["bulletCreateInterval"].Float(),
        BulletCreateCountOneTime = row["bulletCreateCountOneTime"].Int(),
        BulletDestroyDelay = row["bulletDestroyDelay"].Float(),
        MpCost = row["mpCost"].Float(),
        MpCostContinuous = row["mpCostContinuous"].Float(),
        CastTime = row["castTime"].Float(),
        GatherTime = row["gatherTime"].Float(),
        CastWhenAccumBreak = row["castWhenAccumBreak"].Flag(),
        CreateBulletWhenAccum = row["createBulletWhenAccum"].Flag(),
        ContinuouCD = row["continuouCD"].Float(),
        Element = row["element"].Enum<ElementType>(),
        CanInterrupted = row["canInterrupted"].Flag(),
        UpgradeNeed = row["upgradeNeed"].Int(),
        UpgradeMagicId = row["upgradeMagicId"].Int(),
        RechargeInput = row["rechargeInput"].List(ItemAmount.Parse),
        CreatePosOffset = ParseOffsets(row["createPosOffset"]),
        Buffs = row["buff"].List(BuffGrant.Parse),
        FireEffectId = row["fireEffectId"].Int(),
        CastFXEffectId = row["castFXEffectId"].Int(),
        CastCompleteFXEffectId = row["castCompleteFXEffectId"].Int(),
        CastAudioUrl = SoundList.Parse(row["castAudio"]),
    };

    static Vector2[] ParseOffsets(TableCell cell) =>
        cell.IsBlank ? throw cell.Fault("needs at least one offset") : cell.List(entry => entry.Pair());
}
