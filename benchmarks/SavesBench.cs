using Engine.Entities;
using Engine.Hosting;
using Thornveil;
using ThornveilTileComponent;
using ThornveilWorldSystem;

namespace Benchmarks;

/// <summary>
/// The usual world, played in real time: batches follow the stopwatch, and no frame waits for the disk.
/// </summary>
sealed class SavesBench() : BenchGroup("saves")
{
    const string WorldName = "bench";
    const int Rounds = 7, LoadRounds = 25, SettlingFrames = 600, TilesOfABuilder = 120_000;

    static ThornveilSaveSystem Saves => World.Default!.GetSystem<ThornveilSaveSystem>();

    public override void Run(Report report)
    {
        using var app = new ScratchApp(seed: null);
        Startup.Launch();
        QuickStart.NewWorld(WorldName, seed: 7);
        while (!QuickStart.IsPlaying) App.Step();

        // The first automatic save comes minutes into a game, not while the loading view fades.
        for (int frame = 0; frame < SettlingFrames; frame++) App.Step();
        MeasureSaving(report, app.Data.CreateSubdirectory("plain").FullName);
        MeasureLoading(report);
    }

    static string[] WorldFiles => Directory.GetFiles(ArchiveFolder.OfWorld(WorldName));

    static void MeasureSaving(Report report, string plainFolder)
    {
        var longestFrames = LongestFramesOfSaves();
        var ofABuilder = LongestFramesOfABuildersSaves();
        var files = WorldFiles.ToDictionary(file => Path.Combine(plainFolder, Path.GetFileName(file)), File.ReadAllBytes);
        var plain = report.Reference("writing and flushing the same files", Timing.Of(() => WritePlainly(files)));

        report.Add("a whole save, until its files are in place", Timing.Of(SaveAtOnce), plain, Budget.TimesTheReference(3));
        report.Add("the longest frame of a run's first save", longestFrames[0], plain, Budget.Milliseconds(16));
        report.Add("the longest frame of six later saves", longestFrames.Skip(1).MaxBy(frame => frame.Seconds),
            plain, Budget.Milliseconds(16));
        report.Add($"the longest frame of seven with {TilesOfABuilder:N0} placed tiles", ofABuilder.MaxBy(frame => frame.Seconds),
            plain, Budget.Milliseconds(16));
    }

    /// <summary>
    /// All from the system's file cache, and the fastest round of each side: a usual reading spends nine tenths of its time
    /// on getting new memory, which would flatter the load. The last row is against the bare copy, which keeps nothing.
    /// </summary>
    static void MeasureLoading(Report report)
    {
        var readings = new List<Timing>();
        var loads = new List<Timing>();
        for (int round = 0; round < LoadRounds; round++)
        {
            readings.Add(Timing.Once(() => Array.ConvertAll(WorldFiles, File.ReadAllBytes)));
            BuildEmptyGrid();
            loads.Add(Timing.Once(Load));
        }
        var load = loads.MinBy(round => round.Seconds);
        var plain = report.Reference("reading each file into an array", readings.MinBy(round => round.Seconds));
        report.Add("loading them into an empty grid", load, plain, Budget.TimesTheReference(10));

        var buffer = new byte[WorldFiles.Max(file => new FileInfo(file).Length)];
        var copying = report.Reference("copying them all into one used buffer", Timing.Of(() => CopyEachInto(buffer)));
        report.Add("the same load", load, copying);
    }

    static void CopyEachInto(byte[] buffer)
    {
        foreach (string path in WorldFiles)
        {
            using var file = File.OpenHandle(path);
            RandomAccess.Read(file, buffer, 0);
        }
    }

    static List<Timing> LongestFramesOfSaves() => [.. Enumerable.Range(0, Rounds).Select(_ => LongestFrameOfASave())];

    /// <summary>Leaves the world as if nobody had built in it.</summary>
    static List<Timing> LongestFramesOfABuildersSaves()
    {
        var grid = TileManager.Instance.Grid;
        var tiles = Enumerable.Range(0, grid.Count).Select(index => grid[index]).Where(cell => !cell.IsEmpty);
        Cell[] placed = [.. tiles.Take(TilesOfABuilder)];
        foreach (var tile in placed) tile.Add<TileMadeByPlayerComponent>();
        var frames = LongestFramesOfSaves();
        foreach (var tile in placed) tile.Remove<TileMadeByPlayerComponent>();
        SaveAtOnce();
        return frames;
    }

    /// <summary>The record of a chest or sign changes while it runs, as it does in play.</summary>
    static Timing LongestFrameOfASave()
    {
        var entities = World.Default!.Entities;
        var chest = entities.Query().All<TileExtraDataComponent>().ToList()[0];
        var frames = new List<Timing>();
        for (bool isFirst = true; isFirst || Saves.IsSaving; isFirst = false)
        {
            if (!isFirst) entities.Add(chest, new TileExtraDataComponent([.. entities.Get<TileExtraDataComponent>(chest).data]));
            frames.Add(Timing.Once(() =>
            {
                if (isFirst) Saves.SaveGame();
                App.Step();
            }));
            Thread.Sleep(5);
        }
        return Saves.LastSaveSucceeded ? frames.MaxBy(frame => frame.Seconds) : throw new IOException("The save failed.");
    }

    static void SaveAtOnce()
    {
        if (!Saves.SaveGame()) throw new IOException("The save was refused.");
        Saves.FinishNow();
    }

    static void WritePlainly(Dictionary<string, byte[]> files)
    {
        foreach (var (path, bytes) in files)
        {
            using var stream = File.Create(path);
            stream.Write(bytes);
            stream.Flush(flushToDisk: true);
        }
    }

    static void BuildEmptyGrid()
    {
        World.Default!.GetSystem<SimulationGroup>().Enabled = false;
        TileManager.Instance.BuildGrid();
    }

    static void Load()
    {
        var loader = World.Default!.GetSystem<ThornveilLoadSystem>();
        loader.onCompleted += StandStill;
        loader.LoadWorld(WorldName);
        while (loader.Enabled) App.Step();
        loader.onCompleted -= StandStill;

        static void StandStill() => World.Default!.GetSystem<SimulationGroup>().Enabled = false;
    }
}
