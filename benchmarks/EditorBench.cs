using Engine.Entities;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Time;
using Thornveil;
using Thornveil.Launch;
using Thornveil.MapEditor;
using ThornveilWorldSystem;
using Vesk.Framework;

namespace Benchmarks;

/// <summary>A generated world as a work of the editor. Frames fill the batch but do not reach the driver.</summary>
sealed class EditorBench() : BenchGroup("editor")
{
    const string WorldName = "bench";
    const int Wood = 110010, Rounds = 5, FramesToShow = 4, FramesOfAFill = 50, CellsOfTheGamesWindow = 912;

    static readonly Budget AFrame = Budget.Milliseconds(50);

    static MapEditorBootstrap Editor => MapEditorSceneLoader.Scene!;

    public override void Run(Report report)
    {
        var running = RunningInTheGame();
        using var app = new ScratchApp(seed: null);
        Launcher.Precompile().Wait();
        Startup.Launch();
        Device.IsBypassed = true;
        string guid = GenerateWork();
        var entering = report.Reference("entering the saved world, at 60 frames a second",
            Whole(Play(() => QuickStart.EnterWorld(WorldName), until: () => QuickStart.IsPlaying)));
        LeaveWorld();

        MapEditorSceneLoader.Enter();
        PictureBench.Repeat(60, PictureBench.Frame);
        var opening = Play(() => Editor.WorkList.OpenWork(guid),
            until: () => Editor.Session.State == MapEditorSessionState.Editing);
        report.Add("opening it as a work of 2560 × 512", Whole(opening), entering, Budget.TimesTheReference(2));
        report.Add("the longest frame of that", opening.MaxBy(frame => frame.Seconds), entering, AFrame);

        Editor.EditorCamera.Size = MapEditorCamera.WidestSize;
        MeasurePanning(report, running);
        MeasureFilling(report, running);
        Device.IsBypassed = false;
    }

    static Timing RunningInTheGame()
    {
        using var app = new ScratchApp();
        PictureBench.GeneratedStage();
        return PictureBench.Running();
    }

    static string GenerateWork()
    {
        QuickStart.NewWorld(WorldName, seed: 1);
        while (!QuickStart.IsPlaying) App.Step();
        var saves = World.Default!.GetSystem<ThornveilSaveSystem>();
        saves.SaveGame();
        saves.FinishNow();

        var grid = TileManager.Instance.Grid;
        var work = MapDocument.Create(WorldName, "", MapWorkType.Section, grid.Width, grid.Height);
        MapEditorWorldAdapter.CaptureDocument(grid, work);
        new MapEditorRepository().Save(work);
        LeaveWorld();
        return work.Manifest.workGuid;
    }

    static void LeaveWorld()
    {
        Main.Instance!.ResetGame();
        while (Facade.Instance.ViewCore.GetActiveView<PanelGamePortal>() is null) App.Step();
    }

    /// <summary>Measured like the game's picture: along the ground, and as far across the screen in each frame.</summary>
    static void MeasurePanning(Report report, Timing running)
    {
        var camera = Editor.EditorCamera;
        camera.Place = new(300, 300);
        PictureBench.Repeat(FramesToShow, PictureBench.Frame);
        var panning = Timing.Of(() =>
        {
            camera.Place = camera.Place with { X = camera.Place.X + 2 };
            PictureBench.Frame();
        });

        var perCell = report.Reference("running in the game, for each cell", new(running.Seconds / CellsOfTheGamesWindow));
        report.Add("panning at the widest zoom, for each cell",
            new(panning.Seconds / (camera.View.Width * camera.View.Height)), perCell, Budget.TimesTheReference(3));
        report.Add("a frame of that", panning, running);
    }

    /// <summary>All that is seen at the widest zoom lies inside the fill.</summary>
    static void MeasureFilling(Report report, Timing running)
    {
        Editor.EditorCamera.Place = new(1200, 250);
        PictureBench.Repeat(FramesToShow, PictureBench.Frame);
        var tools = Editor.EditorView.canvasInput.Tools;
        tools.SelectPaletteItem(Editor.EditorView.Palette.All.First(entry => entry.Id == Wood));
        tools.Tool = MapEditorToolKind.RectFill;

        List<Timing> fills = [], undos = [];
        for (int round = 0; round < Rounds; round++)
        {
            tools.Press(new(125, 1000));
            fills.Add(LongestFrame(() => tools.Release(new(374, 1399))));
            undos.Add(LongestFrame(() => Editor.Session.TryUndo()));
        }
        report.Add("the first fill of a run, its longest frame", fills[0], running, AFrame);
        report.Add("filling 100,000 cells, its longest frame", Timing.Median(fills), running, AFrame);
        report.Add("undoing that, its longest frame", Timing.Median(undos), running, AFrame);
        report.Add("an automatic save, its longest frame", LongestFrame(Editor.Session.BeginAutosave), running, AFrame);
        report.Add("saving by hand, its longest frame", LongestFrameOfASave(), running, AFrame);
    }

    static Timing LongestFrameOfASave()
    {
        bool hasEnded = false;
        Editor.Session.SaveEnded += refusal => hasEnded = refusal is null ? true : throw new InvalidOperationException(refusal);
        return Play(Editor.Session.BeginSave, until: () => hasEnded).MaxBy(frame => frame.Seconds);
    }

    static Timing LongestFrame(Action deed)
    {
        int frames = 0;
        return Play(deed, until: () => ++frames > FramesOfAFill).MaxBy(frame => frame.Seconds);
    }

    /// <summary>The work of each frame, in real time. The deed counts towards the first.</summary>
    static List<Timing> Play(Action deed, Func<bool> until)
    {
        var frames = new List<Timing>();
        do
        {
            frames.Add(Timing.Once(() =>
            {
                if (frames is []) deed();
                PictureBench.Frame();
            }));
            Thread.Sleep(TimeSpan.FromSeconds(Math.Max(0, Clock.FixedStep - frames[^1].Seconds)));
        }
        while (!until());
        return frames;
    }

    static Timing Whole(List<Timing> frames) => new(frames.Sum(frame => Math.Max(Clock.FixedStep, frame.Seconds)));
}
