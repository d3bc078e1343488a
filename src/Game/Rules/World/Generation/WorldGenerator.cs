namespace Thornveil.WorldGeneration;

public enum LoadingStepType : byte
{
    Start = 1, BaseTile, CaveJ, MineArea, FixMineArea, GenMineArea, Decorate, Sign, Ore, GoundWaterPool,
    UnderGroundLiquidPool, SkyIsland, Building, InitialTurf,
}

/// <summary>
/// The passes that make a world, in order, cut into small batches. Units are done one after the other on one
/// thread, so the world is the same however the batches are spread over frames.
/// </summary>
public sealed class WorldGenerator
{
    /// <summary>Well under a millisecond of work, or a few while the code is still being compiled.</summary>
    const int Cells = 4096, Columns = 8, MineBlocks = 32, Chunks = 8, Rows = 2;

    /// <param name="Trouble">For a pass that a world can do without: how to say that one of its units failed.</param>
    sealed record Stage(LoadingStepType Step, int Total, int Batch, Action<int> DoUnit, string? Trouble = null);

    readonly Queue<Stage> stages;
    readonly int genTotalCount;
    int genCount, stageCount;

    public WorldGenerator(TileGrid grid, uint seed) : this(new WorldDraft(grid, seed)) { }

    public WorldGenerator(WorldDraft world)
    {
        World = world;
        var grid = world.Grid;
        var ponds = new Ponds(world);
        var mines = new MinePlan(world);
        var loot = new MineLoot(Table<MineAreaChestData>.Load(), world.StreamOf(LoadingStepType.GenMineArea));
        var pools = new UndergroundPools(world, mines);
        var finishing = new Finishing(world);
        var pipeline = new WorldBuildingStructurePipeline(world, world.StreamOf(LoadingStepType.Building));
        var buildings = pipeline.PlanAllNonSkyIsland();
        Structures = pipeline.Results;

        Stage[] all =
        [
            new(LoadingStepType.BaseTile, grid.Count, Cells, new BaseTerrain(world).FillCell),
            new(LoadingStepType.CaveJ, grid.Width, Columns, new Caves(world).CarveColumn),
            new(LoadingStepType.Ore, grid.Width, Columns, new Ores(world).SeedColumn),
            new(LoadingStepType.GoundWaterPool, ponds.ChunkCount, Chunks, ponds.DigChunk),
            new(LoadingStepType.MineArea, mines.BlockCount, MineBlocks, mines.MarkRoom),
            new(LoadingStepType.FixMineArea, mines.BlockCount, MineBlocks, mines.ConnectRoom),
            new(LoadingStepType.GenMineArea, mines.BlockCount, MineBlocks, new MineBuilder(world, mines, loot).BuildBlock),
            new(LoadingStepType.UnderGroundLiquidPool, pools.ChunkCount, Chunks, pools.FloodChunk),
            new(LoadingStepType.Decorate, 1, 1, _ => Baobabs.GenerateCoastBaobabs(world), "海岸猴面包树生成异常"),
            new(LoadingStepType.Decorate, world.HugeTrees.Length, 1, GenerateHugeTreeInteriorContent, "巨杉木内探索内容生成异常"),
            new(LoadingStepType.Decorate, grid.Count, Cells, new Decoration(world).DecorateCell),
            new(LoadingStepType.Building, 1, 1, _ => Vines.GenerateJungleCanopyVines(world), "丛林树冠藤蔓生成异常"),
            new(LoadingStepType.Building, buildings.Count, 1, step => buildings[step](), "程序化建筑嵌入异常"),
            new(LoadingStepType.InitialTurf, grid.Height - 1, Rows, finishing.GrowTurfInRow),
            new(LoadingStepType.Sign, grid.Count, Cells, finishing.InitializeCell),
            new(LoadingStepType.Sign, 1, 1, _ => RefreshGeneratedBuildingTileShapes()),
        ];
        stages = new(all.Where(stage => stage.Total > 0));
        genTotalCount = stages.Sum(stage => stage.Total);
    }

    public WorldDraft World { get; }

    /// <summary>The structures that have found a place so far.</summary>
    public List<WorldBuildingInsertionResult> Structures { get; }

    /// <summary>The stage that ran last.</summary>
    public LoadingStepType LoadingStep { get; private set; } = LoadingStepType.Start;

    public bool IsFinished => stages.Count == 0;

    /// <summary>It is the first of its pass, whose code is still to be compiled, or a whole tree or structure.</summary>
    public bool NextBatchIsLong => stageCount == 0 || stages.Peek().Batch == 1;

    public float Progress => (float)genCount / genTotalCount;

    /// <summary>A batch counts as done before it runs, so one that fails is not tried for ever.</summary>
    public void RunBatch()
    {
        var stage = stages.Peek();
        int first = stageCount, end = Math.Min(first + stage.Batch, stage.Total);
        LoadingStep = stage.Step;
        stageCount = end % stage.Total;
        genCount += end - first;
        if (end == stage.Total) stages.Dequeue();

        try
        {
            for (int unit = first; unit < end; unit++) stage.DoUnit(unit);
        }
        catch (Exception failure) when (stage.Trouble is not null)
        {
            Debug.LogWarning($"[WorldGenerate] {stage.Trouble}: {failure.Message}");
        }
    }

    /// <summary>All that is left, without waiting for frames.</summary>
    public void Finish()
    {
        while (!IsFinished) RunBatch();
    }

    void GenerateHugeTreeInteriorContent(int tree) => new HugeTreeInterior(World, World.HugeTrees[tree]).Build();

    void RefreshGeneratedBuildingTileShapes()
    {
        foreach (var structure in Structures) structure.RefreshTileShapes(World.Grid);
    }
}
