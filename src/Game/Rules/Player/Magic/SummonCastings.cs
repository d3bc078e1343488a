using Thornveil.Network;

namespace ThornveilPlayerSystem;

/// <summary>Calls a hawk out of the air above the caster.</summary>
sealed class WindCallGhostCasting : Casting
{
    static readonly Vector2 AboveHim = new(0, 3);

    float windCallGhostTimer;

    protected override bool SoundLoops => true;

    protected override bool Cast()
    {
        if (!IsHeld || !IsReady || !Caster.CanPay(Row.MpCost)) return false;
        if (!IsUnderWay)
        {
            BeginWithCastFX();
            windCallGhostTimer = 0;
        }

        windCallGhostTimer += Delta;
        if (windCallGhostTimer < MinimumGatherTime) return true;

        var place = CreatureSummonUtil.Reachable(Caster.Feet + AboveHim, Caster.Feet);
        CreatureSummonUtil.Spawn(CreatureIDConst.HAWK, place, riseFromGround: false, Caster.Player, Caster.UnitId);
        Caster.Show.Fire(Row, place);
        Caster.Pay(Row.MpCost);
        Finish();
        return true;
    }
}

/// <summary>Raises the skulls and ghouls' heads nearby, one by one. Each costs mana; all cost one charge.</summary>
sealed class SummonUndeadCasting : Casting
{
    internal const float SecondsToTheFirst = 1;

    const int SkullPlacementTileId = 190018, GhoulHeadPlacementTileId = 190020;
    const int ColumnsAround = 5, MaxAtFirstLevel = 3, MaxAtHigherLevels = 5;
    const float SecondsBetween = 0.5f;
    const int ArchersFromLevel = 3;
    const float ShareOfArchers = 0.3f;

    float summonUndeadTimer;
    int pending;

    /// <summary>A summoning that has begun goes on while he is short of mana.</summary>
    public override CastRefusal Refusal =>
        base.Refusal == CastRefusal.None && !IsUnderWay && !Remains.Any() ? CastRefusal.NoSkulls : base.Refusal;

    protected override bool SoundLoops => true;

    /// <summary>The nearest first.</summary>
    IEnumerable<Cell> Remains =>
        from cell in TileManager.Instance.Grid.Box(Caster.Cell.I - 1, Caster.Cell.J - ColumnsAround, 3, 2 * ColumnsAround + 1)
        where CanRise(cell)
        orderby Math.Abs(cell.J - Caster.Cell.J), cell.I, cell.J
        select cell;

    public static bool CanRise(Cell cell) => cell.TileId is SkullPlacementTileId or GhoulHeadPlacementTileId;

    protected override bool Cast()
    {
        if (!IsHeld || !IsReady) return false;
        if (!IsUnderWay)
        {
            if (Refusal != CastRefusal.None) return false;
            BeginWithCastFX();
            summonUndeadTimer = 0;
            pending = Math.Min(Remains.Count(), Row.Lv < 2 ? MaxAtFirstLevel : MaxAtHigherLevels);
        }

        summonUndeadTimer += Delta;
        if (summonUndeadTimer < SecondsToTheFirst || !Caster.CanPay(Row.MpCost)) return true;

        summonUndeadTimer = SecondsToTheFirst - SecondsBetween;
        pending = TryRaiseOne() ? pending - 1 : 0;
        if (pending == 0) Finish();
        return true;
    }

    bool TryRaiseOne()
    {
        if (Remains.Cast<Cell?>().FirstOrDefault() is not { } cell) return false;
        var (species, place) = cell.TileId == GhoulHeadPlacementTileId
            ? (CreatureIDConst.GHOUL, CreatureSpawnUtil.FindGhoulHeadSummonPos(cell))
            : (SpeciesOfASkull(), CreatureSpawnUtil.FindSkullSummonPos(cell));
        TileManager.Instance.SetTileTypeAndState(cell.I, cell.J, TileTypeConst.Empty, 0);
        NetGameManager.Instance?.Report(new TileReport.ChangedByMagic((short)cell.I, (short)cell.J, TileId: 0));
        CreatureSummonUtil.Spawn(species, place, riseFromGround: true, Caster.Player, Caster.UnitId);
        Caster.Pay(Row.MpCost);
        return true;
    }

    int SpeciesOfASkull() => Row.Lv >= ArchersFromLevel && Chance.Shared.NextFloat() < ShareOfArchers
        ? CreatureIDConst.SKELETON_ARCHER
        : CreatureIDConst.SKELETON;
}
