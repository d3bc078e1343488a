using Engine.Time;
using Thornveil.MapEditor;
using Thornveil.WorldGeneration;
using static Thornveil.TileStateConst;
using static Thornveil.WallTypeConst;

namespace ThornveilFortressGuardianSystem;

/// <summary>The ruin on the summit: its template, and how it is recognised in a world.</summary>
public sealed class FortressRuin
{
    /// <summary>The template's cell in which the guardian stands.</summary>
    public const int BossLocalI = 6, BossLocalJ = 25;

    const string TemplatePath = WorldBuildingResourceLoader.Folder + WorldBuildingStructurePipeline.FortressRuin;
    const double RetrySeconds = 5;
    const int MinTraces = 3;
    const byte BrickState = 17, LampState = 8;

    double nextAttempt;

    /// <summary>Null while it cannot be read, which is tried again every few seconds.</summary>
    public MapDocument? Template
    {
        get
        {
            if (field is not null || Clock.Real < nextAttempt) return field;
            nextAttempt = Clock.Real + RetrySeconds;
            if (!WorldBuildingResourceLoader.TryLoad(TemplatePath, out field, out string error))
                Debug.LogWarning($"[FortressRuin] 旧存档环境迁移等待模板：{error}");
            return field;
        }
    }

    /// <summary>Hardly any other place has these.</summary>
    public static bool IsFortressSignatureTile(Cell cell) =>
        IsFortressPlatform(cell.Type, cell.State) || (cell.Type, cell.State)
            is (TileTypeConst.NormalBlock, BrickState) or (TileTypeConst.Light, LampState)
            or (TileTypeConst.SmallDecoration, Fortress_Stair) or (TileTypeConst.FortressChamberGate, 0);

    public static bool IsFortressPlatform(short type, byte state) =>
        type == TileTypeConst.Platform && state is >= FORTRESS_PLATFORM_CENTER and <= FORTRESS_PLATFORM_RIGHT;

    public static bool IsFortressWall(short type) => type is FortressStone or FortressStoneSnow or FortressPillar;

    /// <summary>Those of today, and those that the ruin was first built of.</summary>
    public static bool IsExclusiveFortressWall(short type) =>
        IsFortressWall(type) || type is NatureMossStone or MossStone or StoneBrick;

    /// <summary>Null unless something like the ruin stands where a new world puts it.</summary>
    public Vector2? FindGuardiansPlace()
    {
        var tiles = TileManager.Instance;
        if (tiles.GroundHeights.Length <= ConfigManager.WORLD_CENTER_J || Template is not { } template) return null;

        var (i, j) = WorldBuildingStructurePipeline.FortressOrigin(template, tiles.Height, column => tiles.GroundHeights[column]);
        int traces = tiles.Grid.Box(i, j, template.Height, template.Width)
            .Sum(cell => (IsExclusiveFortressWall(cell.WallType) ? 1 : 0) + (IsFortressSignatureTile(cell) ? 1 : 0));
        return i >= 0 && traces >= MinTraces ? new(j + BossLocalJ, i + BossLocalI) : null;
    }
}
