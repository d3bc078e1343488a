using Engine.Time;
using Thornveil.WorldGeneration;
using Stopwatch = System.Diagnostics.Stopwatch;

namespace ThornveilWorldSystem;

/// <summary>
/// Lets the generator work for a part of every frame while the loading view keeps drawing, and announces the world.
/// It runs before the grid's system, so that building the grid and the first work never share a frame.
/// </summary>
[In<TileInitializationSystemGroup>, Before<WorldInitTileSystem>]
public sealed class WorldGenerateTileSystem : EntitySystem
{
    const int DrawnSeedsBelow = 1_000_000;

    /// <summary>
    /// How far into the frame's budget a batch may still begin. Even a short one needs time for the garbage collector.
    /// </summary>
    const double LongStart = 0.1, ShortStart = 0.6;

    /// <summary>How long a frame may work. One batch is done in any case.</summary>
    static readonly TimeSpan FrameBudget = TimeSpan.FromMilliseconds(25);

    uint seed;
    TileGrid? grid;
    WorldDraft? draft;
    WorldGenerator? generator;

    public event Action<float>? onProgressChange;
    public event Action? onCompleted;

    /// <summary>Counts instead of the stopwatch in a scripted run, which must take the same frames on every machine.</summary>
    public int ScriptedBatchesAFrame { get; set; } = 64;

    public int BirthPointI { get; set; }
    public int BirthPointJ { get; set; }

    /// <summary>Where the structures of the last generated world stand.</summary>
    public IReadOnlyList<WorldBuildingInsertionResult> Structures { get; private set; } = [];

    /// <summary>From the next frame on, fills a freshly built grid from the seed of the current world.</summary>
    public void GenWorld()
    {
        WorldBuildingEntitySpawnCoordinator.Reset();
        MiniMapSystem.ResetColors();
        onProgressChange?.Invoke(0);

        uint given = CurrentWorld.Instance.WorldInfo.seed;
        seed = given != 0 ? given : (uint)Chance.Shared.NextInt(1, DrawnSeedsBelow);
        grid = TileManager.Instance.Grid;
        draft = null;
        generator = null;
        Enabled = true;
    }

    /// <summary>Likewise the world behind the gate, whose seed takes the place of the current one.</summary>
    public void GenNextWorld()
    {
        var world = CurrentWorld.Instance;
        world.WorldInfo = world.WorldInfo with { seed = SeedBehind(world.WorldInfo.seed) };
        GenWorld();
    }

    /// <summary>A guest generates nothing: the freshly built grid stays empty until the host's world arrives.</summary>
    public void PrepareNetworkClientEmptyWorldFromHostRelay()
    {
        Debug.Log("[WorldGenerate] PrepareNetworkClientEmptyWorldFromHostRelay：无程序化 GenWorld，占位后等房主 H2P_WorldInit");
        var empty = TileManager.Instance.Grid;
        MiniMapSystem.ResetColors();
        Array.Fill(TileManager.groundHeightArray, (ushort)Math.Max(0, empty.Height - 1));
        BirthPointI = empty.Height / 2;
        BirthPointJ = empty.Width / 2;
        Structures = [];
        Complete();
        Debug.Log("[WorldGenerate] PrepareNetworkClientEmptyWorldFromHostRelay 完成非房主空地图创建 → INIT_WORLD_COMPLETE");
    }

    /// <summary>Raises the island of the current world's seed, at once. A new world does not get it unless asked.</summary>
    public void GenSkyIslands() =>
        new SkyIsland(TileManager.Instance, Math.Max(1, CurrentWorld.Instance.WorldInfo.seed)).Generate();

    protected override void OnCreate() => Enabled = false;

    protected override void OnUpdate()
    {
        // The world may have been left while it was being made.
        if (grid is null || grid != TileManager.Current?.Grid) Rest();
        else if (draft is null) Draft(grid);
        else if (generator is null) Plan(draft);
        else if (generator.IsFinished) Complete();
        else Work(generator);
    }

    protected override void OnDestroy()
    {
        onProgressChange = null;
        onCompleted = null;
    }

    /// <summary>The same start leads through the same worlds. Behind a world of any seed lies one of any seed.</summary>
    static uint SeedBehind(uint seed) => seed == 0 ? 0 : Math.Max(1, XorShift32.WangHash(seed));

    void Draft(TileGrid empty)
    {
        draft = new(empty, seed);
        CurrentWorld.Instance.SetGroudI((short)draft.WorldGroundI);
        (BirthPointI, BirthPointJ) = (draft.BirthPointI, draft.BirthPointJ);
    }

    void Plan(WorldDraft drafted)
    {
        generator = new(drafted);
        Structures = generator.Structures;
    }

    void Work(WorldGenerator unfinished)
    {
        onProgressChange?.Invoke(unfinished.Progress);
        var watch = Stopwatch.StartNew();
        int done = 0;
        do
        {
            unfinished.RunBatch();
            done++;
        }
        while (!unfinished.IsFinished && HasTimeAfter(done));

        bool HasTimeAfter(int batches)
        {
            if (Clock.IsScripted) return batches < ScriptedBatchesAFrame;
            return watch.Elapsed < FrameBudget * (unfinished.NextBatchIsLong ? LongStart : ShortStart);
        }
    }

    void Rest()
    {
        grid = null;
        draft = null;
        generator = null;
        Enabled = false;
    }

    void Complete()
    {
        Rest();
        onProgressChange?.Invoke(1);
        CurrentWorld.Instance.ResetSpawnPoints(BirthPointI, BirthPointJ);
        Requests.StartPlaying?.Invoke();

        // Only now: completing the world clears away all units.
        SpawnGeneratedBuildingEntities();
        onCompleted?.Invoke();
    }

    void SpawnGeneratedBuildingEntities() =>
        WorldBuildingEntitySpawnCoordinator.Enqueue(Structures.SelectMany(structure => structure.entities));
}
