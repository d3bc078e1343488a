using Engine.Graphics;
using Engine.Hosting;
using Engine.Scene;
using Thornveil;
using Thornveil.Gallery;
using Thornveil.WorldGeneration;
using ThornveilTileComponent;
using Vesk.Utils;

namespace Benchmarks;

/// <summary>
/// All of a frame in a generated world without units: the render systems, the views of tiles, and filling the batch.
/// </summary>
sealed class PictureBench() : BenchGroup("picture")
{
    /// <summary>Faster than anybody runs: fifteen tiles a second.</summary>
    const float ColumnsAFrame = 0.25f;

    const int FirstColumn = 300, LastColumn = 900, FramesAColumn = 4, FramesOfAChange = 4, SkyRows = 40;

    /// <summary>Enough for the runtime to have optimised what is timed: before that, a frame takes four times as long.</summary>
    public const int WarmUpFrames = 18_000;

    const int WarmUpChanges = 200;

    public override void Run(Report report)
    {
        using var app = new ScratchApp();
        Measure(report, GeneratedStage());
    }

    /// <summary>Its frames fill the batch but do not reach the driver.</summary>
    public static GroundStage GeneratedStage()
    {
        Startup.RegisterContent();
        Engine.Resources.TypeRegistry.Register(typeof(Main).Assembly);
        new SceneObject(Camera.MainName).Add<Camera>();
        var stage = new GroundStage(WorldSize.Standard.Height, WorldSize.Standard.Width);
        Device.IsBypassed = true;
        new WorldGenerator(stage.Grid, seed: 1).Finish();
        return stage;
    }

    /// <summary>One frame of it, on a <see cref="GeneratedStage"/>.</summary>
    public static Timing Running()
    {
        float column = FirstColumn;
        var running = Timing.Of(() => Repeat(FramesAColumn, () =>
        {
            column = column < LastColumn ? column + ColumnsAFrame : FirstColumn;
            LookAt(column);
            Frame();
        }));
        return new(running.Seconds / FramesAColumn, running.Bytes / FramesAColumn);
    }

    static void LookAt(float column) =>
        RenderManager.Instance.CameraPlace = new(column, TileManager.groundHeightArray[(int)column] - 2);

    static void Measure(Report report, GroundStage stage)
    {
        LookAt(FirstColumn);

        var picture = new Pixels(Screen.DesignWidth, Screen.DesignHeight);
        var plain =
            report.Reference("filling a picture of 1334 × 750 in memory", Timing.Of(() => picture.All.Fill(PackedColor.White)));
        Repeat(WarmUpFrames, Frame);
        report.Add("standing", Timing.Of(Frame), plain, Budget.Milliseconds(1));

        report.Add("running, the mean of a column's four frames", Running(), plain, Budget.Milliseconds(3));

        LookAt(FirstColumn);
        Repeat(WarmUpChanges, () =>
        {
            ChangeEverything(stage);
            ShowChanges();
        });
        report.Add("912 cells changed at once, all four frames together",
            Timing.Of(ShowChanges, prepare: () => ChangeEverything(stage)), plain, Budget.Milliseconds(8));

        Device.IsBypassed = false;
        Window.Open("bench");
        LookAt(FirstColumn + FramesAColumn);
        report.Add($"standing, drawn by {Device.Name.Split(' ')[0]}", Timing.Of(Frame), plain);
        MeasureBackdrop(report, stage, plain);
    }

    static void MeasureBackdrop(Report report, GroundStage stage, Timing plain)
    {
        var far = RenderManager.Instance.BgCamera.Object;
        RenderManager.Instance.CameraPlace += new Vector2(0, SkyRows);
        ResFacade.Instantiate(BackgroundSystem.TemplateOf(BiomeType.Jungle), far);
        Repeat(FramesOfAChange, Frame);
        report.Add("in the air, all sky and landscape", Timing.Of(Frame), plain);
        far.Active = false;
        report.Add("in the air without them", Timing.Of(Frame), plain);
    }

    static void ShowChanges() => Repeat(FramesOfAChange, Frame);

    static void ChangeEverything(GroundStage stage)
    {
        foreach (var cell in stage.World.Entities.Query().All<RenderTileSignComponent>().Snapshot())
        {
            stage.Grid[cell].Add<ReRenderTileSignComponent>();
            stage.Grid[cell].Add<ReRenderWallSignComponent>();
        }
    }

    public static void Frame()
    {
        App.Step();
        Screen.Draw();
        Device.Finish();
    }

    public static void Repeat(int times, Action action)
    {
        for (int time = 0; time < times; time++) action();
    }
}
