using Engine.Graphics;
using Engine.Hosting;

namespace Benchmarks;

sealed class DrawingBench() : BenchGroup("drawing")
{
    const int Quads = 20_000, Columns = 200, Side = 6;

    public override void Run(Report report)
    {
        InterfaceBench.Run(report);
        using var app = new ScratchApp(seed: null, Window.Open("bench"));
        var batch = new Batch();
        var screen = new Rect(Vector2.Zero, Screen.Size);
        Sprite[] sprites = [Sprite.Load("items/apple"), Sprite.Load("items/torch"), Sprite.Load("items/iron-sword")];
        PackedColor tint = Color.White;

        var empty = report.Reference($"an empty frame on {Device.Name.Split(' ')[0]}", Timing.Of(() => { Begin(); Finish(); }));
        report.Add("writing 20,000 quads into the batch", Timing.Of(Write, prepare: Finish), empty,
            Budget.Milliseconds(0.5).WithoutAllocation);
        report.Add("  the driver drawing them", Timing.Of(Finish, prepare: Write), empty, default(Budget).WithoutAllocation);
        void Begin() => batch.Begin(target: null, screen, Color.Black);

        void Finish()
        {
            batch.Flush();
            Device.Finish();
        }

        void Write()
        {
            for (int quad = 0; quad < Quads; quad++)
                batch.Add(sprites[quad % sprites.Length], new(quad % Columns * Side, quad / Columns * Side, Side, Side), tint);
        }
    }
}
