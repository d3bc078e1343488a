using Engine.Entities;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Interface;
using Engine.Scene;
using Thornveil;
using Vesk.Framework;
using Vesk.Utils.Components;

namespace Benchmarks;

/// <summary>The HUD over the usual world. Its frames do all their work but the driver's.</summary>
sealed class HudBench() : BenchGroup("hud")
{
    const int SettlingFrames = 600, FramesOfOpening = 40;

    const string List = """
        <skin size='400,440'><Canvas/><ScrollRect content='content'/><ScrollView itemOriginal='content/row'/>
          <node name='content'><text name='row' size='400,55' sprite='row' style='body'/></node>
        </skin>
        """;

    static ViewCore Views => Facade.Instance.ViewCore;

    public override void Run(Report report)
    {
        Timing nodes;
        using (new ScratchApp())
        {
            Engine.Resources.TypeRegistry.Register(typeof(ScrollView).Assembly);
            var grid = InterfaceBench.ThousandNodes();
            nodes = report.Reference("an interface of 1,000 nodes, nothing changed", Timing.Of(InterfaceBench.Frame));
            grid.DestroyNow();
            var few = report.Reference("a frame of a list of 20 rows that scrolls by one", Scrolling(20));
            report.Add("the same with 10,000 rows", Scrolling(10_000), few, Budget.TimesTheReference(1.2));
        }

        using var app = new ScratchApp();
        Startup.Launch();
        QuickStart.NewWorld("bench", seed: 7);
        while (!QuickStart.IsPlaying) App.Step();
        for (int frame = 0; frame < SettlingFrames; frame++) App.Step();
        MeasureMinimap(report);
        report.Add("the longest frame of opening the world map", LongestFrameOfOpeningTheMap(), nodes, Budget.Milliseconds(16));

        StopAllButTheInterface();
        report.Add("the whole HUD, nothing changed", Timing.Of(InterfaceBench.Frame), nodes,
            Budget.TimesTheReference(20).WithoutAllocation);
    }

    static Timing Scrolling(int rows)
    {
        var list = SkinFile.Parse(List).Instantiate().Get<ScrollView>()!;
        string[] words = [.. Enumerable.Range(0, rows).Select(row => $"{row:D5}")];
        list.onItemUpdate = (cell, index) => cell.Get<Label>()!.Text = index < 0 ? "" : words[index];
        list.New(rows);
        int step = 0;
        var timing = Timing.Of(() =>
        {
            list.MoveToIndex(rows / 2 + step++ % 2);
            InterfaceBench.Frame();
        });
        list.Object.DestroyNow();
        return timing;
    }

    static void MeasureMinimap(Report report)
    {
        const int Columns = MiniMapSystem.MAP_COLOR_WIDTH, Rows = MiniMapSystem.MAP_COLOR_HEIGHT;
        var map = World.Default!.GetSystem<MiniMapSystem>();
        var grid = TileManager.Instance.Grid;
        var corner = grid.At(map.Window.Min);
        PackedColor[] pixels = new PackedColor[Columns * Rows], byType = new PackedColor[short.MaxValue];
        var plain = report.Reference("a colour by tile type for each of 6,075 cells", Timing.Of(() =>
        {
            for (int i = 0, first = corner.Index; i < Rows; i++, first += grid.Width)
                for (int j = 0; j < Columns; j++) pixels[i * Columns + j] = byType[grid.Types[first + j].type];
        }));
        var player = map.Window.Center;
        report.Add("a refresh of the minimap", Timing.Of(() => map.LookAround(player)), plain,
            Budget.TimesTheReference(5).WithoutAllocation);
    }

    static Timing LongestFrameOfOpeningTheMap()
    {
        // As in play, where the code is compiled ahead.
        Views.ShowView<PanelMiniMap>();
        for (int frame = 0; frame < FramesOfOpening; frame++) App.Step();
        Views.DestroyView(nameof(PanelMiniMap));
        App.Step();

        var first = Timing.Once(() =>
        {
            Views.ShowView<PanelMiniMap>();
            App.Step();
        });
        var longest = Enumerable.Range(0, FramesOfOpening).Select(_ => Timing.Once(() => App.Step()))
            .Append(first).MaxBy(frame => frame.Seconds);
        Views.DestroyView(nameof(PanelMiniMap));
        return longest;
    }

    static void StopAllButTheInterface()
    {
        World.Default!.GetSystem<SimulationGroup>().Enabled = false;
        World.Default.GetSystem<PresentationGroup>().Enabled = false;
        foreach (var root in SceneTree.Roots.ToArray()) root.Active = root == Views.UIRoot;
    }
}
