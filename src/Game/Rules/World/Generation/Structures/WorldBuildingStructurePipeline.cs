using Thornveil.MapEditor;
using static Thornveil.BiomeManager;

namespace Thornveil.WorldGeneration;

/// <summary>
/// Decides which hand-made structures a new world gets, and where. One that finds no place is left out with a
/// warning. All draws come from one stream in a fixed order.
/// </summary>
public sealed partial class WorldBuildingStructurePipeline(WorldDraft world, XorShift32 random)
{
    public const string FortressRuin = "Fortress Ruin";

    const int FortressSinking = 7;
    const int Margin = 24, BuriedLeftMargin = 10, BuriedRightMargin = 30;
    const int MountainSlope = 6, CanopySlope = 10;
    const int TriesPerCopy = 32;

    static readonly string[] Houses =
    [
        "ALL-AlpacaHouse", "ALL-BEE", "ALL-NewHouseD", "ALL-Slime",
        "ALL-SmallHouseA", "ALL-SmallHouseB", "ALL-SmallHouseC", "ALL-SmallHouseD", "ALL-StrawA",
    ];

    static readonly string[] Beach = ["Beach-GiantCactus", "Beach-Ship"];
    static readonly string[] Forest = ["Forest-Altar", "Forest-GreatTreeHall", "Forest-MushroomTower", "Forest-Viewpoint"];
    static readonly string[] Underground = ["Underground-A", "Underground-Crown", "Underground-SmallRoomA"];

    static readonly Range CaveRows = 85..280;
    static readonly Range LeftCoast = COAST_LEFT_MIN..COAST_LEFT_MAX, RightCoast = COAST_RIGHT_MIN..COAST_RIGHT_MAX;
    static readonly Range LeftJungle = JUNGLE_LEFT_MIN..JUNGLE_LEFT_MAX, RightJungle = JUNGLE_RIGHT_MIN..JUNGLE_RIGHT_MAX;

    readonly WorldBuildingInserter inserter = new(world);
    readonly List<StructureSignData> signs = TableFile.Read(nameof(StructureSignData), StructureSignData.Parse);

    public List<WorldBuildingInsertionResult> Results => inserter.Results;

    /// <summary>One step for each structure, to be run in order.</summary>
    public List<Action> PlanAllNonSkyIsland() =>
    [
        () => inserter.RegisterSpawnExclusion(world.BirthPointJ),
        Step(FortressRuin, TryFortressRuin),
        .. Houses.Select(name => Step(name, house =>
        {
            TryWorldSurfaceOnce(house);
            TryUndergroundCopies(house, count: 1, CaveRows);
        })),
        .. Beach.Select(name => Step(name, place => TryDualSideFlatSurfaceCopies(place, count: 2, LeftCoast, RightCoast))),
        .. Forest.Select(name => Step(name, TryForestRegionCopies)),
        Step("Snow-SmallSnowTown", town =>
        {
            TryRangeFlatSurfaceOnce(town, SNOW_MOUNTAIN_MIN..ConfigManager.WORLD_CENTER_J, MountainSlope);
            TryRangeFlatSurfaceOnce(town, ConfigManager.WORLD_CENTER_J..SNOW_MOUNTAIN_MAX, MountainSlope);
        }),
        .. Underground.Select(name => Step(name, room => TryUndergroundCopies(room, count: 2, CaveRows))),
    ];

    /// <summary>Begins to load a built-in structure now; the step hands it to a way of placing it.</summary>
    public Action Step(string name, Action<Structure> place)
    {
        string path = WorldBuildingResourceLoader.Folder + name;
        var loading = WorldBuildingResourceLoader.BeginLoad(path);
        return () =>
        {
            if (Attempt.TryRead(loading.GetAwaiter().GetResult, out var document, out string error))
                place(new(path, document, signs.FindAll(sign => sign.BelongsTo(document.Manifest))));
            else Warn($"跳过缺失资源 {path}.bytes: {error}");
        };
    }

    /// <summary>Left and right in turn; a copy that finds no place on its own side tries the other.</summary>
    public void TryDualSideFlatSurfaceCopies(Structure structure, int count, Range left, Range right, int maxSlope = 3)
    {
        for (int copy = 0; copy < count; copy++)
        {
            var (preferred, other) = copy % 2 == 0 ? (left, right) : (right, left);
            TryDualSideFlatSurfaceOnce(structure, preferred, other, maxSlope);
        }
    }

    public void TryUndergroundCopies(Structure structure, int count, Range rows)
    {
        var placed = 0;
        var lastError = "";
        for (int tries = 0; tries < TriesPerCopy * count && placed < count; tries++)
        {
            int j = random.NextInt(BuriedLeftMargin, Math.Max(world.Width - BuriedRightMargin, BuriedLeftMargin + 1));
            int i = random.NextInt(rows.Start.Value, rows.End.Value);
            if (inserter.TryInsertAbsolute(structure, i, j, out string error)) placed++;
            else lastError = error;
        }
        if (placed < count) Warn($"地下嵌入未凑满 {structure.ResourcePath} 成功 {placed}/{count} 最后错误: {lastError}");
    }

    /// <summary>No world may lack its guardian: on a summit that leaves too little sky, the fortress sinks deeper.</summary>
    public static (int I, int J) FortressOrigin(MapDocument fortress, int worldHeight, Func<int, int> groundRow)
    {
        int j = ConfigManager.WORLD_CENTER_J - fortress.Width / 2;
        return (Math.Min(groundRow(j) - FortressSinking, worldHeight - fortress.Height), j);
    }

    void TryFortressRuin(Structure fortress)
    {
        var (i, j) = FortressOrigin(fortress.Document, world.Height, column => world.G(column));
        if (!inserter.TryInsertAbsolute(fortress, i, j, out string error)) Warn($"要塞废墟嵌入失败: {error}");
    }

    /// <summary>From a random column on, and failing that from the left edge.</summary>
    void TryWorldSurfaceOnce(Structure structure)
    {
        if (ScanOf(0..world.Width) is not { } scan || inserter.TryInsertOnFlatSurface(structure, scan, ref random, out _)) return;
        if (!inserter.TryInsertOnFlatSurface(structure, scan with { JRandomEnd = Margin + 1 }, ref random, out string error))
            Warn($"命名批次全图地表嵌入失败 {structure.ResourcePath}: {error}");
    }

    /// <summary>One copy would rather be in the treetops on the left, the other on the ground on the right.</summary>
    void TryForestRegionCopies(Structure structure)
    {
        if (!TryDualSideJungleTreeOnce(structure, LeftJungle, RightJungle))
            TryDualSideFlatSurfaceOnce(structure, LeftJungle, RightJungle);
        if (!TryDualSideFlatSurfaceOnce(structure, RightJungle, LeftJungle))
            TryDualSideJungleTreeOnce(structure, RightJungle, LeftJungle);
    }

    bool TryDualSideFlatSurfaceOnce(Structure structure, Range preferred, Range other, int maxSlope = 3) =>
        TryRangeFlatSurfaceOnce(structure, preferred, maxSlope) || TryRangeFlatSurfaceOnce(structure, other, maxSlope);

    bool TryDualSideJungleTreeOnce(Structure structure, Range preferred, Range other) =>
        TryRangeJungleTreeOnce(structure, preferred) || TryRangeJungleTreeOnce(structure, other);

    bool TryRangeJungleTreeOnce(Structure structure, Range columns) =>
        ScanOf(columns) is { } scan
        && inserter.TryInsertOnJungleTreeSurface(structure, scan with { MaxSlope = CanopySlope }, ref random, out _);

    bool TryRangeFlatSurfaceOnce(Structure structure, Range columns, int maxSlope)
    {
        string where = $"{structure.ResourcePath} [{columns.Start},{columns.End})";
        if (ScanOf(columns) is not { } scan) Warn($"命名批次区间过窄 {where}");
        else if (inserter.TryInsertOnFlatSurface(structure, scan with { MaxSlope = maxSlope }, ref random, out string error))
            return true;
        else Debug.Log($"[WorldBuilding] 命名批次地表嵌入失败 {where}: {error}"); // Most worlds are too hilly somewhere.
        return false;
    }

    /// <summary>Null when the margins leave nothing of the range.</summary>
    static SurfaceScan? ScanOf(Range columns)
    {
        var start = columns.Start.Value + Margin;
        var end = columns.End.Value - Margin;
        return start + 1 < end ? new(start, end, end) : null;
    }

    static void Warn(string trouble) => Debug.LogWarning($"[WorldBuilding] {trouble}");
}
