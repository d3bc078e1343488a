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
    const int Margin = 24;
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
                place(new(path, document, signs.FindAll(sign => sign.Structure == name)));
            else Placed(error, $"跳过缺失资源 {path}.bytes");
        };
    }

    /// <summary>Left and right in turn; a copy that finds no place on its own side tries the other.</summary>
    public void TryDualSideFlatSurfaceCopies(Structure structure, int count, Range left, Range right, int maxSlope = 3)
    {
        for (int copy = 0; copy < count; copy++)
            _ = copy % 2 == 0 ? OnGround(structure, left, right, maxSlope) : OnGround(structure, right, left, maxSlope);
    }

    public void TryUndergroundCopies(Structure structure, int count, Range rows)
    {
        var (placed, lastRefusal) = (0, "");
        for (int tries = 0; tries < TriesPerCopy * count && placed < count; tries++)
        {
            int j = random.NextInt(10, Math.Max(world.Width - 30, 11)), i = random.NextInt(rows.Start.Value, rows.End.Value);
            if (inserter.InsertAbsolute(structure, i, j) is { } refusal) lastRefusal = refusal;
            else placed++;
        }
        if (placed < count) Placed(lastRefusal, $"地下嵌入未凑满 {structure.ResourcePath} 成功 {placed}/{count} 最后错误");
    }

    /// <summary>No world may lack its guardian: on a summit that leaves too little sky, the fortress sinks deeper.</summary>
    void TryFortressRuin(Structure fortress)
    {
        int j = ConfigManager.WORLD_CENTER_J - fortress.Width / 2;
        int i = Math.Min(world.G(j) - FortressSinking, world.Height - fortress.Height);
        Placed(inserter.InsertAbsolute(fortress, i, j), "要塞废墟嵌入失败");
    }

    /// <summary>From a random column on, and failing that from the left edge.</summary>
    void TryWorldSurfaceOnce(Structure structure)
    {
        if (ScanOf(0..world.Width) is not { } scan || inserter.InsertOnFlatSurface(structure, scan, ref random) is null) return;
        Placed(inserter.InsertOnFlatSurface(structure, scan with { JRandomEnd = Margin + 1 }, ref random),
            $"命名批次全图地表嵌入失败 {structure.ResourcePath}");
    }

    /// <summary>One copy would rather be in the treetops on the left, the other on the ground on the right.</summary>
    void TryForestRegionCopies(Structure structure)
    {
        _ = InTreetops(structure, LeftJungle) || InTreetops(structure, RightJungle)
            || OnGround(structure, LeftJungle, RightJungle);
        _ = OnGround(structure, RightJungle, LeftJungle)
            || InTreetops(structure, RightJungle) || InTreetops(structure, LeftJungle);
    }

    bool OnGround(Structure structure, Range preferred, Range other, int maxSlope = 3) =>
        TryRangeFlatSurfaceOnce(structure, preferred, maxSlope) || TryRangeFlatSurfaceOnce(structure, other, maxSlope);

    bool InTreetops(Structure structure, Range columns) =>
        ScanOf(columns) is { } scan
        && inserter.InsertOnJungleTreeSurface(structure, scan with { MaxSlope = CanopySlope }, ref random) is null;

    bool TryRangeFlatSurfaceOnce(Structure structure, Range columns, int maxSlope)
    {
        string where = $"{structure.ResourcePath} [{columns.Start},{columns.End})";
        if (ScanOf(columns) is { } scan)
            return Placed(inserter.InsertOnFlatSurface(structure, scan with { MaxSlope = maxSlope }, ref random),
                $"命名批次地表嵌入失败 {where}");
        Debug.LogWarning($"[WorldBuilding] 命名批次区间过窄 {where}");
        return false;
    }

    /// <summary>Null when the margins leave nothing of the range.</summary>
    static SurfaceScan? ScanOf(Range columns)
    {
        var (start, end) = (columns.Start.Value + Margin, columns.End.Value - Margin);
        return start + 1 < end ? new(start, end, end) : null;
    }

    static bool Placed(string? refusal, string failure)
    {
        if (refusal is not null) Debug.LogWarning($"[WorldBuilding] {failure}: {refusal}");
        return refusal is null;
    }
}
