namespace ThornveilUnitComponent;

/// <summary>
/// The state in which a creature appears. Its fields lie at fixed places of the blob, and a blob that ends before a
/// field does not have it: the empty one is an ordinary creature in full health.
/// </summary>
public readonly record struct CreatureBlob
{
    const int StatueLength = 4, RisingLength = 2;
    const int HpAt = 60, NestAt = 356, StableAt = 360, ShutInAt = 364, SaddleAt = 365, RuinAt = 369, SkillAt = 370;

    public (byte LoopAnima, bool FaceLeft)? Statue { get; init; }
    public bool IsRising { get; init; }
    public float? Hp { get; init; }

    /// <summary>Means something only when the create record says that a nest made the creature.</summary>
    public (short I, short J) Nest { get; init; }

    public (short I, short J)? Stable { get; init; }
    public int SaddleId { get; init; }

    /// <summary>A guardian out of a save that does not say that its ruin is complete.</summary>
    public bool RuinIsUnchecked { get; init; }

    /// <summary>It has used a skill that it has only once in its life.</summary>
    public bool HasUsedSkill { get; init; }

    public static CreatureBlob Read(InfoBlob info) => new()
    {
        Statue = info.Length >= StatueLength && info[0] == UnitManager.CREATURE_STATUE_INFO_FLAG ? (info[1], info[2] == 1) : null,
        IsRising = info.Length >= RisingLength && info[0] == UnitManager.SUMMON_RISE_INFO_FLAG,
        Hp = info.Length >= HpAt + sizeof(float) ? info.Read(HpAt).ReadFloat() : null,
        Nest = CellAt(info, NestAt),
        Stable = StableIn(info),
        SaddleId = info.Read(SaddleAt).ReadInt(),
        RuinIsUnchecked = info.Length > RuinAt && info[RuinAt] == 1,
        HasUsedSkill = info.Length > SkillAt && info[SkillAt] == 1,
    };

    /// <summary>The long form, for a creature out of a save or a nest. It always carries hit points.</summary>
    public static InfoBlob Write(
        float hp, (short I, short J) nest = default, (short I, short J)? stable = null, int saddleId = 0,
        bool ruinIsUnchecked = false, bool hasUsedSkill = false, (byte LoopAnima, bool FaceLeft)? statue = null)
    {
        var bytes = new byte[InfoBlob.Capacity];
        if (statue is (var pose, var faceLeft)) UnitManager.GetCreatureStatueCreateInfo(pose, faceLeft).Span.CopyTo(bytes);
        var (stableI, stableJ) = stable ?? (-1, -1);
        BitUtil.GetBytes(hp).CopyTo(bytes, HpAt);
        BytePackage.Encode(package =>
        {
            foreach (short coordinate in (short[])[nest.I, nest.J, stableI, stableJ]) package.WriteShort(coordinate);
            package.WriteBool(stable is not null);
            package.WriteInt(saddleId);
            package.WriteBool(ruinIsUnchecked);
            package.WriteBool(hasUsedSkill);
        }).CopyTo(bytes, NestAt);
        return bytes;
    }

    static (short I, short J)? StableIn(InfoBlob info)
    {
        bool isShutIn = info.Length > ShutInAt && info[ShutInAt] == 1;
        return isShutIn && CellAt(info, StableAt) is (not -1, not -1) cell ? cell : null;
    }

    static (short I, short J) CellAt(InfoBlob info, int place)
    {
        var package = info.Read(place);
        return (package.ReadShort(), package.ReadShort());
    }
}
