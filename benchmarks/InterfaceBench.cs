using Engine.Graphics;
using Engine.Hosting;
using Engine.Interface;
using Engine.Scene;

namespace Benchmarks;

/// <summary>
/// A part of the group "drawing" that runs before its window opens: a frame then does all its work but the driver's.
/// </summary>
static class InterfaceBench
{
    /// <summary>Of four nodes each.</summary>
    const int Slots = 250;

    const string Slot = """
        <image sprite='slot' touch='yes'>
          <image at='fill' inset='6' sprite='people'/><image at='left top' size='13,16' sprite='flame'/>
          <text at='fill' style='count'>250</text>
        </image>
        """;

    public static void Run(Report report)
    {
        using var app = new ScratchApp(seed: null);
        var empty = report.Reference("an empty frame, without the driver", Timing.Of(Frame));

        var root = ThousandNodes();
        report.Add("an interface of 1,000 nodes, nothing changed", Timing.Of(Frame), empty,
            Budget.Milliseconds(0.1).WithoutAllocation);

        var count = root.GetInChildren<Label>()!;
        report.Add("  one of its labels changed", Timing.Of(Frame, prepare: () => count.Text = count.Text == "1" ? "2" : "1"),
            empty, Budget.Milliseconds(1).WithoutAllocation);
    }

    public static SceneObject ThousandNodes()
    {
        string slots = string.Concat(Enumerable.Repeat(Slot, Slots));
        return SkinFile.Parse($"<skin size='1334,750'><Canvas/><grid at='fill' cell='48,48' gap='4'>{slots}</grid></skin>")
            .Instantiate();
    }

    public static void Frame()
    {
        App.Step();
        Screen.Draw();
    }
}
