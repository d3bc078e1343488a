using Engine.Animation;
using Engine.Graphics;
using Engine.Hosting;

namespace Benchmarks;

sealed class FiguresBench() : BenchGroup("drawing")
{
    const int Crowd = 300;
    const float Frame = 1f / 60;

    public override void Run(Report report)
    {
        using var app = new ScratchApp();
        var emptyFrame = report.Reference("an empty frame without a window", Timing.Of(() => App.Step()));

        var rig = Rigs.Content["Player"];
        var figures = Enumerable.Range(0, Crowd).Select(number => Runner(rig, number)).ToArray();
        report.Add($"moving {Crowd} running figures of {rig.Bones.Length} bones, five of them lagging",
            Timing.Of(() => { foreach (var figure in figures) figure.Advance(Frame); }),
            emptyFrame, Budget.Milliseconds(1).WithoutAllocation);

        var batch = new Batch();
        var painters = figures.Select(figure => new FigurePainter(figure)).ToArray();
        Device.IsBypassed = true;
        report.Add("  moving them and writing their quads", Timing.Of(MoveAndDraw), emptyFrame,
            Budget.Milliseconds(1).WithoutAllocation);
        Device.IsBypassed = false;

        var storm = Enumerable.Range(1, 16)
            .Select(seed => new PlayingEffect(Effects.Content["Weather Rain Front"], EffectStage.Shared, (uint)seed)).ToList();
        storm.ForEach(rain => rain.Advance(3));
        report.Add("moving as many particles as there may be",
            Timing.Of(() => { foreach (var rain in storm) rain.Advance(Frame); }), emptyFrame, Budget.Milliseconds(1));

        void MoveAndDraw()
        {
            foreach (var figure in figures) figure.Advance(Frame);
            foreach (var painter in painters) painter.Draw(batch, Matrix3x2.Identity, Color.White);
            batch.Flush();
        }
    }

    static Figure Runner(Rig rig, int number)
    {
        var figure = new Figure(rig);
        figure.Clock.Play(0, "Run");
        figure.Skeleton.Velocity = new(6 * Sprite.PixelsPerUnit, 0);
        figure.Advance(number * Frame / 7);
        return figure;
    }
}
