using Thornveil.Network;
using static Thornveil.TileTypeConst;

namespace ThornveilPlayerSystem;

/// <summary>A blessing on the caster.</summary>
sealed class SelfBuffCasting : Casting
{
    public override bool IsInstant => true;

    protected override bool Cast()
    {
        if (!MayBegin || Row.Buffs.Count == 0) return false;
        BeginWithCastFX();
        GrantBuffsToCaster();
        Caster.Pay(Row.MpCost);
        Finish();
        return true;
    }
}

/// <summary>Starts a countdown, which runs on by itself and takes him to his spawn point.</summary>
sealed class RecallCasting : Casting
{
    float recallTimer;

    public override bool IsInstant => true;

    protected override bool Cast()
    {
        bool isAble = IsReady && Caster.CanPay(Row.MpCost);
        if (!IsUnderWay)
        {
            if (!IsHeld || !isAble) return false;
            BeginWithCastFX();
            recallTimer = 0;
        }

        // The countdown waits while he is short of mana.
        if (isAble) recallTimer += Delta;
        if (recallTimer < Row.GatherTime) return true;

        Caster.Pay(Row.MpCost, holdsRegeneration: false);
        Finish();
        var home = CurrentWorld.Instance.GetLocalPlayerSpawnPointWorldPos();
        PlayerReviveApplyUtil.ApplyTeleportToSpawn(Entities, Caster.Player, home, resetTemperature: true);
        return true;
    }
}

/// <summary>
/// Raises a roof and two walls around the caster, of the ground that he stands on. On sand, which would fall on his head, and
/// on ore and all that is built, which would multiply, they are of stone.
/// </summary>
sealed class EarthDrillCasting : Casting
{
    const int ToTheWalls = 2, ToTheRoof = 2;

    static readonly int PlainStone = ConfigManager.GetTileIdByTypeAndState(Stone, 0);

    protected override bool SoundLoops => true;

    protected override bool Cast()
    {
        if (!MayBegin) return false;
        if (!IsUnderWay) BeginWithCastFX();
        if (Gathered < MinimumGatherTime) return true;

        BuildShelter(Caster.Cell);
        Caster.Pay(Row.MpCost);
        Finish();
        return true;
    }

    /// <summary>Plain stone, or ground that its caster may be standing on.</summary>
    public static bool IsMaterialFor(Cell cell, TileData material) => material.Id == PlainStone || (IsGround(material)
        && cell.Grid.Box(cell.I - ToTheRoof - 1, cell.J - ToTheWalls, ToTheRoof + 2, 2 * ToTheWalls + 1)
            .Any(ground => ground.Type == material.Type));

    static void BuildShelter(Cell feet)
    {
        var material = IsGround(feet.Below.Data) ? feet.Below.Data : ConfigManager.Instance.TileDataMap[PlainStone];
        for (int column = -ToTheWalls; column <= ToTheWalls; column++) Place(feet.Offset(ToTheRoof, column), material);
        for (int row = -1; row < ToTheRoof; row++)
        {
            Place(feet.Offset(row, -ToTheWalls), material);
            Place(feet.Offset(row, ToTheWalls), material);
        }
    }

    /// <summary>What is in the way is dug, unless it can serve as a part of the wall or is the way to the next world.</summary>
    public static void Place(Cell cell, TileData material)
    {
        var tiles = TileManager.Instance;
        if (cell.IsFullBlock || cell.Type == FortressChamberGate || Connects(cell.Type, material.Type)) return;
        if (!NetGameManager.HasAuthority)
            NetGameManager.Instance?.Report(new TileReport.ChangedByMagic((short)cell.I, (short)cell.J, material.Id));
        else if (tiles.PlaceTile(cell.I, cell.J, material.Id, playAudio: false)
            || tiles.PlaceTile(cell.I, cell.J, material.Id, force: true, playAudio: false))
            Sound3DCreateEvent.PostToRoom(cell.Grid.Entities, material.PlaceAudio, cell.Corner, ref Chance.Shared);
    }

    static bool IsGround(TileData tile) => tile.Type is Mud or Stone or LivingWood or MudIce;

    static bool Connects(int existing, int material) => existing == material || (material, existing)
        is (LivingWood, Tree) or (Stone, OreBlock or SmallDecoration or LargeDecoration);
}
